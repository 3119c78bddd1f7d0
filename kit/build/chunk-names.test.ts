/*
 * Runs `chunkNames` on a small made-up module graph and compares the chunk of each module with the
 * name in the table. The same table supplies the graph and the expected result, so a new case
 * needs only a new row.
 */
import type { Graph } from './chunk-names'
import { expect, it } from 'vitest'
import { chunkNames } from './chunk-names'

/**
 * With 42 pages, the package exceeds the limit of 40 and is split by subfolder. Even numbers go to
 * `review` and odd ones to `apply`. In the table, `slice(1)` shifts the index by one, so there an
 * odd `i` means `review`.
 */
const loans = Array.from({ length: 42 }, (_, i) => `packages/loan/pages/${i % 2 ? 'apply' : 'review'}/p${i}.vue`)

/** Each module with its imports and the chunk that it belongs to. */
const modules: [file: string, imports: string[], name: string | undefined][] = [
  ['index.html', ['kit/Page.vue', 'proto/gen/zara/client.ts'], 'start'],
  ['kit/Page.vue', [], 'start'],
  ['proto/gen/zara/client.ts', [], 'start'],
  ['proto/gen/zara/land.ts', [], 'schema-zara'],
  ['app/pages/index.vue', ['kit/Tiles.vue', 'proto/gen/zara/land.ts'], 'home'],
  ['kit/Tiles.vue', ['kit/Page.vue'], 'home'],
  ['app/pages/land/list.vue', ['kit/List.vue', 'kit/Tiles.vue', 'kit/Areas.vue', 'kit/Map.vue'], 'land'],
  ['kit/Map.vue', [], 'land'],
  ['app/pages/land/figures.vue', ['kit/charts/load-echarts.ts'], 'land~charts'],
  ['app/pages/land/news.vue', ['kit/RichText.vue'], 'land~dompurify'],
  ['kit/charts/load-echarts.ts', [], 'land~charts'],
  ['kit/charts/echarts.ts', [], undefined],
  ['kit/List.vue', ['node_modules/vant/es/list.mjs'], 'shared'],
  ['node_modules/vant/es/list.mjs', [], 'shared'],
  ['kit/Areas.vue', ['proto/gen/zara/land.ts'], 'shared~zara'],
  ['kit/RichText.vue', ['node_modules/dompurify/purify.mjs'], 'shared~dompurify'],
  ['node_modules/dompurify/purify.mjs', [], 'shared~dompurify'],
  ['packages/loan/money.ts', ['kit/List.vue', 'kit/Areas.vue'], 'loan'],
  [loans[0]!, ['packages/loan/money.ts', 'kit/RichText.vue'], 'loan-review~dompurify'],
  ...loans.slice(1).map((page, i): [string, string[], string] => [page, ['packages/loan/money.ts'], i % 2 ? 'loan-review' : 'loan-apply']),
]

it('bundles each module with the pages that import it, and separates pages that need a heavy library', () => {
  const graph: Graph = new Map(modules.map(([file, imports]) => [file, { imports, lazyImports: file === 'kit/charts/load-echarts.ts' ? ['kit/charts/echarts.ts'] : [] }]))
  const names = chunkNames(graph, {
    start: ['index.html'],
    home: ['app/pages/index.vue'],
    pages: [...graph.keys()].filter(file => file.includes('/pages/')),
  })
  // Goes through the table, not the returned map, so that a module without a chunk (`echarts.ts`,
  // imported only on demand) is compared as `undefined`.
  expect(modules.map(([file]) => [file, names.get(file)])).toEqual(modules.map(([file, , name]) => [file, name]))
})
