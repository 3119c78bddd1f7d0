import type { Area } from '../../scripts/areas'
import { areaNames } from '../../scripts/areas'

/** No pages of its own: the ways from the home screen into every area, and from one area into another. */
export default {
  routes: [],
  linksTo: areaNames,
  as: 'test4',
} satisfies Area
