import type { CountryFarmerDto } from '@proto/zara'

/** "35岁", or "" for people without a date of birth: the service sends 0 as their age. */
export const ageText = ({ age, birthDate }: Pick<CountryFarmerDto.AsObject, 'age' | 'birthDate'>) => age || birthDate?.seconds ? `${age}岁` : ''
