import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'

/** A visitor may buy, but not sell. */
export const maySell = () => usePermitStore().roles?.[0] !== 'normal'
