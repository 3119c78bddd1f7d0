import type { TravelSiteDto } from '@proto/travel'
import { previewUrl } from '@packages/tavlo-core-app/file-url'

export type Site = TravelSiteDto.AsObject
type Priced = Pick<Site, 'price'>

/** The URL of a tourist site's picture. `size` is a query that makes the service return a smaller copy: "width=750". */
export const sitePicture = (path: string, size: string) => path && `${previewUrl(path)}?${size}`

/** The URLs of a tourist site's pictures, or of its cover if it has no other pictures. */
export function sitePictures({ resultsList, picUrl }: Site, size: string) {
  return (resultsList.length ? resultsList.map(image => image.imgSrc) : [picUrl]).map(path => sitePicture(path, size))
}

/** The price without trailing zeros: "12.5". */
export const plainPrice = ({ price }: Priced) => String(Number(price?.value) || '免费')

/** The price as the service has formatted it: "12.50". */
export const ticketPrice = ({ price }: Priced) => Number(price?.value) ? price!.value : '免费'

/** The average score with one decimal; 0 if nobody has reviewed the site yet. */
export const scoreOf = ({ appraiseScore }: Site) => Number(Number(appraiseScore).toFixed(1)) || 0

export const scoreText = (site: Site) => scoreOf(site) ? `${scoreOf(site)}分` : '暂无评分'

export const hasPosition = ({ longitude, latitude }: Site) => !!longitude && !!latitude
