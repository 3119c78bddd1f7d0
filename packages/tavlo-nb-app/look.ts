export const subsidyBlue = '#3567D5'

/** The colours of the first and the second series of a chart. */
export const seriesColors = ['#2D9CF3', '#5AD8A6']

/** Shown when a list or search has no results. */
export const NOTHING_FOUND = '暂无查询数据'
