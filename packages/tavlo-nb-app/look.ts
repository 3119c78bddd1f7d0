export const subsidyBlue = '#3567D5'

/** Of the first and the second series of a chart. */
export const seriesColors = ['#2D9CF3', '#5AD8A6']

/** What a search that has found nothing says. */
export const NOTHING_FOUND = '暂无查询数据'
