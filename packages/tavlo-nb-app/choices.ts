import type { Option } from '@kit/forms'

export const DEFAULT_YEAR = '2020'
export const allYears = ['2020', '2021', '2022', '2023', '2024', '2025']
export const yearsWithFigures = ['2020', '2021']

/** Options with their index as value: "0", "1" and so on. */
export function numbered(texts: string[]): Option<string>[] {
  return texts.map((label, place) => ({ value: String(place), label }))
}
