import type { Page } from 'playwright-core'
import { goods } from '@platform/xccs/records'
import { choose, fill, givePicture, top } from '../gestures'

export const home = '/packages/tavlo-xccs-app/pages/index'
export const market = '/packages/tavlo-xccs-app/pages/ruralMarket'

/**
 * Finds goods of the market by a word in their name. The apples (红富士) belong to test4, the tomatoes (西红柿) to test3. Both goods have a trace
 * batch (溯源批次).
 */
export const goodsNamed = (word: string) => goods.all.find(item => item.modelType === '0' && item.productName.includes(word))!
export const detailOf = (word: string) => `${market}/goodDetail/goodDetail?id=${goodsNamed(word).productId}`

export const rowOf = (page: Page, words: string) => top(page).locator('article').filter({ hasText: words }).first()
export const pressIn = (page: Page, row: string, name: string) => rowOf(page, row).getByRole('button', { name, exact: true }).click()

export async function chooseCategory(page: Page, parent: string, kind: string) {
  await choose(page, '商品类别', parent)
  await choose(page, '二级类别', kind)
}

/** Fills in all required fields of the form for new goods. */
export async function fillRelease(page: Page) {
  await fill(page, { 商品标题: '霜降雪梨', 商品描述: '又脆又甜', 商品价格: '3', 销售价格: '2.5', 商品库存: '5' })
  await chooseCategory(page, '水果', '梨')
  await choose(page, '售价单位', '斤')
  for (const name of ['封面图', '轮播图']) {
    const pictures = top(page).getByRole('group', { name })
    await givePicture(page, () => pictures.getByRole('button', { name: '添加图片' }).click())
    await pictures.getByRole('button', { name: '查看图片' }).waitFor()
  }
}
