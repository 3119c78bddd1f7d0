/*
 * Makes the first pilot village both the default and `keyCareVillageCode`.
 */
import { COUNTY, pilotVillages } from '../county'
import { setSettings } from '../settings'

setSettings({ countyCode: COUNTY, keyCareVillageCode: pilotVillages[0]!.code, defaultVillage: pilotVillages[0] })
