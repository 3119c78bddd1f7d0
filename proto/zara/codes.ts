/**
 * Codes of the register of villages, villagers and land, and the texts that the app shows for them. Each comment names
 * the field that contains the codes.
 */
type Texts = Record<string, string>

/** FindDictionaryReq.dictCode: the codes of the register's own dictionaries. */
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

/** `gender` of a person. Both "0" and "2" stand for a woman. */
export const genderText: Texts = { 1: '男', 0: '女', 2: '女' }

/** The code for "yes" in these fields of a villager: `isOnly`, `isPower`, `isMedicalInsurance`, `isSocialSecurity`. */
export const yes = '1'

/** CountryFarmer.relationShip of the head of a household */
export const householdHead = '01'

/** `isCancellation`: whether somebody's household registration (户籍) is in this village, elsewhere or cancelled. */
export const residence = { outsider: '0', registered: '1', cancelled: '2' } as const
export const residenceText: Texts = { 0: '外来常住', 1: '本村常住', 2: '已销户' }

/** `liveType`: whether somebody actually lives in the village. */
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

/** The codes of a village's two committees, in the fields `branchId`, `branchType` and ProductManagementSingle.type. */
export const committee = { partyBranch: '1', village: '2' } as const

/** CountryVillageImage.imageCategory */
export const imageCategory = { village: '1', honour: '2' } as const

/** StatusResponse.code after a successful write */
export const stored = '200'

/** DictTypePk.typeCode: the dictionary of soil grades. LandDetailMessReq.landLevel contains one of its codes. */
export const landGrades = 'land_grade'
