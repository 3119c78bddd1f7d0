const VILLAGE = '/pages/government/villageManage'

/** The pages that change data of a village. To open one, the user needs at least one of its permissions. */
export default {
  [`${VILLAGE}/noticeGid/noticeRelease/noticeRelease`]: ['qelt:message:add'],
  [`${VILLAGE}/personManage/personDetail/personEdit`]: ['qelt:person_query:add', 'qelt:person_query:update'],
  [`${VILLAGE}/profile/edit`]: ['qelt:village_profile:update'],
  [`${VILLAGE}/profile/deviceEdit`]: ['qelt:village_profile:update'],
}
