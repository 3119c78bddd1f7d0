import { hasErrorCode, tryFind } from './replies'

/** The service has stored the form, except for the fields that the message names. */
export class PartlyStored extends Error {}

/**
 * For services that report success although they keep the old value of a field that was sent empty. `change` then
 * throws an error that names these fields, and says that the others are saved. `names` has the field for each label:
 * `{ 价格: 'goodsPrice' }`.
 */
export function storedRecord<Stored extends object>(
  find: () => Promise<Stored | undefined>,
  names: Record<string, keyof Stored>,
) {
  let before: Stored | undefined

  function isHeld(record: object | undefined, name: string) {
    const value = (record as Stored | undefined)?.[names[name]!]
    // Some services return an emptied amount as "0" or "0.00".
    return !!value && !/^0[.0]*$/.test(String(value))
  }

  return {
    find: async () => before = await find(),

    /**
     * `write` includes what happens after a lost reply, such as `resendIfLost(…)` or `addOnce(…)`. Pass the same `ok`
     * as to `useWrite`, if any.
     */
    async change<Reply>(
      request: { toObject: () => object },
      write: Promise<Reply>,
      ok = (reply: Reply) => !hasErrorCode(reply),
    ) {
      const reply = await write
      const emptied = Object.keys(names).filter(name => isHeld(before, name) && !isHeld(request.toObject(), name))
      // If `find` fails or takes too long, report no error: the record has been saved nevertheless.
      const now = ok(reply) && emptied.length ? await tryFind(find) : undefined
      const kept = emptied.filter(name => isHeld(now, name))
      if (kept.length)
        throw new PartlyStored(`${kept.join('、')}未能更改，其余内容已保存`)
      return reply
    },
  }
}
