import type { PhoneServices } from './phone-services'

interface Registration { appId: string, universalLink: string }

const isCancelled = (error: unknown) => (error as Error).message.startsWith('User cancelled')

function ignoreCancelling(error: unknown) {
  if (!isCancelled(error))
    throw error
}

/**
 * Calls WeChat's library in the native app. The library reads the phone's identity when it is initialized, so it is
 * initialized only when it is needed.
 */
export function wechatInPackage(registration: Registration): Required<PhoneServices>['wechat'] {
  // Return the plugin inside an object. A Capacitor plugin seems to have every method, even `then`, so `await` would
  // treat the plugin itself as a promise.
  async function start() {
    const { CapacitorWechat: plugin } = await import('@capgo/capacitor-wechat')
    await plugin.initialize(registration)
    return { plugin }
  }

  return {
    async services() {
      const { plugin } = await start()
      return (await plugin.isInstalled()).installed ? ['weixin'] : []
    },

    async authorize(request) {
      const { plugin } = await start()
      return (await plugin.auth(request)).code
    },

    async pay({ partnerid, prepayid, packagevalue, noncestr, timestamp, sign }) {
      const { plugin } = await start()
      try {
        await plugin.sendPaymentRequest({
          partnerId: partnerid,
          prepayId: prepayid,
          package: packagevalue,
          nonceStr: noncestr,
          timeStamp: timestamp,
          sign,
        })
        return 'paid'
      }
      catch (error) {
        if (isCancelled(error))
          return 'cancelled'
        throw new Error('微信支付未完成', { cause: error })
      }
    },

    async share({ scene, href, title, imageUrl }) {
      const { plugin } = await start()
      const target = scene === 'WXSceneSession' ? 0 : 1
      // On an iPhone, an empty `thumbUrl` is an error.
      const thumbUrl = imageUrl || undefined
      await plugin.share({ scene: target, type: 'link', title, link: href, thumbUrl }).catch(ignoreCancelling)
    },

    async launchMiniProgram({ id, path }) {
      const { plugin } = await start()
      await plugin.openMiniProgram({ username: id, path }).catch(ignoreCancelling)
    },
  }
}
