import { createOnce } from '@kit/data'
import { Empty } from '@proto/xyloan/application'

/**
 * For actions that cannot be undone: a decision, a payment, a drawdown. After a lost reply, `find` returns the records
 * that prove that the action was successful. If there are none, or no `find`, the app asks the user before it sends the
 * action again. Set `single: false` if the user may repeat the action, such as a drawdown of the same amount. The
 * action then only counts as successful if `find` returns more records than before the action was sent. Without `find`,
 * name the type of the form: `doOnce<Entry>()`.
 */
export function doOnce<Form>(
  find: (sent: Form, since: number) => Promise<unknown[]> = async () => [],
  { single = true } = {},
) {
  return createOnce(find, () => new Empty(), { isFinal: true, single, undated: !single })
}
