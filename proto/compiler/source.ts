import type { DescFile } from '@bufbuild/protobuf'

/** The numbers that lead to a part of a schema file, as its descriptor counts. */
type Path = [kind: 'message' | 'service', index: number, field?: number]

function locate(file: DescFile, [kind, index, field]: Path) {
  const path = [{ message: 4, service: 6 }[kind], index, ...field === undefined ? [] : [2, field]].join()
  return file.proto.sourceCodeInfo?.location.find(location => location.path.join() === path)
}

/** The comment above a message, one of its fields, a service or one of its methods. */
export function commentOf(file: DescFile, ...path: Path): string {
  return locate(file, path)?.leadingComments.trim() ?? ''
}

/** The comment at the end of its line. */
export function remarkOf(file: DescFile, ...path: Path): string {
  return locate(file, path)?.trailingComments.trim() ?? ''
}

/** "zara/villager.proto:12" */
export function lineOf(file: DescFile, ...path: Path): string {
  return `${file.name}.proto:${(locate(file, path)?.span[0] ?? 0) + 1}`
}
