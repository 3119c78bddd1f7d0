import type { CountryFarmerDto } from '@proto/zara'

/** "35岁", or "" for people without a date of birth: the service sends 0 as their age. */
export function ageText({ age, birthDate }: Pick<CountryFarmerDto.AsObject, 'age' | 'birthDate'>) {
  return age || birthDate?.seconds ? `${age}岁` : ''
}
