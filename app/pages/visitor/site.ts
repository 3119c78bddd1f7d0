import type { TravelSiteDto } from '@proto/travel'
import { previewUrl } from '@packages/tavlo-core-app/file-url'

export type Site = TravelSiteDto.AsObject
type Priced = Pick<Site, 'price'>

/** The address of a site's picture. `size` is a query for the file service, to get a smaller copy. */
export const sitePicture = (path: string, size?: string) => path && previewUrl(path) + (size === undefined ? '' : `?${size}`)

/** The addresses of a site's pictures, or of its cover if it has no other pictures. */
export function sitePictures({ resultsList, picUrl }: Site, size: string) {
  return (resultsList.length ? resultsList.map(image => image.imgSrc) : [picUrl]).map(path => sitePicture(path, size))
}

/** The price without trailing zeros: "12.5". */
export const plainPrice = ({ price }: Priced) => String(Number(price?.value) || '免费')

/** The price as the service has formatted it: "12.50". */
export const ticketPrice = ({ price }: Priced) => Number(price?.value) ? price!.value : '免费'

export const scoreText = ({ appraiseScore }: Site) => appraiseScore ? `${appraiseScore}分` : '暂无评分'

export const hasPosition = ({ longitude, latitude }: Site) => !!longitude && !!latitude
