import { currentPosition, openSettings, PositionError } from '@kit/device'
import { logError } from '@kit/log'
import { confirm } from '@kit/messages'
import { usePage } from '@kit/pages'
import { globalData } from '@packages/tavlo-core-app/global-data'
import { ref } from 'vue'

/** The city and district of the phone's position, for the home screen's header. */
export function usePlace() {
  const { shown } = usePage()
  const place = ref('')

  async function locate() {
    place.value = '定位中'
    try {
      const { longitude, latitude, address } = await currentPosition({ address: true })
      globalData.towncode = `${longitude},${latitude}`
      place.value = [address?.city, address?.district].filter(Boolean).join('-') || '未定位'
    }
    catch (e) {
      logError(e)
      place.value = '未定位'
      // Do not ask the user to turn on the location service if it is on, or if they have already opened another page.
      const mayBeOff = e instanceof PositionError && e.reason !== 'notFound'
      if (mayBeOff && shown.value && await confirm({ message: '需要获取您的位置才能继续提供服务，请在系统设置中开启定位服务', confirmText: '去设置' })) {
        openSettings()
        locateOnReturn()
      }
    }
  }

  /**
   * Looks for the place again when the user is back. The event also occurs when the phone's settings open: then waits
   * for the next one.
   */
  function locateOnReturn() {
    document.addEventListener('visibilitychange', () => document.hidden ? locateOnReturn() : locate(), { once: true })
  }

  locate()
  return place
}
