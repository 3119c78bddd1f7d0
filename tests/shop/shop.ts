import { modelType, shopOrder } from '@codes/xccs'
import { accountOf } from '@platform/users'
import { goods, orders } from '@platform/xccs/records'

export const shop = '/packages/tavlo-jyxc-app/pages'

export const goodsNamed = (productName: string) => goods.where({ modelType: modelType.shop, productName }).all[0]

/** The buyer's orders and basket as the platform has stored them: one line for each kind of goods. */
export const linesOf = (buyer: string) => orders.where({ modelType: modelType.shop, createUserId: accountOf(buyer).userId }).all
export const basketOf = (buyer: string) => linesOf(buyer).filter(line => line.orderType === shopOrder.inBasket)
