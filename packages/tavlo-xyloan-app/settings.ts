import type { Region } from '@kit/forms'
import { cityName, countyName, provinceName } from '@packages/tavlo-core-app/place'
import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The banks and the guarantee company in the guide (办事指南), with their phone numbers. */
  loanContacts: [] as { name: string, tel: string }[],
  /**
   * The regions that the loan forms offer for addresses: provinces with their cities, and cities with their counties.
   * If this is empty, they offer only the app's own county.
   */
  loanRegions: {} as Record<string, Record<string, string[]>>,
})

const ownCounty = { [provinceName]: { [cityName]: [countyName] } }

export const startRegion = `${provinceName}-${cityName}-${countyName}`

interface Tree { [name: string]: Tree | string[] }

export function regions(
  tree: Tree | string[] = Object.keys(settings.loanRegions).length ? settings.loanRegions : ownCounty,
  above = '',
): Region[] {
  return Array.isArray(tree)
    ? tree.map(label => ({ value: above + label, label }))
    : Object.entries(tree).map(([label, below]) => ({
        value: above + label,
        label,
        children: regions(below, above + label),
      }))
}
