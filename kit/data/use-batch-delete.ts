import type { WriteOptions } from './use-write'
import { reactive, ref } from 'vue'
import { resendIfLost } from './replies'
import { useTicks } from './use-ticks'
import { useWrite } from './use-write'

interface Options<Reply> extends Omit<WriteOptions<[], Reply>, 'then'> {
  /** The mode goes on after a deletion. */
  stays?: boolean
  then: () => unknown
}

/**
 * The mode of a list in which rows are ticked and deleted together. `keys` gives the rows that the user sees.
 * `<van-checkbox-group v-model="batch.ticked">` goes around the rows; while `batch.isOn`, `<DeleteBar :of="batch">` stands in the footer.
 */
export function useBatchDelete<Reply>(keys: () => string[], send: (ticked: string[]) => Promise<Reply>, { stays = false, then, ...options }: Options<NoInfer<Reply>>) {
  const isOn = ref(false)
  const { ticked, all } = useTicks(keys)

  function turn(on: boolean) {
    isOn.value = on
    ticked.value = []
  }

  // What he ticks while he is asked is not what he was asked about.
  const still = (chosen: string[]) => chosen.filter(key => ticked.value.includes(key))
  const remove = useWrite((chosen: string[]) => resendIfLost(send(still(chosen))), {
    check: chosen => !still(chosen).length && '请选择要删除的内容',
    ...options,
    then() {
      turn(stays)
      then()
    },
  })

  return reactive({ isOn, ticked, all, remove, toggle: () => turn(!isOn.value) })
}

export type BatchDelete = ReturnType<typeof useBatchDelete>
