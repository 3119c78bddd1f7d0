/*
 * Lists the shop's routes, folders, linked area and test account.
 */
import type { Area } from '../../scripts/areas'

export default {
  routes: ['/packages/tavlo-jyxc-app'],
  folders: ['platform/jyxc', 'kit/device/payment.ts'],
  linksTo: ['market'],
  as: 'test4',
} satisfies Area
