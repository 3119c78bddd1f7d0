import type { DescFile } from '@bufbuild/protobuf'

/**
 * The path in proto/gen of the module that is generated from a schema file: "zara/villager" for zara/villager.proto,
 * "google/timestamp" for google/protobuf/timestamp.proto.
 */
export const placeOf = (file: DescFile) => file.name.replace('google/protobuf/', 'google/')
export const folderOf = (file: DescFile) => placeOf(file).split('/')[0]!

/** The path with which other generated modules import the module of a schema file, such as "../zara/villager". */
export const moduleOf = (file: DescFile) => `../${placeOf(file)}`
