/** Codes of the register, with the texts that screens show for them. */
type Texts = Record<string, string>

/** FindDictionaryReq.dictCode: the register's own dictionaries. */
export const dictionary = {
  gender: 'AAB003',
  relationShip: 'AAB006',
  nation: 'AAB007',
  education: 'AAB008',
  maritalStatus: 'AAB011',
  yesNo: 'AAB019',
  politicStatus: 'AAK033',
  identityType: 'identity_type',
  post: 'has_job',
  village: 'test_village',
  rewardSupplement: 'reward_supplement',
  noticeType: 'message_type',
  goodsType: 'service_goods_type',
  crop: 'plant_type',
} as const

/** Both "0" and "2" stand for a woman; any other code is unknown. */
export const genderText: Texts = { 1: '男', 0: '女', 2: '女' }

/** Yes in the text flags of a villager (`isOnly`, `isPower`, `isMedicalInsurance`, `isSocialSecurity`). */
export const yes = '1'

/** CountryFarmer.relationShip of the head of a household */
export const householdHead = '01'

/** `isCancellation`: despite its name, how somebody belongs to the village. Queries of the register ask for `registered`. */
export const residence = { outsider: '0', registered: '1', cancelled: '2' } as const
export const residenceText: Texts = { 0: '外来常住', 1: '本村常住', 2: '已销户' }

/** `liveType`: whether somebody is on the village's list of residents. */
export const resident = { no: '0', yes: '1' } as const

/** CountryFarmerReq.multipleChoice */
export const villagerTraitText: Texts = {
  1: '经营主体',
  2: '户主',
  3: '外出务工',
  4: '有医保',
  5: '具备劳动能力',
  6: '已销户',
  7: '独生子女',
  8: '有社保',
}

/** The two committees of a village: `branchId`, `branchType` and the `type` of ProductManagementSingle. */
export const committee = { partyBranch: '1', village: '2' } as const

/** CountryVillageImage.imageCategory */
export const imageCategory = { village: '1', honour: '2' } as const

/** StatusResponse.code of a write that was stored */
export const stored = '200'

/** DictTypePk.typeCode: the soil grades whose codes LandDetailMessReq.landLevel takes */
export const landGrades = 'land_grade'
