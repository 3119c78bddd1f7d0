import { check } from '@kit/forms'

const yesOrNo = ['否', '有']

/** The code of an answer is its index in `choices`. All answers but the first one lead to the warning. */
export const questions = [
  {
    field: 'isSymptom',
    label: '2.您是否有呼吸道症状？如咳嗽、咳痰、干咳、乏力、鼻塞、流涕、咽痛、肌痛、呼吸困难等？ (单选)',
    choices: ['否', '是'],
    warning: '有呼吸道症状',
  },
  {
    field: 'isDangerTravel',
    label: '3.过去21天是否有涉及以下中高风险地区的旅居史（如属地政府有不同隔离要求，按照属地政府策略执行管控）(单选)',
    choices: ['否', '是，过去21天有涉及以下中风险的旅居史', '是，过去21天有涉及以下高风险地区/封闭管理'],
    warning: '有近21天去过中高风险地区',
  },
  {
    field: 'isIsolatePerson',
    label: '4.您的家人中是否有居家隔离人员？',
    choices: ['否', '有，家属间已做有效隔离，其他家属无外出工作情况', '有，家属间已做有效隔离，其他家属有外出工作情况'],
    warning: '有家人正处于居家隔离',
  },
  { field: 'isHotPerson', label: '5.目前家人或者同事中是否有发热人员？', choices: yesOrNo, warning: '有家人或同事发热' },
  {
    field: 'isContactCold',
    label: '6.您本人或接触的人中是否有冷链食品等相关行业接触史，如加工、储运、销售、生产等？',
    choices: yesOrNo,
    warning: '有接触冷链食品或冷链行业',
  },
  {
    field: 'isContactPatie',
    label: '7.最近14天内，您本人及家属是否接触新冠确诊者、或无症状感染者、或其密切接触者?',
    choices: yesOrNo,
    warning: '有14天内接触新冠患者',
  },
] as const

export type Answers = { bodyThermometer: string } & Partial<Record<typeof questions[number]['field'], number | ''>>

/** Turns a stored health clock-in (健康打卡) into the answers of the form. */
export function answersOf<Clock extends { bodyThermometer?: { value: string } }>(clock: Clock) {
  return { ...clock, bodyThermometer: clock.bodyThermometer?.value ?? '' }
}

export const isTemperature = (text: string) => /^\d+(?:\.\d+)?$/.test(text) && Number(text) > 34 && Number(text) < 43
export const temperature = () => check(isTemperature, '请填写正确的体温')

/** The warnings for these answers: first those of `earlier` that still apply, then new ones in the questions' order. */
export function warningsOf(answers: Answers, earlier: string[] = []) {
  const warnings: string[] = [
    ...Number(answers.bodyThermometer) > 37.2 ? ['体温异常'] : [],
    ...questions.filter(({ field }) => Number(answers[field] ?? 0) > 0).map(({ warning }) => warning),
  ]
  return [...new Set([...earlier.filter(warning => warnings.includes(warning)), ...warnings])]
}
