import { toast } from '@kit/feedback'
import { onShow } from '@kit/pages'
import { useLoaded } from '@kit/use-loaded'
import { reactive, watch } from 'vue'
import { getControllist, getmonitorData } from '../api'
import { group, isOf, isOn } from '../readings'
import { control, line, useDeviceSocket } from '../socket'

type Output = Awaited<ReturnType<typeof getControllist>>[number]

/** The greenhouse's outputs and their states. */
export function useSwitches() {
  const controlList = useLoaded(getControllist)
  const snapshot = useLoaded(async () => (await getmonitorData()).filter(reading => isOf(reading, group.output)))
  /** Commands that have gone out and that no reading has answered yet. */
  const commanded = reactive(new Map<string, boolean>())

  useDeviceSocket(reading => isOf(reading, group.output) && commanded.delete(reading.devname))
  // On a line that has broken, a command may not have arrived.
  watch(() => line.state, () => commanded.clear())

  // A snapshot is newer than what a broken line has told.
  watch(() => snapshot.data, () => line.state === 'closed' && line.outputs.clear())

  function reload() {
    controlList.reload()
    snapshot.reload()
  }
  onShow(reload)

  /** Undefined while nothing is known. */
  function isChecked({ name }: Output) {
    const stored = snapshot.data?.findLast(reading => reading.devname === name)
    return commanded.get(name) ?? line.outputs.get(name) ?? (stored ? isOn(stored) : snapshot.data && false)
  }

  function controlChange({ name, on, off }: Output, checked: boolean) {
    const entry = checked ? on : off
    if (line.state !== 'signedIn')
      return toast('设备未连接，指令未发送', { kind: 'error' })
    if (!entry)
      return toast('该设备不支持此操作', { kind: 'error' })
    control(line.token, entry.id)
    commanded.set(name, checked)
  }

  return { controlList, snapshot, reload, isChecked, controlChange }
}
