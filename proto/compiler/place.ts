import type { DescFile } from '@bufbuild/protobuf'

/** The path of a schema file's module in proto/gen, such as "zara/villager", or "google/timestamp" for Google's own types. */
export const placeOf = (file: DescFile) => file.name.replace('google/protobuf/', 'google/')
export const folderOf = (file: DescFile) => placeOf(file).split('/')[0]

/** The path by which other generated modules import the module of a schema file. */
export const moduleOf = (file: DescFile) => `../${placeOf(file)}`
