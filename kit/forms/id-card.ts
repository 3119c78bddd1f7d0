// No code calls these functions yet. They are meant for the feature packages in `packages/`.
/** The age in whole years for a birth date "YYYY-MM-DD"; -1 for a future year. */
export function jsGetAge(birthDate?: string | null) {
  if (!birthDate)
    return 0
  const [year, month, day] = birthDate.split('-').map(Number) as [number, number, number]
  const years = new Date().getFullYear() - year
  return years > 0 ? age(year, month, day) : Math.max(years, -1)
}

/** The age from an ID card number of 18 or 15 characters; 0 for any other text. */
export function GetAge(idNumber?: string | null) {
  const birth = idNumber && birthDigits(idNumber)
  return birth ? age(Number(birth.slice(0, 4)), Number(birth.slice(4, 6)), Number(birth.slice(6))) : 0
}

export function GetSex(idNumber?: string | null) {
  if (!idNumber || !birthDigits(idNumber))
    return ''
  return Number(idNumber.length === 18 ? idNumber[16] : idNumber[14]) % 2 === 1 ? '男' : '女'
}

/** The birth date as "YYYY/MM/DD", from an ID card number of 18 characters. */
export function interceptIdcard(idNumber = '') {
  return [idNumber.slice(6, 10), idNumber.slice(10, 12), idNumber.slice(12, 14)].join('/')
}

/** The birth date as "YYYYMMDD". The old ID card numbers of 15 digits omit the century, which is always 19. */
function birthDigits(idNumber: string) {
  return { 18: idNumber.slice(6, 14), 15: `19${idNumber.slice(6, 12)}` }[idNumber.length]
}

function age(year: number, month: number, day: number) {
  const today = new Date()
  const isBeforeBirthday = today.getMonth() + 1 < month || (today.getMonth() + 1 === month && today.getDate() < day)
  return today.getFullYear() - year - (isBeforeBirthday ? 1 : 0)
}
