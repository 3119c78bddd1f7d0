import { modelType, shopOrder } from '@codes/xccs'
import { accountOf } from '@platform/users'
import { goods, orders } from '@platform/xccs/records'

export const shop = '/packages/tavlo-jyxc-app/pages'

export const goodsNamed = (productName: string) => goods.where({ modelType: modelType.shop, productName }).all[0]!

/** Returns the buyer's order lines that the platform has stored, including those in the basket. Each line is for one product. */
export const linesOf = (buyer: string) => orders.where({ modelType: modelType.shop, createUserId: accountOf(buyer).userId }).all
export const basketOf = (buyer: string) => linesOf(buyer).filter(line => line.orderType === shopOrder.inBasket)
