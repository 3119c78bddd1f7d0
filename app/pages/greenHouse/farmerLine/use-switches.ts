import type { State } from '../socket'
import { useLoaded } from '@kit/data'
import { toast } from '@kit/messages'
import { onShow } from '@kit/pages'
import { reactive, watch } from 'vue'
import { getControllist, getmonitorData } from '../api'
import { group, isOf, isOn } from '../readings'
import { connection, control, useDeviceSocket } from '../socket'

/** In ms: longer than the time between the two taps of a double tap. */
const doubleTapTime = 400

type Output = Awaited<ReturnType<typeof getControllist>>[number]

/** The greenhouse's outputs (fan, pump, lamp), their states, and the function that switches them. */
export function useSwitches() {
  const controlList = useLoaded(getControllist)
  const snapshot = useLoaded(async () => {
    const at = performance.now()
    const readings = (await getmonitorData()).filter(reading => isOf(reading, group.output))
    return new Map(readings.map(reading => [reading.devname, { isOn: isOn(reading), at }]))
  })
  /**
   * The states to which the user has switched outputs. An entry is deleted at the output's next reading, which
   * shows its real state.
   */
  const commanded = reactive(new Map<string, State>())
  /** The output that the user has switched last, and when. */
  let last = { name: '', at: 0 }

  useDeviceSocket(reading => isOf(reading, group.output) && commanded.delete(reading.devname))
  // Forget the commands when the connection is lost, because they may not have arrived.
  watch(() => connection.state, () => commanded.clear())

  function reload() {
    controlList.reload()
    snapshot.reload()
  }
  onShow(reload)

  /**
   * Whether an output is on, according to the newest of these: the snapshot, the output's last reading, the user's last
   * command. Undefined while there is none of them.
   */
  function isChecked({ name }: Output) {
    const states = [snapshot.data?.get(name), connection.outputs.get(name), commanded.get(name)]
      .filter(state => !!state)
    return states.length
      ? states.reduce((latest, state) => state.at >= latest.at ? state : latest).isOn
      : snapshot.data && false
  }

  function controlChange({ name, on, off }: Output, checked: boolean) {
    // Ignore the second tap of a double tap: it would switch the output back at once.
    if (name === last.name && performance.now() - last.at < doubleTapTime)
      return
    const entry = checked ? on : off
    if (connection.state !== 'signedIn')
      return toast('设备未连接，指令未发送', { kind: 'error' })
    if (!entry)
      return toast('该设备不支持此操作', { kind: 'error' })
    control(connection.token, entry.id)
    last = { name, at: performance.now() }
    commanded.set(name, { isOn: checked, at: last.at })
  }

  return { controlList, snapshot, reload, isChecked, controlChange }
}
