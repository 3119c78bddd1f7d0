import { imageCategory } from '@codes/zara'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryVillageImageDto, CountryVillageImageReq } from '@proto/zara'

/** The photos of a village and of its honours, each as stored paths joined by ",". */
export async function findPhotos(area: string) {
  const filter = new CountryVillageImageDto().setArea(area)
  const { resultsList } = (await zaraPromiseClient.findCountryVillageImageList(new CountryVillageImageReq().setCountryvillageimagedto(filter))).toObject()
  const pathsOf = (category: string) => resultsList.filter(photo => photo.imageCategory === category && photo.imgSrc).map(photo => photo.imgSrc).join(',')
  return { village: pathsOf(imageCategory.village), honours: pathsOf(imageCategory.honour) }
}
