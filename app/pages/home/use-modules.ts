import type { Tile } from './tiles'
import { useLoaded } from '@kit/data'
import { logError } from '@kit/log'
import { loading, toast, toastError } from '@kit/messages'
import { pages } from '@kit/pages'
import { collectiveIdOf, findCollectiveList } from '@packages/tavlo-core-app/collective-list'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { oauthUserClient } from '@packages/tavlo-oauth-app/clients'
import { isVerified } from '@packages/tavlo-oauth-app/is-verified'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UcModelNum } from '@proto/oauth-user'
import { computed, watch } from 'vue'
import { findMenu } from '../../start/menu'
import { useQeltSaveStore } from '../../stores/qelt-save'
import { needsRealName, openTiles } from './tiles'

/** The tiles of the home screen for the user, and the function that opens one. */
export function useModules() {
  const user = useUserStore()
  const permit = usePermitStore()
  const { channel } = useQeltSaveStore()

  const menu = useLoaded(findMenu, { lasting: true })
  const collectives = useLoaded(findCollectiveList, { lasting: true })

  const viewer = computed(() => ({
    role: permit.effectiveRole,
    roles: permit.roles ?? [],
    areaCode: areaCode(),
    channel,
    collectiveId: collectiveIdOf(collectives.data ?? [], areaCode()),
  }))
  const tiles = computed(() => openTiles(menu.data ?? [], viewer.value))

  // While the user looks at the tiles, prefetch the components that most pages need. The build puts them into one file,
  // so importing one of them is enough.
  watch(
    () => menu.data,
    () => setTimeout(() => import('@kit/components/PagedList.vue').catch(() => {}), 300),
    { once: true },
  )

  /**
   * Whether the user can open their own cooperative. If their real name is not verified, this opens the page to verify
   * it. False if the user presses the back key while this is loading.
   */
  async function mayOpenOwn() {
    let isWanted = true
    const done = loading('加载中', () => isWanted = false)
    try {
      const hasName = isVerified(user.user)
        || await import('@packages/tavlo-oauth-app/get-user-auth').then(({ hasRealName }) => hasRealName())
      // Load the list of cooperatives if it is missing: otherwise the village would seem to have none.
      if (hasName && !collectives.data)
        await collectives.reload()
      if (isWanted && !hasName) {
        toast('请先实名认证')
        pages.open('/pages/user/auth')
      }
      else if (isWanted && !collectives.data) {
        toast('合作社信息获取失败，请重试', { kind: 'error' })
      }
      return isWanted && hasName && !!collectives.data
    }
    catch (error) {
      toastError(error, '实名信息获取失败，请重试')
    }
    finally {
      done()
    }
  }

  async function open(tile: Tile) {
    const opened = UcModelNum.from({ loginType: 'App', resourceKey: tile.key, resourceName: tile.title })
    oauthUserClient.saveUcModelNum(opened).catch(logError)

    if (needsRealName(tile, viewer.value) && !await mayOpenOwn())
      return
    // Look up the route again: it may contain the cooperative's id, which may have been loaded only after the tap.
    const { route } = tiles.value.find(({ key }) => key === tile.key) ?? tile
    if (route)
      return pages.open(route)
    toast('功能开发中')
  }

  return { menu, tiles, open }
}
