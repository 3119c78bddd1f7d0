// The options in the forms of a loan application. The services store the text of the chosen option, not a code.

export const maritalStatuses = ['已婚', '未婚', '离异', '丧偶']
/**
 * Each text is a single option, including its comma, so rewording one means that applications
 * stored earlier no longer match it.
 */
export const creditRecords = ['个人征信报告正常，且存在个人贷款记录', '个人征信报告正常，且无个人贷款记录', '个人征信查询瑕疵类', '个人征信查询有不良记录']

export const industries = ['农林业生产', '畜牧业生产', '渔业生产', '农田建设', '农资、农机、农技等农业社会化服务', '农产品流通', '农产品初加工', '农产品新动态']
export const businesses = ['种植', '养殖', '种养一体', '贸易类', '加工类', '其它']

export const crops = ['粮食类', '果类', '中药材', '蔬菜作物']
/**
 * The groups follow the order of `crops`, three sizes each. Flattening gives one list of 12
 * options, which is not narrowed by the chosen crop.
 */
export const cropScales = [
  ['粮食作物300亩以上', '粮食作物100-300亩', '粮食作物100亩以下'],
  ['果类200亩以上', '果类50-200亩', '果类50亩以下'],
  ['中药材作物300亩以上', '中药材100-300亩', '中药材100亩以下'],
  ['蔬菜作物150亩以上', '蔬菜作物50-100亩', '蔬菜作物50亩以下'],
].flat()

export const animals = ['鸡', '牛', '羊', '猪', '驴', '鱼', '兔', '马', '其它']
/**
 * Only the first four entries of `animals` have sizes; "驴" and those after it have none.
 */
export const animalScales = [
  ['鸡10万只以上', '鸡5-10万只', '鸡5万只以下'],
  ['牛300头以上', '牛100-300头', '牛100头以下'],
  ['羊1000只以上', '羊500-1000只', '羊500只以下'],
  ['猪3000头以上', '猪1000-3000头', '猪1000头以下'],
].flat()

export const salesChannels = ['下游客户群体稳定，有长期销售合同', '下游客户群体稳定，未签定期销售合同', '下游客户群体不稳定，无主要销售渠道']
export const facilities = ['采用温室，大棚等设施农业', '采用传统种植养殖设施及技术', '中药材', '蔬菜作物']
export const industryChains = ['上下游产业链完整，配套成熟', '未形成产业链']
