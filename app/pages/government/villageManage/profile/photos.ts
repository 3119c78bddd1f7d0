import { imageCategory } from '@codes/zara'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryVillageImageDto, CountryVillageImageReq } from '@proto/zara'

/**
 * Returns the photos of a village (`village`) and those of its honours (`honours`). Each of the two is a string of
 * stored paths, joined by ",".
 */
export async function findPhotos(area: string) {
  const filter = CountryVillageImageDto.from({ area })
  const reply = await zaraPromiseClient.findCountryVillageImageList(
    CountryVillageImageReq.from({ countryvillageimagedto: filter }),
  )
  const { resultsList } = reply.toObject()
  const pathsOf = (category: string) =>
    resultsList
      .filter(photo => photo.imageCategory === category && photo.imgSrc)
      .map(photo => photo.imgSrc)
      .join(',')
  return { village: pathsOf(imageCategory.village), honours: pathsOf(imageCategory.honour) }
}
