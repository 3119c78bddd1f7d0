/*
 * Serves the travel guide: sights, restaurants and farm stays, together with the dishes and rooms
 * that these offer. All of them are rows of one table. An offer carries the id of its house in
 * `parentId`, while a site of its own has '' there, and the handlers separate the two by this
 * field. Ids come from names through `idOf`, so a row can be referred to by name before the table
 * is read, but two rows must not share a name.
 */
import type { Scene } from './scenes'
import { diningKind, siteKind } from '@codes/travel'
import { TravelImageDto, TravelSiteDto } from '@proto/travel'
import { travelService } from '@proto/travel/service'
import { placeName, positionOf, villages } from '../county'
import { stableId } from '../ids'
import { extendMenu } from '../permissions'
import { randomFrom } from '../random'
import { serve } from '../serve'
import { printAtStart, setSettings } from '../settings'
import { table } from '../table'
import { scenePath } from './scenes'

const idOf = (name: string) => stableId('site', name)

extendMenu('visitor', { url: 'pages/visitor' })
// The name must match the entry under `train` in `sights`, or the setting points to no site.
setSettings({ smallTrainSiteId: idOf('花海小火车') })
printAtStart(site => `Reviews of a site, which no link reaches: ${site}/#/pages/visitor/travel/comment`)

/**
 * The key is also the scene that is drawn for the site. `names` is split at spaces, so no name can
 * contain one.
 */
const sights: Partial<Record<Scene, { label: string, intro: string, names: string }>> = {
  flowers: { label: '赏花,拍照打卡', intro: '千亩花田顺坡铺开，从春到秋花开不断', names: '青禾花海 东坡油菜花田 平川薰衣草园 沙河向日葵谷 新堡芍药园' },
  mountain: { label: '自然风光,登山,避暑', intro: '松林满山，登顶可看云海日出', names: '松岭国家森林公园 白石大峡谷 云溪瀑布 北沟云海观景台 大坪高山草甸' },
  train: { label: '亲子同乐,小火车', intro: '坐上小火车，二十分钟穿过田野和花海', names: '花海小火车 田园亲子乐园' },
  temple: { label: '名胜古迹', intro: '始建于明代，砖雕木刻保存完好', names: '石桥古塔 上河文昌阁 槐树湾古寺 新堡古城楼' },
  lake: { label: '湖泊,游船', intro: '湖水清浅，可泛舟、垂钓、看水鸟', names: '柳湾湿地公园 月牙湖 沙河水库风景区 上河荷塘' },
  orchard: { label: '', intro: '春天赏花，夏秋采摘，四季都有看头', names: '杏树沟杏花村 枣园采摘园 十里桃花溪 松林红叶谷 东坡梨园' },
}

const restaurants = ['老灶台', '柴火鸡', '河鲜馆', '手擀面馆', '铁锅炖']
const farmStays = ['人家', '小院', '山居', '农庄', '客栈']
/**
 * The third entry is the price. '' means that none is given, while '0.00' is a non-empty string
 * and is kept as a price.
 */
const dishes = [
  ['柴火炖土鸡', '散养土鸡，慢炖两小时', '88.00'],
  ['红烧河鲤', '当天现捕', '58.00'],
  ['时令野菜', '随季节更换', ''],
  ['手擀面', '到店赠送一份', '0.00'],
]
const rooms = [['山景大床房', '含双人早餐', '168.00'], ['农家土炕房', '可住四人', '128.00'], ['农家八大碗', '供六至八人', '268.00']]

function seeds() {
  const { between, pick } = randomFrom(26)

  // A site belongs to the village whose name, without its last character, begins the name of the
  // site. If there is none, `index` assigns the villages in turn.
  function site(travelName: string, scene: Scene, index: number) {
    const { code } = (villages.find(({ name }) => travelName.startsWith(name.slice(0, -1)))
      ?? villages[index % villages.length])!
    // Some sites have no position, no rating and only one picture, as in real data.
    const isSparse = index % 12 === 11
    return {
      travelId: { value: idOf(travelName) },
      parentId: '',
      travelName,
      areaCode: code,
      address: placeName(code),
      ...isSparse ? {} : positionOf(code),
      star: String(between(3, 5)),
      appraiseScore: isSparse ? '' : (between(41, 49) / 10).toFixed(1),
      appraiseNum: isSparse ? 0 : between(12, 1800),
      phoneNo: `0999-55${between(10000, 99999)}`,
      picUrl: scenePath(scene, travelName),
      resultsList: isSparse
        ? []
        : [travelName, `${travelName} 2`, `${travelName} 3`].map(title =>
            TravelImageDto.from({ imgSrc: scenePath(scene, title) }).toObject(),
          ),
    }
  }

  // Sorting by rank puts the first sight of each scene ahead of all second ones. The sort is
  // stable, so the scenes keep their order within a rank. `index` is counted after the sort and
  // decides price and sparseness.
  const scenic = Object.entries(sights)
    .flatMap(([scene, { names, ...kind }]) =>
      names.split(' ').map((name, rank) => ({ ...kind, scene: scene as Scene, name, rank })),
    )
    .sort((a, b) => a.rank - b.rank)
    .map(({ scene, name, label, intro }, index) => {
      // '0' is a non-empty string, so the site has a price of zero, but no original price because
      // `Number` gives 0. '' gives neither. '12.50' gets the original price '25'.
      const price = ['30.00', '0', '12.50', '60.00', ''][index % 5]
      return {
        ...site(name, scene, index),
        mainType: siteKind.scenic,
        label,
        intro,
        openTime: pick(['08:00-18:00', '08:30-17:30', '全天开放']),
        price: price ? { value: price } : undefined,
        originalPrice: Number(price) ? { value: String(Number(price) * 2) } : undefined,
        content: `<p><b>${name}</b>距县城约${between(8, 40)}公里。${intro}，是周末出游的好去处。</p>`
          + `<p><img src="/private/preview${scenePath(scene, `${name} 4`)}" alt="${name}"></p>`
          + '<p>园内步道平缓，沿途设有观景台和休息亭，老人孩子都能走完全程。出口处有村民开办的集市，可以买到当季的瓜果和土特产。</p>',
        walkThrough: '建议游玩两到三小时，上午光线最好。\n县城汽车站每半小时有一班公交直达。\n山里早晚凉，请带一件外套。',
      }
    })

  const dining = (count: number, subType: number, endings: string[], scene: Scene, offers: string[][]) =>
    Array.from({ length: count }, (_, index) => {
      // Goes through all villages once per round and shifts the endings by one each round, so a
      // village gets a different name the next time. With 10 villages and 5 endings, index 13 is
      // round 1, place 3 and takes ending 4. Names repeat once there are more rounds than endings.
      const [round, place] = [Math.floor(index / villages.length), index % villages.length]
      const name = villages[place]!.name.slice(0, -1) + endings[(round + place) % endings.length]
      const kind = { mainType: siteKind.dining, subType }
      const house = {
        ...site(name, scene, index),
        ...kind,
        intro: '自家菜园现摘现做，院里可停车',
        openTime: '10:00-21:30',
        price: index % 6 === 5 ? undefined : { value: `${between(4, 16) * 10 - 2}.00` },
      }
      // The id includes the name of the house, because every house offers the same things. The
      // picture depends on the offer alone, so houses share it.
      const children = offers.map(([travelName, intro, price]) => ({
        travelId: { value: idOf(name + travelName) },
        parentId: idOf(name),
        ...kind,
        travelName,
        intro,
        price: price ? { value: price } : undefined,
        picUrl: scenePath(travelName!.endsWith('房') ? 'room' : 'dish', travelName!),
      }))
      // Every fourth house, from index 3 on, has no offers.
      return index % 4 === 3 ? [house] : [house, ...children]
    }).flat()

  return [
    ...scenic,
    ...dining(20, diningKind.restaurant, restaurants, 'dish', dishes),
    ...dining(45, diningKind.farmStay, farmStays, 'courtyard', rooms),
  ]
}

export const sites = table<TravelSiteDto, { parentId: string }>('travel sites', TravelSiteDto, seeds)

export default serve(travelService, {
  // Without a parent, the search covers only sites of their own. With one, it returns what that
  // house offers.
  findTravelSitePage: req => sites.where({ parentId: req.parentId?.value ?? '' })
    .page(req, { mainType: 'equal', subType: 'equal', areaCode: 'prefix', travelName: 'contains' }),
  findTravelSiteById: id => sites.get(id),
  // Returns the four sites that follow the requested one in the table. After the last site, continues with the first.
  findTravelSiteList(req) {
    // A falsy `mainType` spreads to nothing, so sites of all types are candidates.
    const { all } = sites.where({ parentId: '', ...req.mainType && { mainType: req.mainType } })
    const own = all.findIndex(site => site.travelId?.value === req.travelId?.value)
    // With six sites and the requested one at index 4, the result is 5, 0, 1, 2. An unknown id
    // gives `own` = -1, hence the first four. The requested site is never included, so a short
    // table returns fewer.
    return { resultsList: [...all.slice(own + 1), ...all.slice(0, Math.max(own, 0))].slice(0, 4) }
  },
  insertUserAccessLog: () => 'ok',
})
