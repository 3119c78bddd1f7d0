import { unlessEmpty } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { StringValue } from '@proto/types'

export const findPerson = async (personId: string) => unlessEmpty(await plaguePromiseClient.findYqPersonById(StringValue.of(personId)))
