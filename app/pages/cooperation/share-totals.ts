/** The totals of a cooperative's shares: counts in blue, amounts of money in red. */
export const shareTotals = [
  { key: 'holderCount', name: '股东总数', unit: '人', tone: 'brand' },
  { key: 'personCount', name: '股民总数', unit: '人', tone: 'brand' },
  { key: 'shareCount', name: '股份总数', unit: '份', tone: 'brand' },
  { key: 'shareMoney', name: '每股金额', unit: '元', tone: 'warn' },
  { key: 'shareMoneySum', name: '股金合计', unit: '元', tone: 'warn' },
] as const
