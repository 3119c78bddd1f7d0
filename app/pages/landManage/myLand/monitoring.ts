import { landPicture, weatherPicture } from '../pictures'

/**
 * A bar that shows how much of the parcel has each grade, from the worst to the best. `scale` has the labels for the
 * worst and the best grade.
 */
export interface Bar { name?: string, shares: number[], scale?: [low: string, high: string] }

interface Block {
  title: string
  /** The tags below the title. */
  info: string[]
  /** The last part of the route to the details page. */
  more: string
  picture: string
  texts?: string[]
  readings?: { name: string, datas?: number, unit: string, icon: string }[]
  bars?: Bar[]
}

const growth = [0.05, 0.06, 0.11, 0.03, 0.01]

/** Sample data, the same for every parcel. */
export const blocks: Block[] = [
  {
    title: '气象资料',
    info: ['温度', '降水量', '活动积温'],
    more: 'meteData',
    picture: weatherPicture('sun-cloud'),
    texts: ['较过去十年'],
    readings: [
      { name: '温度', datas: -6, unit: '°C', icon: weatherPicture('hot') },
      { name: '降水', datas: 156, unit: 'mm', icon: weatherPicture('rain') },
      { name: '活动积温', unit: '°C', icon: weatherPicture('hot') },
      { name: '日照', datas: 7.6, unit: 'h', icon: weatherPicture('sun') },
    ],
  },
  {
    title: '长势监测',
    info: ['作物长势'],
    more: 'growthMonitor',
    picture: landPicture('growth'),
    texts: ['作物长势监测'],
    bars: [{ shares: growth, scale: ['差', '好'] }],
  },
  {
    title: '水分管理',
    info: ['土壤水分', '作物长势'],
    more: 'waterMonitor',
    picture: landPicture('water'),
    bars: [{ name: '土壤水分', shares: [], scale: ['干旱', '湿润'] }, { name: '长势情况', shares: growth, scale: ['差', '好'] }],
  },
  {
    title: '养分管理',
    info: ['土壤养分', '施肥处方'],
    more: 'nutrientMonitor',
    picture: landPicture('nutrients'),
    bars: [
      { name: '氮', shares: [0.06, 0.03, 0.02, 0.01, 0.13] },
      { name: '磷', shares: [0.03, 0.05, 0.09, 0.01, 0.07] },
      { name: '钾', shares: [0.06, 0.03, 0.02, 0.04, 0.10], scale: ['缺乏', '丰富'] },
    ],
  },
  {
    title: '病虫害管理',
    info: ['无病虫害'],
    more: 'pestsMonitor',
    picture: './static/bingchong/insect.svg',
    texts: ['当前地块短期内无病虫害威胁'],
  },
  {
    title: '收获管理',
    info: ['成熟期预测', '单产估算', '品质监测'],
    more: 'harvestMonitor',
    picture: landPicture('harvest'),
    texts: ['预计成熟时间', '2020.0525-2020.05.27'],
    bars: [{ shares: [0.03, 0.01, 0.02, 0.04, 0.15], scale: ['产量低', '产量高'] }],
  },
]
