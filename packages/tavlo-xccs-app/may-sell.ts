import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'

/** Visitors have the role "normal": they can buy, but not sell. */
export const maySell = () => usePermitStore().roles?.[0] !== 'normal'
