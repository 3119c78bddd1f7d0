/*
 * Fills in the three posting forms with acceptable sample data. Each function types the texts
 * first and then makes its choices, and leaves the sending to the test. `phone` is exported so
 * that tests can recognise their own posts.
 */
import type { Page } from 'playwright-core'
import { choose, field, fill } from '../app'
import { pickPlace } from '../boards'

export const root = '/pages/servicePage'
export const phone = '13712345678'

export async function fillJob(page: Page) {
  await fill(page, { 工作内容: '收花椒', 预计工作时长: '5', 招聘人数: '3', 薪资水平: '180', 职位要求: '不怕扎手', 联系人: '老张', 联系电话: phone })
  await choose(page, '结薪方式', '日结工资')
  await choose(page, '所属村', '柳湾村')
  await pickPlace(page, '工作地点')
}

export async function fillGoods(page: Page) {
  await field(page, '请输入您闲置物品的信息及转手原因···').fill('榆木衣柜')
  await fill(page, { 价格: '12.5', 联系人: '老张', 联系电话: phone })
  await choose(page, '类型', '家具')
  await pickPlace(page, '地址')
}

/**
 * Leaves out ID number, gender and age, so it suits only accounts for which the form does not ask
 * for them.
 */
export async function fillPerson(page: Page) {
  await fill(page, { 联系电话: phone, 自我评价: '会编筐' })
  await pickPlace(page, '当前位置')
}
