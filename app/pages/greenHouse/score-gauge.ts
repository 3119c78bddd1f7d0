/*
 * Builds the chart option of a gauge that shows a score from 0 to 100. Two gauge series with the
 * same geometry and value lie on top of each other: the first draws the wide band, the scale and
 * the figure, the second only a narrower, darker bar.
 */
import type { ChartOption } from '@kit/charts'

/**
 * Both series spread this object, so their arcs stay aligned. The arc spans 220 degrees, from 200
 * down to -20, so a score of 50 points straight up, at 90.
 */
const arc = {
  type: 'gauge' as const,
  center: ['50%', '70%'],
  radius: 72,
  startAngle: 200,
  endAngle: -20,
  min: 0,
  max: 100,
  pointer: { show: false },
}
const hidden = { show: false }

export function scoreGauge(value: number): ChartOption {
  return {
    title: { text: '环境监测评分', left: 'center', top: '85%', padding: 0, textStyle: { fontSize: 14 } },
    series: [
      {
        ...arc,
        data: [{ value }],
        splitNumber: 10,
        progress: { show: true, width: 20, itemStyle: { color: '#ffc880' } },
        axisLine: { lineStyle: { width: 20 } },
        axisTick: { distance: -26, length: 4, splitNumber: 5 },
        splitLine: { distance: -29, length: 7, lineStyle: { width: 2 } },
        axisLabel: { distance: -10, fontSize: 12 },
        detail: { offsetCenter: [0, '-10%'], formatter: '{value}分', fontSize: 28, fontWeight: 'bold' },
      },
      {
        ...arc,
        data: [{ value }],
        progress: { show: true, width: 8, itemStyle: { color: '#FF9200' } },
        axisLine: hidden,
        axisTick: hidden,
        splitLine: hidden,
        axisLabel: hidden,
        detail: hidden,
      },
    ],
  }
}
