export type ListCondition = 'Area' | 'Year' | 'SidyType' | 'PlantType' | 'LandType' | 'LandLevel'
export type Flag = 'Change' | 'Dang' | 'Basic' | 'Loan'
export type Condition = ListCondition | 'LandArea' | 'FamilyNo' | Flag

/** The conditions that the user has chosen for the land search. */
export type Conditions = Partial<Record<Condition, string | number>>

/** A condition of the current land search, shown as a button that removes it. */
export interface Chip {
  /** The name of the field in the search request, with a capital first letter: "LandArea". */
  key: Condition
  label: string
  value: string | number
}
