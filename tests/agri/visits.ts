/*
 * Gives the query parameters with which two crop pages open.
 */
import type { Visits } from '../visits'

export default {
  '/pages/cropDiscern/discernImg': { query: () => ({ cropType: '123' }) },
  '/pages/cropDiscern/cropDetail': { query: () => ({ name: '苹果苦痘病' }) },
} satisfies Visits
