import type { DescField, DescFile } from '@bufbuild/protobuf'
import { ScalarType } from '@bufbuild/protobuf'
import { FeatureSet_FieldPresence } from '@bufbuild/protobuf/wkt'
import { placeOf } from './place'
import { scalars } from './scalars'
import { lineOf } from './source'

/** The files that `generate` writes for each package, besides those with the messages. */
const generated = ['index', 'messages', 'client', 'service']

/**
 * Lists what a schema contains that we do not support, each with file and line. Without this check it would compile,
 * but the app would send other bytes than the server expects, or fail.
 */
export function faultsIn(file: DescFile): string[] {
  const [folder, name, ...rest] = placeOf(file).split('/')
  if (rest.length)
    return [`${file.name}.proto: move this file to proto/${folder}`]
  if (generated.includes(name!) && file.messages.length + file.enums.length)
    return [`${file.name}.proto: move the messages and enums to a file with another name`]
  return file.messages.flatMap((message, index) => [
    ...[...message.nestedMessages, ...message.nestedEnums].map(nested =>
      `${lineOf(file, 'message', index)}: declare ${nested.name} outside of ${message.name}`),
    ...message.fields.flatMap((field, i) => {
      const fault = faultOf(field)
      return fault ? `${lineOf(file, 'message', index, i)}: ${field.name} ${fault}` : []
    }),
  ])
}

/** Returns why our codec does not support a field, to be read after the field's name. */
export function faultOf(field: DescField): string | undefined {
  const { message, scalar, oneof, presence } = field
  const isMap = field.fieldKind === 'map'
  const unknown = [scalar, isMap && field.mapKey].find(type => type && !(type in scalars))
  if (unknown === ScalarType.UINT32)
    return 'is a uint32. Declare it as int64, which has the same bytes'
  if (unknown)
    return `is a ${ScalarType[unknown].toLowerCase()}, which the codec does not know. Other types have other bytes`
  if (isMap && !message)
    return 'is a map of single values. Declare it as a list of messages with the fields key = 1 and value = 2'
  if (oneof)
    return 'is in a oneof. Declare it outside, and set only one of these fields: the codec sends all that are set'
  // An unset message already differs from an empty one, so `optional` changes nothing there.
  if (!message && presence !== FeatureSet_FieldPresence.IMPLICIT)
    return 'is optional, but the codec never sends a 0 or an empty text. Remove the word if the server needs neither'
}
