import type { Loaded } from '../data/use-loaded'

/** What a field or a sheet offers: a fixed list, or the read that brings it (`useLoaded`, `useOptions`, `useDictionary`, `dictList`). */
export type Choices<Choice> = readonly Choice[] | Loaded<Choice[] | undefined>

/** Choices as a read, for `<Loaded>`. */
export function readOf<Choice>(choices: Choices<Choice>): Loaded<Choice[] | undefined> {
  return 'reload' in choices ? choices : { data: choices as Choice[], state: 'ready', reload: async () => {} }
}

/** The read of choices that are made of another read's data: `choicesOf(parcels, found => found.map(…))`. */
export function choicesOf<Data, Choice>(read: Loaded<Data>, choices: (data: NonNullable<Data>) => Choice[]): Loaded<Choice[]> {
  return {
    get data() { return read.data == null ? undefined : choices(read.data) },
    get state() { return read.state },
    get refusal() { return read.refusal },
    reload: () => read.reload(),
  }
}
