const VILLAGE = '/pages/government/villageManage'

/** Pages that not every user may open: the user needs at least one of the permissions listed for the page. */
export default {
  [`${VILLAGE}/noticeGid/noticeRelease/noticeRelease`]: ['qelt:message:add'],
  [`${VILLAGE}/personManage/personDetail/personEdit`]: ['qelt:person_query:add', 'qelt:person_query:update'],
  [`${VILLAGE}/profile/edit`]: ['qelt:village_profile:update'],
  [`${VILLAGE}/profile/deviceEdit`]: ['qelt:village_profile:update'],
}
