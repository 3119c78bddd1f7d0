import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The id of the health code's mini program in Alipay. */
  healthCodeAppId: '',
  /** The id of the travel code's mini program in WeChat. */
  itineraryCodeId: '',
  riskAreaUrl: '',
  travelPolicyUrl: '',
  patientTrajectoryUrl: '',
})
