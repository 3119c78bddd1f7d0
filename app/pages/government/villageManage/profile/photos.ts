import { useQeltSaveStore } from '@app/stores/qelt-save'
import { imageCategory } from '@codes/zara'
import { onShow } from '@kit/pages'
import { useLoaded } from '@kit/use-loaded'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { previewUrl } from '@packages/tavlo-core-app/file-url'
import { CountryVillageImageDto, CountryVillageImageReq } from '@proto/zara'
import { computed, reactive, watch } from 'vue'

/** Has the store hold a village's photos, as lists of stored paths joined by ",". */
export function keepPhotos(area: string, village: string, honours: string) {
  const store = useQeltSaveStore()
  store.setrmImage(village)
  store.setryImage(honours)
  store.setImagesOf(area)
}

/** Those in the store, else the service's. */
export async function findPhotos(area: string) {
  const store = useQeltSaveStore()
  if (store.imagesOf === area)
    return { village: store.rmImages, honours: store.ryImages }
  const filter = new CountryVillageImageDto().setArea(area)
  const { resultsList } = (await zaraPromiseClient.findCountryVillageImageList(new CountryVillageImageReq().setCountryvillageimagedto(filter))).toObject()
  const pathsOf = (category: string) => resultsList.filter(photo => photo.imageCategory === category && photo.imgSrc).map(photo => photo.imgSrc).join(',')
  return { village: pathsOf(imageCategory.village), honours: pathsOf(imageCategory.honour) }
}

/** The addresses of a village's photos, for its profile. What the form has saved shows at once. */
export function useVillagePhotos(area: string) {
  const store = useQeltSaveStore()
  const loading = useLoaded(() => findPhotos(area))
  const urls = (paths: string) => store.imagesOf === area ? paths.split(',').filter(Boolean).map(path => previewUrl(path)) : []

  keepPhotos('', '', '')
  // While these were on their way, the form may have saved newer ones. A closed page keeps none: the store may hold another village's.
  watch(() => loading.data, photos => photos && store.imagesOf !== area ? keepPhotos(area, photos.village, photos.honours) : undefined)
  onShow(() => store.imagesOf === area || loading.reload())

  return reactive({
    loading,
    village: computed(() => urls(store.rmImages)),
    honours: computed(() => urls(store.ryImages)),
  })
}
