/*
 * Describes the three service boards in one shape, with their texts, look and routes, and derives
 * from them the tiles that open their lists. A new board needs its own `Board` constant and a
 * place in the array of `boardTiles`.
 */
import type { Tile } from '@kit/components/Tiles.vue'
import type { Tone } from '@kit/look'
import { pages } from '@kit/pages'

/**
 * The three routes are full paths from the app's root, as `pages.open` gets `list` unchanged.
 */
export interface Board {
  title: string
  icon: string
  tone: Tone
  /** The text of the raised button in the tab bar, which opens the form. */
  publishText: string
  /** The message after a post was published. */
  published: string
  list: string
  form: string
  centre: string
}

export const jobBoard: Board = {
  title: '零工兼职',
  icon: 'todo-list',
  tone: 'brand',
  publishText: '招零工',
  published: '您已经成功发布招聘信息，有需要的人将会获得你的联系方式，请保持电话畅通哦。。。',
  list: '/pages/servicePage/parttimeJob/index',
  form: '/pages/servicePage/parttimeJob/parttimeForm',
  centre: '/pages/servicePage/parttimeJob/userCenter/index',
}

export const goodsBoard: Board = {
  title: '二手闲置',
  icon: 'bag',
  tone: 'caution',
  publishText: '发闲置',
  published: '您的闲置物品已经发布，有需要的人将会获得你的联系方式，请保持电话畅通哦...',
  list: '/pages/servicePage/secondHand/index',
  form: '/pages/servicePage/secondHand/releaseForm',
  centre: '/pages/servicePage/secondHand/userCenter/index',
}

export const idleBoard: Board = {
  title: '闲人出租',
  icon: 'friends',
  tone: 'good',
  publishText: '我是闲人',
  published: '您已经成功发布个人信息，有需要的人将会获得你的联系方式，请保持电话畅通哦。。。',
  list: '/pages/servicePage/IdleRental/index',
  form: '/pages/servicePage/IdleRental/idelForm',
  centre: '/pages/servicePage/IdleRental/center',
}

/**
 * The tiles keep the order of this array. They get only the fields named here, so a new field of
 * `Board` does not reach them by itself.
 */
export const boardTiles: Tile[] = [jobBoard, goodsBoard, idleBoard].map(({ title, icon, tone, list }) => ({
  title,
  icon,
  tone,
  open: () => pages.open(list),
}))
