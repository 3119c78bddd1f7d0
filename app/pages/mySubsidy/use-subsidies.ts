import { useLoaded } from '@kit/data'
import { personName } from '@kit/forms'
import { toast } from '@kit/messages'
import { onShow, usePage } from '@kit/pages'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { householdNumber } from '@packages/tavlo-core-app/household-number'
import { DEFAULT_YEAR } from '@packages/tavlo-nb-app/choices'
import { appPromiseClient } from '@packages/tavlo-nb-app/clients'
import { handovers } from '@packages/tavlo-nb-app/farmer-record'
import { isVerified } from '@packages/tavlo-oauth-app/is-verified'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { yktAppPromiseClient } from '@packages/tavlo-ykt-app/clients'
import { MyBonusDetailReq } from '@proto/nbapp'
import { OwnBonusReq } from '@proto/yktapp'
import { CountryFarmerReq, IsPersonMessageReq } from '@proto/zara'
import { computed, ref, watch } from 'vue'

export interface Person { realName: string, idCard: string }

async function findVillagers(filter: { idCard: string } | { familyNo: string, areaCode: string }) {
  const reply = await zaraPromiseClient.findCountryFarmerPage(
    CountryFarmerReq.from({ curPage: 1, pageSize: 100, ...filter }),
  )
  return reply.toObject().resultsList
}

async function householdOf({ realName, idCard }: Person): Promise<Person[]> {
  const found = await findVillagers({ idCard })
  // The register may have the same identity number for two people.
  const own = found.find(villager => personName(villager.realName) === personName(realName)) ?? found[0]
  if (!own || !householdNumber(own.familyNo))
    return []
  // Another village may have a household with the same number.
  const members = (await findVillagers({ familyNo: own.familyNo, areaCode: own.area }))
    .filter(({ area }) => area === own.area)
  return members.map(({ realName, paperNumber }) => ({ realName, idCard: paperNumber }))
}

/**
 * Loads the subsidies of the user, or of the household member given to `show`. Each time the page is shown, it starts
 * with the user's own subsidies.
 */
export function useSubsidies() {
  const identity = useLoaded(() => zaraPromiseClient.isPersonMessage(new IsPersonMessageReq()))
  const verified = computed(() => isVerified(identity.data) ? identity.data : undefined)
  const ownName = computed(() => verified.value?.realName ?? '')
  const ownIdCard = computed(() => verified.value?.idCard)

  const member = ref<Person>()
  const realName = computed(() => (member.value ?? verified.value)?.realName)
  const idCard = computed(() => (member.value ?? verified.value)?.idCard)

  // Without an identity number no request is sent, as an empty filter could return everybody's data.
  const household = useLoaded(async () =>
    ownIdCard.value ? householdOf({ realName: ownName.value, idCard: ownIdCard.value }) : [],
  )
  const farm = useLoaded(async () => {
    void handovers.value
    // The real-name record may have no area, because the app sends none with it.
    const areaCode = verified.value?.areaCode || useUserStore().areaCode
    const asked = {
      bonusType: '全部',
      state: '0',
      year: DEFAULT_YEAR,
      appType: 'qelt',
      realName: realName.value,
      idCard: idCard.value,
      areaCode,
    }
    return asked.idCard
      ? (await appPromiseClient.myBonusDetail(MyBonusDetailReq.from(asked))).toObject().resultsList
      : []
  })
  const oneCard = useLoaded(async () =>
    idCard.value
      ? (await yktAppPromiseClient.getOwnBonusQuery(OwnBonusReq.from({ idCard: idCard.value }))).toObject()
      : undefined,
  )

  function show(person?: Person) {
    member.value = person
    farm.reload()
    oneCard.reload()
  }
  const { shown } = usePage()
  let isTold = false
  onShow(() => {
    isTold = false
    show()
    household.reload()
    identity.reload()
  })
  // Once `identity` is loaded, ask users without a verified real name to verify it. Don't await `identity.reload()` for
  // this: it also resolves if loading has failed.
  watch(() => identity.state, (state) => {
    if (state !== 'ready' || isTold || !shown.value)
      return
    isTold = true
    if (!verified.value)
      toast('请先实名认证')
  })
  watch(ownIdCard, () => [household, farm, oneCard].forEach(({ reload }) => reload()))

  return { identity, household, show, realName, idCard, farm, oneCard }
}
