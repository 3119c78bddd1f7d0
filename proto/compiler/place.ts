import type { DescFile } from '@bufbuild/protobuf'

/** Where a schema file's code stands in proto/gen: "zara/villager", and "google/timestamp" for the well-known types. */
export const placeOf = (file: DescFile) => file.name.replace('google/protobuf/', 'google/')
export const folderOf = (file: DescFile) => placeOf(file).split('/')[0]

/** How another generated module imports it. */
export const moduleOf = (file: DescFile) => `../${placeOf(file)}`
