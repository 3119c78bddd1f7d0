import type { State } from '../socket'
import { useLoaded } from '@kit/data'
import { toast } from '@kit/messages'
import { onShow } from '@kit/pages'
import { reactive, watch } from 'vue'
import { getControllist, getmonitorData } from '../api'
import { group, isOf, isOn } from '../readings'
import { control, line, useDeviceSocket } from '../socket'

type Output = Awaited<ReturnType<typeof getControllist>>[number]

/** The greenhouse's outputs and their states. */
export function useSwitches() {
  const controlList = useLoaded(getControllist)
  const snapshot = useLoaded(async () => {
    const at = performance.now()
    const readings = (await getmonitorData()).filter(reading => isOf(reading, group.output))
    return new Map(readings.map(reading => [reading.devname, { isOn: isOn(reading), at }]))
  })
  /** Commands that have gone out and that no reading has answered yet. */
  const commanded = reactive(new Map<string, State>())

  useDeviceSocket(reading => isOf(reading, group.output) && commanded.delete(reading.devname))
  // On a line that has broken, a command may not have arrived.
  watch(() => line.state, () => commanded.clear())

  function reload() {
    controlList.reload()
    snapshot.reload()
  }
  onShow(reload)

  /** By the latest word on it. Undefined while nothing is known. */
  function isChecked({ name }: Output) {
    const words = [snapshot.data?.get(name), line.outputs.get(name), commanded.get(name)].filter(word => !!word)
    return words.length ? words.reduce((last, word) => word.at >= last.at ? word : last).isOn : snapshot.data && false
  }

  function controlChange({ name, on, off }: Output, checked: boolean) {
    const entry = checked ? on : off
    if (line.state !== 'signedIn')
      return toast('设备未连接，指令未发送', { kind: 'error' })
    if (!entry)
      return toast('该设备不支持此操作', { kind: 'error' })
    control(line.token, entry.id)
    commanded.set(name, { isOn: checked, at: performance.now() })
  }

  return { controlList, snapshot, reload, isChecked, controlChange }
}
