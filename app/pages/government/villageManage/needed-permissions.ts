const VILLAGE = '/pages/government/villageManage'

/** Pages that write for a whole village, and the permissions of which one opens them. */
export default {
  [`${VILLAGE}/noticeGid/noticeRelease/noticeRelease`]: ['qelt:message:add'],
  [`${VILLAGE}/personManage/personDetail/personEdit`]: ['qelt:person_query:add', 'qelt:person_query:update'],
  [`${VILLAGE}/profile/edit`]: ['qelt:village_profile:update'],
  [`${VILLAGE}/profile/deviceEdit`]: ['qelt:village_profile:update'],
}
