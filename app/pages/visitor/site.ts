import type { TravelSiteDto } from '@proto/travel'
import { previewUrl } from '@packages/tavlo-core-app/file-url'

export type Site = TravelSiteDto.AsObject
type Priced = Pick<Site, 'price'>

/** The address of a site's picture; `size` is the file service's query for a scaled copy. */
export const sitePicture = (path: string, size?: string) => path && previewUrl(path) + (size === undefined ? '' : `?${size}`)

/** Its pictures; the cover stands in for those that it lacks. */
export function sitePictures({ resultsList, picUrl }: Site, size: string) {
  return (resultsList.length ? resultsList.map(image => image.imgSrc) : [picUrl]).map(path => sitePicture(path, size))
}

/** Without trailing zeros. */
export const plainPrice = ({ price }: Priced) => String(Number(price?.value) || '免费')

/** As the service has written it. */
export const ticketPrice = ({ price }: Priced) => Number(price?.value) ? price!.value : '免费'

export const scoreText = ({ appraiseScore }: Site) => appraiseScore ? `${appraiseScore}分` : '暂无评分'

export const hasPosition = ({ longitude, latitude }: Site) => !!longitude && !!latitude
