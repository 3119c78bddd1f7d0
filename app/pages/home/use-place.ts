import { currentPosition, openSettings } from '@kit/device'
import { logError } from '@kit/log'
import { confirm } from '@kit/messages'
import { usePage } from '@kit/pages'
import { globalData } from '@packages/tavlo-core-app/global-data'
import { ref } from 'vue'

/** The city and district of the phone's position, for the home screen's header. */
export function usePlace() {
  const { shown } = usePage()
  const place = ref('定位中')

  async function locate() {
    try {
      const { longitude, latitude, address } = await currentPosition({ address: true })
      globalData.towncode = `${longitude},${latitude}`
      place.value = [address?.city, address?.district].filter(Boolean).join('-') || '未定位'
    }
    catch (e) {
      logError(e)
      place.value = '未定位'
      // Do not ask the user to turn on the location service if they have already opened another page.
      if (shown.value && await confirm({ message: '需要获取您的位置才能继续提供服务，请在系统设置中开启定位服务', confirmText: '去设置' }))
        openSettings()
    }
  }

  locate()
  return place
}
