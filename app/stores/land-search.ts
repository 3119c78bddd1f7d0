export type ListCondition = 'Area' | 'Year' | 'SidyType' | 'PlantType' | 'LandType' | 'LandLevel'
export type Flag = 'Change' | 'Dang' | 'Basic' | 'Loan'
export type Condition = ListCondition | 'LandArea' | 'FamilyNo' | Flag

/** What the land selector hands to the land search. */
export type Conditions = Partial<Record<Condition, string | number>>

/** A condition of the land search in force, as the user sees it. */
export interface Chip {
  /** The field of the search request, with an initial capital. */
  key: Condition
  label: string
  value: string | number
}
