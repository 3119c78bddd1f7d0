import type { DescFile } from '@bufbuild/protobuf'
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import process from 'node:process'
import { createFileRegistry, fromBinary } from '@bufbuild/protobuf'
import { FileDescriptorSetSchema } from '@bufbuild/protobuf/wkt'

/** Reads the schemas in a folder with buf. Throws an error with file and line if one is invalid. */
export function readSchemas(root: string): DescFile[] {
  const folder = mkdtempSync(join(tmpdir(), 'schemas-'))
  try {
    const buf = createRequire(import.meta.url).resolve('@bufbuild/buf/bin/buf')
    const image = join(folder, 'image.binpb')
    const run = spawnSync(process.execPath, [buf, 'build', root, '-o', image], { encoding: 'utf8' })
    if (run.status !== 0)
      throw run.error ?? new Error(run.stderr)
    return [...createFileRegistry(fromBinary(FileDescriptorSetSchema, readFileSync(image))).files]
  }
  finally {
    rmSync(folder, { recursive: true, force: true })
  }
}
