import type { DescFile } from '@bufbuild/protobuf'

/**
 * The position of an element in a schema file: `['message', 0, 2]` is the third field of the first message,
 * `['service', 0, 2]` the third method of the first service.
 */
type Path = [kind: 'message' | 'service', index: number, field?: number]

function locate(file: DescFile, [kind, index, field]: Path) {
  const path = [{ message: 4, service: 6 }[kind], index, ...field === undefined ? [] : [2, field]].join()
  return file.proto.sourceCodeInfo?.location.find(location => location.path.join() === path)
}

/** Returns the comment above a message, field, service or method. */
export function commentOf(file: DescFile, ...path: Path): string {
  return locate(file, path)?.leadingComments.trim() ?? ''
}

/** Returns the comment at the end of an element's line, such as "reply type assumed" after a method. */
export function remarkOf(file: DescFile, ...path: Path): string {
  return locate(file, path)?.trailingComments.trim() ?? ''
}

/** Returns the file and line of an element, such as "zara/villager.proto:12". */
export function lineOf(file: DescFile, ...path: Path): string {
  return `${file.name}.proto:${(locate(file, path)?.span[0] ?? 0) + 1}`
}
