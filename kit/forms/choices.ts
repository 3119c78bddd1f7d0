import type { Loaded } from '../data/use-loaded'

/**
 * The choices of a field or a sheet: a fixed list, or one that is loaded from the services, as `useLoaded` and
 * `useOptions` return it.
 */
export type Choices<Choice> = readonly Choice[] | Loaded<Choice[] | undefined>

/** Converts choices to the format of `useLoaded`, so that `<Loaded>` can show them. A fixed list is always `ready`. */
export function readOf<Choice>(choices: Choices<Choice>): Loaded<Choice[] | undefined> {
  return 'reload' in choices ? choices : { data: choices as Choice[], state: 'ready', reload: async () => {} }
}

/** Choices that are computed from other loaded data: `choicesOf(parcels, found => found.map(…))`. */
export function choicesOf<Data, Choice>(
  read: Loaded<Data>,
  choices: (data: NonNullable<Data>) => Choice[],
): Loaded<Choice[]> {
  return {
    get data() { return read.data == null ? undefined : choices(read.data) },
    get state() { return read.state },
    get refusal() { return read.refusal },
    reload: () => read.reload(),
  }
}
