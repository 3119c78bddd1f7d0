import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The health code's mini program in Alipay. */
  healthCodeAppId: '',
  /** The itinerary code's mini program in WeChat. */
  itineraryCodeId: '',
  riskAreaUrl: '',
  travelPolicyUrl: '',
  patientTrajectoryUrl: '',
})
