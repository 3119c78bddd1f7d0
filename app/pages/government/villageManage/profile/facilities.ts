/**
 * A village's facilities, in the order of the profile and the forms. `sample` is shown until the village's own number
 * is loaded. `form` replaces the label or the unit in the forms.
 */
export const facilities = [
  { field: 'highwayLong', name: '公路', unit: '公里', sample: 3.6, form: { label: '公路里程数' } },
  { field: 'stationCount', name: '公交站', unit: '个', sample: 3.6 },
  { field: 'streetlightCount', name: '路灯', unit: '盏', sample: 3 },
  { field: 'cemeraCount', name: '摄像头', unit: '个', sample: 3 },
  { field: 'clinecCount', name: '医疗点', unit: '个', sample: 3 },
  { field: 'bankCount', name: '银行网点', unit: '个', sample: 3 },
  { field: 'schoolCount', name: '学校', unit: '所', sample: 1 },
  { field: 'culturalCount', name: '文化站', unit: '个', sample: 1 },
  { field: 'wcCount', name: '公厕', unit: '个', sample: 9 },
  { field: 'sewageCount', name: '污水处理点', unit: '个', sample: 6 },
  { field: 'rubbishCount', name: '垃圾点', unit: '个', sample: 3 },
  { field: 'wellCount', name: '深井', unit: '口', sample: 2, form: { unit: '个' } },
  { field: 'cisternCount', name: '蓄水池', unit: '个', sample: 5 },
] as const

/** The facilities with the labels and units for the forms. */
export const facilityRows = facilities.map(({ field, name, unit, ...more }) => ({
  field,
  label: name,
  unit,
  ...'form' in more && more.form,
}))
