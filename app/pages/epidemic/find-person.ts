import { unlessEmpty } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { StringValue } from '@proto/types'

export async function findPerson(personId: string) {
  return unlessEmpty(await plaguePromiseClient.findYqPersonById(StringValue.of(personId)))
}
