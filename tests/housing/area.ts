/*
 * Ties the house pages to the folder `platform/fls` and user `test4`.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/pages/houseManage'],
  folders: ['platform/fls'],
  as: 'test4',
} satisfies Area
