import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'

/** Whether the user answers for more than one village. */
export const isOfficial = () => ['leader', 'admin', 'administrator', 'towns'].includes(usePermitStore().effectiveRole)

/** The user's village; an official has none of his own. */
export const ownVillage = () => isOfficial() ? '' : areaCode()
