/*
 * Serves the board for used goods and seeds it with sample postings. Every read passes through
 * `shownTo`, which adds the portrait and hides contact details that the user may not see. Every
 * update first passes `ownPosting`, so only the author can edit a posting or change its state.
 */
import type { User } from '../users'
import { goodsState, ownPostings, selfPickUp } from '@codes/bmfw'
import { ServiceGoodsSupplyDto } from '@proto/bmfw'
import { bmfwService } from '@proto/bmfw/service'
import { complete, nextState, ownPosting, postedBy, seedPostings, shownPosting } from '../postings'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { withPortrait } from './portrait'
import { thingPicture, usedThings } from './used-things'

export const goods = table('usedGoods', ServiceGoodsSupplyDto, () =>
  seedPostings(Object.values(goodsState), ({ common, state, address }, index) => {
    const [discriptiom, goodsType, price, drawing] = usedThings[index % usedThings.length]!
    // Gives one to three pictures: index 4 gets 1 + 4 % 3 = 2, with looks 4 and 5.
    const serviceImage = Array.from({ length: 1 + index % 3 }, (_, view) => thingPicture(drawing, index + view))
      .join(',')
    return {
      ...common,
      address,
      discriptiom,
      goodsType,
      goodsPrice: price + index % 5 * 10,
      goodsStatus: state,
      pickUpWay: selfPickUp,
      serviceImage,
    }
  }))

/**
 * Closed goods can go on sale again. Sold goods have no entry, so that state is final.
 */
const moves = { [goodsState.onSale]: [goodsState.sold, goodsState.closed], [goodsState.closed]: [goodsState.onSale] }

function shownTo(user: User, thing: ServiceGoodsSupplyDto.AsObject) {
  return withPortrait(shownPosting(thing, thing.goodsStatus, user))
}

export default serve(bmfwService, {
  findServiceGoodsSupplyPage(req, { user }) {
    const rows = req.type === ownPostings ? goods.where({ createUserId: user.userId }) : goods
    return pageOf(
      rows.find(req, { goodsStatus: 'oneOf', goodsType: 'equal' }, '-createDate').map(thing => shownTo(user, thing)),
      req,
    )
  },

  findServiceGoodsSupplyById: ({ value }, { user }) => shownTo(user, goods.get(value)),

  // The later spreads and fields win over the request, so a client can't choose the author, id or
  // first state.
  addServiceGoodsSupply: (req, { user }) => done(goods.add({
    ...complete(req, 'discriptiom', 'issuePhone'),
    ...postedBy(user),
    goodsSupplyId: '',
    goodsStatus: goodsState.onSale,
  })),

  updateServiceGoodsSupply(req, { user }) {
    const { goodsSupplyId, goodsStatus } = ownPosting(goods, req.goodsSupplyId, user)
    // A request with a status changes nothing but the status. One without it is an edit and must
    // be complete.
    return done(req.goodsStatus
      ? goods.save({ goodsSupplyId, goodsStatus: nextState(moves, goodsStatus, req.goodsStatus) })
      : goods.save(complete(req, 'discriptiom', 'issuePhone')))
  },
})
