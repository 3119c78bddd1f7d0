import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** The area of the user's own record, also for a leader, whom `areaCode()` gives all that he answers for. */
export const recordedArea = () => useUserStore().areaCode
