/**
 * Returns a villager's household number (户号), or "" if it only says that there is none: "无", "0", "/". The form for a
 * new villager requires a number, so people type this if they don't know it, and all of them would be one household.
 * Other texts can be numbers: "甲", "十二号".
 */
export function householdNumber(text: string) {
  return /^(?:[\p{P}\p{S}\s0０]|暂?无|没有|未知|不详|不清楚|不知道|户号)*$/u.test(text) ? '' : text
}
