import type { Tile } from './tiles'
import { loading, toast, toastError } from '@kit/feedback'
import { logError } from '@kit/log'
import { pages } from '@kit/pages'
import { useLoaded } from '@kit/use-loaded'
import { collectiveIdOf, findCollectiveList } from '@packages/tavlo-core-app/collective-list'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { oauthUserClient } from '@packages/tavlo-oauth-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UcModelNum } from '@proto/oauth-user'
import { computed, watch } from 'vue'
import { findMenu } from '../../start/menu'
import { useQeltSaveStore } from '../../stores/qelt-save'
import { needsRealName, openTiles } from './tiles'

/** Leads who is not authenticated to that page; whose state cannot be learnt is told so. */
async function passesRealName() {
  const done = loading('加载中')
  try {
    if (await import('@packages/tavlo-oauth-app/get-user-auth').then(({ hasRealName }) => hasRealName()).finally(done))
      return true
    await toast('请先实名认证', { duration: 1000 })
    await pages.open('/pages/user/auth')
  }
  catch (error) {
    toastError(error, '实名信息获取失败，请重试')
  }
  return false
}

/** The tiles of the home screen that this user is offered, and what a tap on one does. */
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

  // While the user looks at the tiles, the controls that every area needs are fetched: one of them brings all.
  watch(() => menu.data, () => setTimeout(() => import('@kit/components/PagedList.vue').catch(() => {}), 300), { once: true })

  /** Without the list his village would seem to have no cooperative. */
  async function knowsCooperatives() {
    if (!collectives.data)
      await collectives.reload().finally(loading('加载中'))
    if (!collectives.data)
      toast('合作社信息获取失败，请重试', { kind: 'error' })
    return !!collectives.data
  }

  async function open(tile: Tile) {
    const opened = new UcModelNum().setLoginType('App').setResourceKey(tile.key).setResourceName(tile.title)
    oauthUserClient.saveUcModelNum(opened).catch(logError)

    if (needsRealName(tile, viewer.value) && !((user.user?.isNull || await passesRealName()) && await knowsCooperatives()))
      return
    // The cooperative's id may have come only now.
    const { route } = tiles.value.find(({ key }) => key === tile.key) ?? tile
    if (route)
      return pages.open(route)
    toast('功能开发中')
  }

  return { menu, tiles, open }
}
