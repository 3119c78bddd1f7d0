import type { Area } from '../../scripts/areas'

/** No pages of its own: the forms of the first areas, each against every trouble. */
export default {
  routes: [],
  folders: ['kit/use-write.ts', 'kit/use-write.test.ts', 'kit/replies.ts', 'kit/form.ts', 'kit/field.ts', 'tests/form-troubles.ts', 'tests/stored-values.ts'],
  linksTo: ['village', 'county', 'cooperative', 'epidemic', 'services', 'market', 'shop', 'subsidy', 'loan'],
  as: 'test3',
} satisfies Area
