import type { WriteOptions } from './use-write'
import { reactive, ref } from 'vue'
import { resendIfLost } from './replies'
import { useTicks } from './use-ticks'
import { useWrite } from './use-write'

interface Options<Reply> extends Omit<WriteOptions<[], Reply>, 'then'> {
  /** Keeps the selection mode on after a deletion. */
  stays?: boolean
  then: () => unknown
}

/**
 * The selection mode of a list, to delete several rows at once. `keys` returns the keys of the visible rows. Wrap
 * the rows in `<van-checkbox-group v-model="batch.ticked">`, and show `<DeleteBar :of="batch">` in the footer
 * while `batch.isOn`.
 */
export function useBatchDelete<Reply>(
  keys: () => string[],
  send: (ticked: string[]) => Promise<Reply>,
  { stays = false, then, ...options }: Options<NoInfer<Reply>>,
) {
  const isOn = ref(false)
  const { ticked, all } = useTicks(keys)

  function turn(on: boolean) {
    isOn.value = on
    ticked.value = []
  }

  // Delete only the rows that were selected when the user tapped "删除" and still are: the selection may change before
  // the request is sent.
  const still = (chosen: string[]) => chosen.filter(key => ticked.value.includes(key))
  const remove = useWrite((chosen: string[]) => resendIfLost(send(still(chosen))), {
    check: chosen => !still(chosen).length && '请选择要删除的内容',
    ...options,
    then() {
      // The user may have left the selection mode before the reply.
      turn(stays && isOn.value)
      then()
    },
  })

  return reactive({ isOn, ticked, all, remove, toggle: () => turn(!isOn.value) })
}

export type BatchDelete = ReturnType<typeof useBatchDelete>
