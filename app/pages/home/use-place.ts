import { useLoaded } from '@kit/data'
import { currentPosition, openSettings } from '@kit/device'
import { confirm } from '@kit/messages'
import { usePage } from '@kit/pages'
import { globalData } from '@packages/tavlo-core-app/global-data'
import { computed, watch } from 'vue'

/** The city and district of the phone's position, for the home screen's header. */
export function usePlace() {
  const { shown } = usePage()
  const place = useLoaded(async () => {
    const { longitude, latitude, address } = await currentPosition({ address: true })
    globalData.towncode = `${longitude},${latitude}`
    return [address?.city, address?.district].filter(Boolean).join('-')
  }, { lasting: true })

  // Ask only once, and not if the user has already opened another page.
  watch(() => place.state, async (state) => {
    if (state === 'failed' && shown.value && await confirm({ message: '需要获取您的位置才能继续提供服务，请在系统设置中开启定位服务', confirmText: '去设置' }))
      openSettings()
  }, { once: true })

  return computed(() => (place.state !== 'failed' && place.data) || (place.state === 'loading' ? '定位中' : '未定位'))
}
