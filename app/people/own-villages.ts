import type { Option } from '@kit/form'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'

/** Those of the county's villages whose people the user may look for: a town head sees his town's only. */
export function ownVillages(villages: Option[] = []) {
  const isTownHead = usePermitStore().effectiveRole === 'towns'
  return villages.filter(({ value }) => !value || !isTownHead || value.startsWith(areaCode()))
}
