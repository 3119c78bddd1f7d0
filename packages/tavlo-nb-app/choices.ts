import type { Option } from '@kit/form'

export const DEFAULT_YEAR = '2020'
export const allYears = ['2020', '2021', '2022', '2023', '2024', '2025']
export const yearsWithFigures = ['2020', '2021']

/** The choices of a table of texts by their codes; of a list, by their places. */
export const coded = (texts: Record<string, string> | string[]): Option<string>[] => Object.entries(texts).map(([value, label]) => ({ value, label }))

/** Choices whose text is their value. */
export const named = (texts: readonly string[]): Option<string>[] => texts.map(text => ({ value: text, label: text }))
