import { logError } from '@kit/log'
import { storage } from '@kit/storage'
import { dictList, findDictionary } from '@packages/tavlo-core-app/dictionary'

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

/**
 * Gives the function that fetches them. Called again, it fetches those that have not come.
 * Each answer is kept at once, so that a failed one takes nothing from the others; until then its list of the last start serves.
 */
export function registerDictionaries() {
  const personDict = Object.fromEntries(Object.keys(codes).map(field => [field, dictList(field)]))
  const missing = new Map(Object.entries(codes))

  return function preload() {
    for (const [field, code] of missing) {
      findDictionary(code).then((list) => {
        missing.delete(field)
        personDict[field] = list
        storage.set('personDict', JSON.stringify(personDict))
      }, logError)
    }
  }
}
