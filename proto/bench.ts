/**
 * Compares the speed of our codec with that of google-protobuf. Both process a page of 20 villagers. To run it:
 * `npx tsx proto/bench.ts`.
 */
import type { Field, InnerType } from './runtime/shape'
import { compileFunction } from 'node:vm'
import jspb from 'google-protobuf'
import { CountryFarmerDtoPage } from './gen/zara'
import { fromObject } from './runtime'

function villager(i: number) {
  return {
    farmerId: { value: `3f2a9c1e-77b4-4d0a-9e5b-0c6d21f8a${100 + i}` },
    villageId: { value: '8d1b6f02-5a3e-4c77-b1d9-64e2f0a7c315' },
    area: '530129103004',
    realName: ['王建国', '李秀英', '张伟', '欧阳春燕', '陈小明'][i % 5],
    paperType: '居民身份证',
    paperNumber: `53012919${60 + i}0412${1000 + i}`,
    age: 24 + i * 2,
    birthDate: { seconds: -200000000000 + i * 31536000000 },
    gender: String(1 + i % 2),
    nation: '01',
    education: '初中',
    master: '王建国',
    familyNo: `53012910300400${100 + i}`,
    relationShip: '01',
    isWb: '0',
    isDb: '0',
    mobilePhone: `138871${20000 + i}`,
    isMarriage: '20',
    houseNo: `大河村委会三组${i + 1}号`,
    isPower: '1',
    createDate: { seconds: 1633046400000 + i * 86400000 },
    status: '1',
    isCancellation: '1',
    health: '健康或良好',
    annualRevenues: { value: '48250.50' },
    aveAnnualRevenues: { value: '12062.63' },
    isMedicalInsurance: '1',
    isSocialSecurity: '1',
    socialSecurityMunber: `6217003860012${345000 + i}`,
    registerType: '农业家庭户口',
    identityType: '01,03',
    isOnly: '0',
    liveType: '1',
    userId: `u${900000 + i}`,
    politicStatus: '群众',
    rewardSupplement: '独生子女奖励',
  }
}

const page = fromObject(CountryFarmerDtoPage, {
  resultsList: Array.from({ length: 20 }, (_, i) => villager(i)),
  curPage: 1,
  pageSize: 20,
  recordCount: 1868,
  totalDto: { recordCount: 1868 },
})
const bytes = page.serializeBinary()

/** Creates a google-protobuf class for one of our messages, as google-protobuf's own compiler would generate it. */
function googleClass(root: InnerType): any {
  const types = new Map<InnerType, string>()
  const code: string[] = []
  const upper = (text: string) => text[0]!.toUpperCase() + text.slice(1)
  const suffix = { string: 'String', int32: 'Int', int64: 'Int', double: 'Float', bool: 'Boolean', bytes: 'Bytes' }

  function fieldCode(
    name: string,
    { key, name: fieldName, number, kind, form, type, defaultValue }: Field & { defaultValue: unknown },
  ) {
    const accessor = upper(key)
    if (kind === 'message') {
      const inner = classOf(type)
      const list = form === 'list'
      code.push(`
${name}.prototype.get${accessor} = function() { return jspb.Message.get${list ? 'Repeated' : ''}WrapperField(this, ${inner}, ${number}) }
${name}.prototype.set${accessor} = function(value) { return jspb.Message.set${list ? 'Repeated' : ''}WrapperField(this, ${number}, value) }
${name}.prototype.add${upper(fieldName)} = function(value, index) { return jspb.Message.addToRepeatedWrapperField(this, ${number}, value, ${inner}, index) }`)
      return {
        plain: list
          ? `${key}: jspb.Message.toObjectList(msg.get${accessor}(), ${inner}.toObject, includeInstance)`
          : `${key}: (f = msg.get${accessor}()) && ${inner}.toObject(includeInstance, f)`,
        read: `var value = new ${inner}; reader.readMessage(value, ${inner}.deserializeBinaryFromReader); msg.${list ? `add${upper(fieldName)}` : `set${accessor}`}(value)`,
        write: `if (${list ? 'f.length > 0' : 'f != null'}) writer.write${list ? 'Repeated' : ''}Message(${number}, f, ${inner}.serializeBinaryToWriter)`,
      }
    }
    code.push(`
${name}.prototype.get${accessor} = function() { return jspb.Message.getFieldWithDefault(this, ${number}, ${JSON.stringify(defaultValue)}) }
${name}.prototype.set${accessor} = function(value) { return jspb.Message.setProto3${suffix[kind]}Field(this, ${number}, value) }`)
    return {
      plain: `${key}: jspb.Message.getFieldWithDefault(msg, ${number}, ${JSON.stringify(defaultValue)})`,
      read: `var value = reader.read${kind === 'string' ? 'StringRequireUtf8' : upper(kind)}(); msg.set${accessor}(value)`,
      write: `if (${kind === 'string' ? 'f.length > 0' : 'f !== 0'}) writer.write${upper(kind)}(${number}, f)`,
    }
  }

  function classOf(type: InnerType): string {
    const known = types.get(type)
    if (known)
      return known
    const name = `Type${types.size}`
    types.set(type, name)
    const repeated = type.shape.fields.filter(field => field.form === 'list').map(field => field.number)
    code.push(`
function ${name}(data) { jspb.Message.initialize(this, data, 0, -1, ${repeated.length ? JSON.stringify(repeated) : 'null'}, null) }
jspb.inherits(${name}, jspb.Message)`)
    const fields = type.shape.fields.map(field => ({
      ...field,
      ...fieldCode(name, { ...field, defaultValue: type.shape.defaults[field.index] }),
    }))
    code.push(`
${name}.toObject = function(includeInstance, msg) {
  var f, obj = { ${fields.map(field => field.plain).join(',\n')} }
  if (includeInstance) obj.$jspbMessageInstance = msg
  return obj
}
${name}.prototype.toObject = function(includeInstance) { return ${name}.toObject(includeInstance, this) }
${name}.deserializeBinary = function(bytes) { return ${name}.deserializeBinaryFromReader(new ${name}, new jspb.BinaryReader(bytes)) }
${name}.deserializeBinaryFromReader = function(msg, reader) {
  while (reader.nextField()) {
    if (reader.isEndGroup()) break
    switch (reader.getFieldNumber()) {
      ${fields.map(field => `case ${field.number}: ${field.read}; break`).join('\n')}
      default: reader.skipField()
    }
  }
  return msg
}
${name}.prototype.serializeBinary = function() {
  var writer = new jspb.BinaryWriter()
  ${name}.serializeBinaryToWriter(this, writer)
  return writer.getResultBuffer()
}
${name}.serializeBinaryToWriter = function(message, writer) {
  var f = undefined
  ${fields.map(field => `f = message.get${upper(field.key)}(); ${field.write}`).join('\n')}
}`)
    return name
  }

  const name = classOf(root)
  return compileFunction(`${code.join('\n')}\nreturn ${name}`, ['jspb'])(jspb)
}

const GooglePage = googleClass(CountryFarmerDtoPage as unknown as InnerType)
const googlePage = GooglePage.deserializeBinary(bytes)
if (!Buffer.from(googlePage.serializeBinary()).equals(bytes))
  throw new Error('google-protobuf writes other bytes')

const rounds = 60
const calls = 100
const tasks: Record<string, [ours: () => unknown, theirs: () => unknown]> = {
  'encode': [() => page.serializeBinary(), () => googlePage.serializeBinary()],
  'decode': [() => CountryFarmerDtoPage.deserializeBinary(bytes), () => GooglePage.deserializeBinary(bytes)],
  'bytes to plain record': [
    () => CountryFarmerDtoPage.deserializeBinary(bytes).toObject(),
    () => GooglePage.deserializeBinary(bytes).toObject(),
  ],
}

function microseconds(task: () => unknown): number {
  const start = performance.now()
  for (let i = 0; i < calls; i++)
    task()
  return (performance.now() - start) * 1000 / calls
}

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]

console.log(`A page of 20 villagers, ${bytes.length} bytes; medians of ${rounds} interleaved rounds`)
for (const [name, pair] of Object.entries(tasks)) {
  const times: [number[], number[]] = [[], []]
  for (let round = 0; round < rounds; round++) {
    // Alternate which codec runs first, so that neither has an advantage.
    for (const side of round % 2 ? [0, 1] as const : [1, 0] as const)
      times[side].push(microseconds(pair[side]))
  }
  const [ours, theirs] = times.map(median) as [number, number]
  console.log(
    `${name.padEnd(22)} ${ours.toFixed(0).padStart(5)} µs   google-protobuf ${theirs.toFixed(0).padStart(5)} µs   ${(theirs / ours).toFixed(2)} times as fast`,
  )
}
