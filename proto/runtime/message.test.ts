/*
 * Tests the runtime from the outside, through classes that `message` creates from a schema string:
 * accessors, conversion from and to plain objects, encoding and decoding. Hand-written bytes check
 * the wire format separately from the encoder. The last test uses a generated class instead,
 * because `Part` and `Whole` are typed as `any` and would accept every argument.
 */
import { describe, expect, it } from 'vitest'
import { CountryFarmer } from '../gen/zara'
import { Timestamp } from '../types'
import { message } from './message'

const Part = message<any>('value')
/**
 * The fields count up from 1, so `entries` is 10, and `late` jumps to 20. A tag in the bytes below
 * is the field number times 8 plus the wire type: `10` is `count` as a varint, `3A` is `part` with
 * a length, and `A2 01` is `late`.
 */
const Whole = message<any>(
  'name, count int32, size int64, price double, isNew bool, image bytes, part Part, parts Part[], numbers int32[], entries {string}Part, late 20',
  () => ({ Part }),
)
const fromHex = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(' ', ''), 'hex'))

describe('setters', () => {
  it.each([
    ['Count', '12', 12],
    ['Count', 12.9, 12],
    ['Size', '9007199254740991', 2 ** 53 - 1],
    ['Price', '1.5', 1.5],
    ['Name', undefined, ''],
    ['Count', '', 0],
    ['Count', undefined, 0],
    ['Name', 5, '5'],
  ])('set%s(%j) stores %j', (field, given, kept) => {
    expect(new Whole()[`set${field}`](given)[`get${field}`]()).toBe(kept)
  })

  // 13887120000 is a valid number, but exceeds the int32 maximum of 2147483647.
  it.each([['Count', 'abc'], ['Price', '1,5'], ['Count', '13887120000'], ['Size', Number.NaN]])('set%s(%j) throws an error', (field, given) => {
    expect(() => new Whole()[`set${field}`](given)).toThrow(`${field.toLowerCase()} cannot be "${given}"`)
  })
})

describe('nested messages', () => {
  it('are undefined before they are set and after they are cleared', () => {
    const whole = new Whole()
    // `in` is needed here, because `toEqual` treats a key with the value undefined like a missing
    // key.
    expect([whole.hasPart(), whole.getPart(), 'part' in whole.toObject()]).toEqual([false, undefined, false])
    whole.setPart(new Part())
    expect([whole.hasPart(), whole.toObject().part]).toEqual([true, { value: '' }])
    expect(whole.clearPart().hasPart()).toBe(false)
    expect(whole.setPart(new Part()).setPart(undefined).hasPart()).toBe(false)
  })

  it('are stored by reference: later changes appear in the outer message', () => {
    const part = new Part()
    const whole = new Whole().setPart(part).addParts(part)
    part.setValue('a')
    // The list element and `part` share one list of values, so "a" is read through one and "ab" is
    // written through the other.
    whole.getPartsList()[0].setValue(`${whole.getPart().getValue()}b`)
    expect(whole.getPart().getValue()).toBe('ab')
  })
})

it('can be copied as JSON, also in a form', () => {
  // `JSON.stringify` calls `toJSON` on the nested message, so the copy holds `{ value: '57000.00'
  // }` in its place.
  const form = { name: '甲', part: new Part().setValue('57000.00') }
  expect(Whole.from(JSON.parse(JSON.stringify(form))).toObject()).toEqual(Whole.from(form).toObject())
})

it('adds elements to lists at the end or at an index', () => {
  // The second argument is the index: 2 goes between 1 and 3.
  const whole = new Whole().addNumbers(1).addNumbers('3').addNumbers(2, 1)
  expect(whole.getNumbersList()).toEqual([1, 2, 3])
  expect(whole.setNumbersList([4]).getNumbersList()).toEqual([4])
  expect(whole.clearNumbersList().toObject().numbersList).toEqual([])
})

it('creates a map when it is first read', () => {
  const whole = new Whole()
  // With `true`, the getter only looks and does not create the map. Without it, the new map must
  // be stored in the message, or the entry set on the next line would be lost.
  expect(whole.getEntriesMap(true)).toBeUndefined()
  whole.getEntriesMap().set('a', new Part().setValue('b'))
  expect(Whole.deserializeBinary(whole.serializeBinary()).toObject().entriesMap).toEqual([['a', { value: 'b' }]])
  expect(whole.clearEntriesMap().toObject().entriesMap).toEqual([])
})

describe('decoding', () => {
  // The trailing `10 07` shows that reading continues at the right byte after a skipped field.
  it.each([
    ['skips unknown fields of every wire type', 'F8 01 05 F9 01 0102030405060708 FA 01 02 0A7F FB 01 08 01 FC 01 FD 01 01020304 10 07', { count: 7 }],
    ['skips a field whose type differs from the schema', '0D 01020304 10 07', { count: 7 }],
    ['ends at an end-group marker', '10 07 0C 10 08', { count: 7 }],
    ['uses default values for a missing key and value of a map entry', '52 00', { entriesMap: [['', { value: '' }]] }],
    ['reads a field after a gap in the numbers', 'A2 01 01 61', { late: 'a' }],
  ])('%s', (_, bytes, record) => {
    const whole = Whole.deserializeBinary(fromHex(bytes))
    // Spreading an empty message supplies the defaults, so each case lists only what differs.
    expect(whole.toObject()).toEqual({ ...new Whole().toObject(), ...record })
  })

  it('drops unknown fields, so that they are not encoded again', () => {
    expect(Whole.deserializeBinary(fromHex('F8 01 05 10 07')).serializeBinary()).toEqual(fromHex('10 07'))
  })

  // In the two cases that end after their message or list, the value itself lies within the bytes,
  // so only the comparison with the announced end can refuse it. For example, `4A 01 80 01`
  // announces one byte, but its number takes two.
  it.each([
    ['a text that is longer than the rest of the bytes', '0A 05 61'],
    ['an incomplete number', '10 80'],
    ['a number of eleven bytes', '10 FF FF FF FF FF FF FF FF FF FF 01'],
    ['half a double', '21 00 00'],
    ['a nested message that is longer than the rest of the bytes', '3A 05 0A 01 61'],
    ['a text that ends after its message', '3A 02 0A 03 61 62 63'],
    ['packed numbers that end after their list', '4A 01 80 01'],
    ['field number 0', '00 01'],
    ['an unknown field that is cut off', 'FA 01 09 61'],
  ])('refuses %s', (_, bytes) => {
    expect(() => Whole.deserializeBinary(fromHex(bytes))).toThrow('The message is damaged')
  })
})

describe('creating a message from a plain object', () => {
  it('accepts a nested message as an object, as a message or as the value of its only field', () => {
    const part = new Part().setValue('b')
    // `name: null` counts as missing, and `other` is ignored because only the fields of the schema
    // are looked up. The empty text for `part` still creates a nested message.
    const whole = Whole.from({ count: '7', name: null, other: 1, part: '', partsList: [{ value: 'a' }, part, 'c'], entriesMap: [['k', part]] })
    // Unlike `setPart`, `from` copies a given message, so this change must not appear in `whole`.
    part.setValue('changed later')
    expect(whole.toObject()).toEqual({
      ...new Whole().toObject(),
      count: 7,
      part: { value: '' },
      partsList: [{ value: 'a' }, { value: 'b' }, { value: 'c' }],
      entriesMap: [['k', { value: 'b' }]],
    })
  })

  it('reports unknown fields and wrong types at compile time', () => {
    const form = { realName: '王', hobby: '' }
    expect(CountryFarmer.from({ ...form, hobby: undefined, farmerId: 'a' }).toObject()).toMatchObject({ realName: '王', farmerId: { value: 'a' } })
    // @ts-expect-error unknown field in a spread object
    CountryFarmer.from({ ...form, farmerId: 'a' })
    // @ts-expect-error unknown field of a nested message
    CountryFarmer.from({ realName: '王', farmerId: { id: 'a' } })
    // @ts-expect-error a time instead of an id
    CountryFarmer.from({ farmerId: Timestamp.of(1) })
  })
})
