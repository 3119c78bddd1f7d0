import type { Option } from '@kit/form'
import { logError } from '@kit/log'
import { storage } from '@kit/storage'
import { findDictionary } from '@packages/tavlo-core-app/dictionary'

/** The register's dictionaries that forms all over the app read from storage: field and dictionary code. */
const codes = {
  gender: 'AAB003',
  relationShip: 'AAB006',
  education: 'AAB008',
  nation: 'AAB007',
  politicStatus: 'AAK033',
  isMarriage: 'AAB011',
  isOnly: 'AAB019',
  isPower: 'AAB019',
  isMedicalInsurance: 'AAB019',
  isSocialSecurity: 'AAB019',
  identityType: 'identity_type',
  hasJob: 'has_job',
  testVillage: 'test_village',
  rewardSupplement: 'reward_supplement',
}

/** Each answer is kept at once, so that a failed one takes nothing from the others. */
export function preloadDictionaries() {
  const personDict: Record<string, Option<string>[]> = {}
  for (const [field, code] of Object.entries(codes)) {
    findDictionary(code).then((list) => {
      personDict[field] = list
      storage.set('personDict', JSON.stringify(personDict))
    }, logError)
  }
}
