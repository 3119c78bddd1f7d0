import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'

/** Whether the user is responsible for more than one village. */
export const isOfficial = () => ['leader', 'admin', 'administrator', 'towns'].includes(usePermitStore().effectiveRole)

/** The area code of the user's village. Empty for officials. */
export const ownVillage = () => isOfficial() ? '' : areaCode()
