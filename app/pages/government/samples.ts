/*
 * Provides fixed figures about facilities and cooperatives, the latter with a ready-made bar
 * chart.
 */
import { bars } from '@kit/charts'

// No service has these figures of the pilot villages yet: they are samples.

export const facilities = [
  { name: '公路', value: '24.4', unit: '公里' },
  { name: '候车厅', value: '16', unit: '个' },
  { name: '招呼牌', value: '16', unit: '个' },
  { name: '公交路线', value: '3', unit: '条' },
  { name: '学校', value: '3', unit: '个' },
  { name: '卫生健康机构', value: '8', unit: '个' },
  { name: '水库', value: '1', unit: '座' },
]

/**
 * The values in `figures` are text, unlike those from `findCooperatives`: `Number('3,503')` is
 * NaN, so they cannot be added up as they are.
 */
export const cooperatives = {
  count: 7,
  figures: [
    { name: '股东总数', value: '2163', unit: '人' },
    { name: '股民总数', value: '3,503', unit: '人' },
    { name: '股份总数', value: '28,497', unit: '份' },
  ],
  shares: bars(['柳湾村', '东坡村', '石桥村', '云溪村', '上河村', '枣园村'], [{ name: '单股股金', values: [102.73, 404.9, 219, 406.12, 86.53, 55.5] }], { unit: '单位：元' }),
}
