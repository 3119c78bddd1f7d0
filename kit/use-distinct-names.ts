import { reactive, watchEffect } from 'vue'

export interface Person {
  readonly realName: string
  readonly mobilePhone?: string
  readonly age?: number
}

function detailOf({ mobilePhone, age }: Person) {
  return mobilePhone ? `（尾号${mobilePhone.slice(-4)}）` : age ? `（${age}岁）` : ''
}

/**
 * Returns a function for the names of the people in a list. If two of them have the same name, it adds the end of their
 * phone number, or their age if they have none: "张玉勇（尾号0005）".
 */
export function useDistinctNames(people: () => readonly Person[] | undefined) {
  // The set is reactive, so that only the rows whose name is added to it are rendered again when the list grows.
  const sharedNames = reactive(new Set<string>())
  watchEffect(() => {
    const details = new Map<string, string>()
    for (const person of people() ?? []) {
      const detail = detailOf(person)
      // The same person may be in the list twice.
      if ((details.get(person.realName) ?? detail) !== detail)
        sharedNames.add(person.realName)
      details.set(person.realName, detail)
    }
  })
  return (person: Person) => person.realName + (sharedNames.has(person.realName) ? detailOf(person) : '')
}
