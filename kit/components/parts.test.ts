/*
 * Mounts list and form components in the document, acts on them as a user would, and checks the
 * texts they show and the events they emit. `show` renders a component from refs of the test, and
 * `onUpdate:` handlers write back to such refs, so a tap can run the whole round from event to
 * model to new rendering. Changes reach the document with Vue's next tick or later, so the tests
 * wait or poll before they look. Mounted components stay in the document, which is why some tests
 * take the last matching element.
 */
import type { VNode } from 'vue'
import type { Loaded } from '../data/use-loaded'
import type { Option } from '../forms/form'
import { Popup } from 'vant/es'
import { afterEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, reactive, ref } from 'vue'
import CheckField from './CheckField.vue'
import Chips from './Chips.vue'
import DateField from './DateField.vue'
import DropFilters from './DropFilters.vue'
import ListRow from './ListRow.vue'
import PagedRows from './PagedRows.vue'
import RadioField from './RadioField.vue'
import Retry from './Retry.vue'
import SearchBox from './SearchBox.vue'
import SelectField from './SelectField.vue'
import Waterfall from './Waterfall.vue'

/** Sheets are placed inside of this element. */
const app = document.body.appendChild(document.createElement('div'))
app.id = 'app'

function show(render: () => VNode) {
  const home = document.body.appendChild(document.createElement('div'))
  createApp(render).mount(home)
  // Looks only inside of this component's own element. What a component places in `app`, such as a
  // sheet, needs a query of its own.
  const texts = (selector: string) => Array.from(home.querySelectorAll(selector), element => element.textContent.trim())
  async function tap(text: string) {
    // Of nested elements with the same text, the last in document order is the innermost, so the
    // click bubbles up through the others as a real tap does. A text that is not there makes the
    // test throw.
    [...home.querySelectorAll<HTMLElement>('*')].findLast(element => element.textContent.trim() === text)!.click()
    await nextTick()
  }
  return { texts, tap }
}

// Puts back the real `clientHeight`, which the waterfall test replaces for all elements.
afterEach(() => vi.restoreAllMocks())

it('a row calls onClick for a tap on its title or lines, but not on its buttons', async () => {
  const onClick = vi.fn()
  // The button holds a span, so the tapped element is not itself a button: the row must also
  // consider what surrounds it.
  const { tap } = show(() => h(ListRow, { title: '土鸡蛋', lines: ['柳湾村'], onClick }, { actions: () => h('button', h('span', '删除')) }))
  await tap('删除')
  expect(onClick).not.toHaveBeenCalled()
  await tap('土鸡蛋')
  await tap('柳湾村')
  expect(onClick).toHaveBeenCalledTimes(2)
})

it('a waterfall adds each new item to the shorter column, and leaves the others in place', async () => {
  // happy-dom has no layout: make each column as high as the sum of the numbers in it.
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockImplementation(function (this: HTMLElement) {
    return [...this.children].reduce((sum, item) => sum + Number(item.textContent), 0)
  })
  // 9 goes to the first column, 2 to the empty second one, and 3 there too, as 2 < 9. Of the added
  // items, 5 joins the second column (5 < 9), which is then 10 high, so 1 goes below the 9. The
  // texts of a column are joined: "235" is 2, 3 and 5.
  const items = ref([9, 2, 3])
  const draw = vi.fn(({ item }: { item: number }) => [h('p', item)])
  const { texts } = show(() => h(Waterfall<number>, { items: items.value }, { default: draw }))
  const columns = expect.poll(() => texts('.column'))
  await columns.toEqual(['9', '23'])
  items.value.push(5, 1)
  await columns.toEqual(['91', '235'])
  // None of the items is rendered again when another one is placed.
  expect(draw).toHaveBeenCalledTimes(5)
  // A new array whose items differ starts again with empty columns.
  items.value = [4]
  await columns.toEqual(['4', ''])
})

it('a block of a long list is not rendered again when more rows are added below it', async () => {
  const items = reactive(['土鸡蛋', '蜂蜜'])
  const draw = vi.fn(({ item }: { item: string }) => h('p', item))
  const { texts } = show(() => h(PagedRows<string>, { items, from: 0, to: 2 }, { default: draw }))
  items.push('小米')
  await nextTick()
  expect(draw).toHaveBeenCalledTimes(2)
  // The block must still follow a change of its own rows: skipping every new rendering would pass
  // the check above, but fail here.
  items[0] = '苹果'
  await nextTick()
  expect(texts('p')).toEqual(['苹果', '蜂蜜'])
})

it.each([
  ['checkboxes', CheckField, '3,1', '3'],
  ['radio buttons', RadioField, '1', ''],
])('%s deselect what the user has selected if it is no longer offered, but keep stored values', async (_, field, chosen, left) => {
  const options = ref([{ value: '1', label: '张玉勇' }, { value: '2', label: '李梅' }])
  // "3" is not among the options, as with a stored value whose option was removed. Checkboxes keep
  // it beside the user's choice, while a radio button replaces it, so nothing is left once "1" is
  // withdrawn.
  const value = ref('3')
  const { tap } = show(() => h(field as typeof CheckField, { 'options': options.value, 'modelValue': value.value, 'onUpdate:modelValue': (now: string) => value.value = now }))
  // A new array with the same options makes the field compare them again, though nothing was
  // withdrawn.
  options.value = options.value.slice()
  await nextTick()
  expect(value.value).toBe('3')
  // Vue ignores events that come in the millisecond in which it has added their listener.
  await new Promise(resolve => setTimeout(resolve, 2))
  await tap('张玉勇')
  expect(value.value.split(',').sort()).toEqual(chosen.split(',').sort())
  options.value = options.value.slice(1)
  await nextTick()
  expect(value.value).toBe(left)
})

it('when the user selects an option, a filter shows it, updates the model and then emits "change"', async () => {
  const values = ref({ sex: '' })
  // Collects what the model holds at the moment of each "change". If the event came before the
  // update of the model, the old value would be listed.
  const seen: string[] = []
  const { texts, tap } = show(() => h(DropFilters<{ sex: string }>, {
    'filters': { sex: { title: '性别', options: [{ value: '', label: '不限' }, { value: '2', label: '女' }] } },
    'modelValue': values.value,
    'onUpdate:modelValue': chosen => values.value = chosen,
    'onChange': () => seen.push(values.value.sex),
  }))
  await nextTick()
  // The title is the filter's name until the first choice, and then the label of the choice, even
  // for 不限 with its empty value.
  for (const [title, choice] of [['性别', '女'], ['女', '不限']] as const) {
    expect(texts('.van-dropdown-menu__title')).toEqual([title])
    document.querySelector<HTMLElement>('.van-dropdown-menu__item')!.click()
    await nextTick()
    await tap(choice)
  }
  expect(texts('.van-dropdown-menu__title')).toEqual(['不限'])
  expect(seen).toEqual(['2', ''])
})

it('chips list the selected codes in the order of the options, not of the taps', async () => {
  const codes = ref('')
  const options = ['a', 'b', 'c'].map(value => ({ value, label: value }))
  const { tap } = show(() => h(Chips, { options, 'multiple': true, 'modelValue': codes.value, 'onUpdate:modelValue': chosen => codes.value = chosen }))
  // The second tap on "b" deselects it, which leaves "a" and "c", tapped in the opposite order.
  for (const label of ['c', 'b', 'a', 'b'])
    await tap(label)
  expect(codes.value).toBe('a,c')
})

it('a select field shows that its options are loading or have failed to load, never an empty list', async () => {
  const read: Loaded<Option<string>[]> = reactive({ data: undefined, state: 'loading', reload: vi.fn() })
  const { texts, tap } = show(() => h(SelectField, { label: '民族', options: read, modelValue: '01' }))
  // The first text is that of the field in the page, the second that of the open sheet, which lies
  // in `app`. Both must follow `read` while the sheet stays open.
  const seen = () => [...texts('.pick-field button'), app.querySelector('[role=listbox]')?.textContent.trim()]
  await tap('加载中')
  await expect.poll(seen).toEqual(['加载中', '加载中'])
  read.state = 'failed'
  await expect.poll(seen).toEqual(['未能加载', '加载失败，点击重试'])
  Object.assign(read, { data: [{ value: '01', label: '汉族' }], state: 'ready' })
  await expect.poll(seen).toEqual(['汉族', '汉族'])
})

it('only the first retry button of a page says "点击重试", and a tap on it reloads all failed parts of the page', async () => {
  const failedRead = () => reactive({ state: 'failed' as 'failed' | 'ready', reload: vi.fn() })
  const [first, second, elsewhere] = [failedRead(), failedRead(), failedRead()]
  const more = vi.fn()
  // The host of `elsewhere` comes first in the document, yet it neither takes the full text from
  // the buttons in `main` nor is reloaded with them.
  const { texts, tap } = show(() => h('div', [
    h('div', { class: 'page-host' }, h(Retry, { of: elsewhere })),
    h('main', { class: 'page-host' }, [h(Retry, { of: first }), h(Retry, { of: second, alone: true }), h(Retry, { onClick: more })]),
  ]))
  await expect.poll(() => texts('main button')).toEqual(['加载失败，点击重试', '未能加载', '未能加载'])
  await tap('加载失败，点击重试')
  expect([first.reload, second.reload, more, elsewhere.reload].map(load => load.mock.calls.length)).toEqual([1, 1, 1, 0])

  // Once the first part has loaded, its button goes, and the next one has to take over the full
  // text.
  first.state = 'ready'
  await expect.poll(() => texts('main button')).toEqual(['加载失败，点击重试', '未能加载'])
})

it('a search box updates the model only when the user searches, and is emptied if the page then clears the model', async () => {
  const words = ref('')
  // The handler clears the model at once. If that happens before the next rendering, the
  // `modelValue` passed to the box is '' before and after, so the box cannot rely on a change of
  // it to empty itself.
  const onSearch = vi.fn(() => words.value = '')
  const { tap } = show(() => h(SearchBox, { 'modelValue': words.value, 'onUpdate:modelValue': typed => words.value = typed!, onSearch }))
  const box = [...document.querySelectorAll('input')].pop()!
  async function type(text: string) {
    box.value = text
    box.dispatchEvent(new Event('input'))
    await nextTick()
  }
  await type('杏花。')
  expect([words.value, box.value]).toEqual(['', '杏花。'])
  await tap('搜索')
  await nextTick()
  // The search term comes without the "。" at its end.
  expect([onSearch.mock.calls, box.value]).toEqual([[['杏花']], ''])
})

it('a search box shows the last search term again when its popup is reopened or the user switches the tab', async () => {
  const open = ref(true)
  show(() => h('div', { class: 'page' }, [h('button', { role: 'tab' }), h(Popup, { show: open.value }, () => h(SearchBox, { modelValue: '杏花', onSearch: () => {} }))]))
  const box = [...document.querySelectorAll('input')].pop()!
  const tab = [...document.querySelectorAll<HTMLElement>('[role=tab]')].pop()!
  async function reopen() {
    open.value = false
    // Without this wait, Vue would see no change between `true` and `true`, and the popup would
    // not close.
    await nextTick()
    open.value = true
  }
  for (const change of [reopen, () => tab.click()]) {
    // Typed but not searched for, so `modelValue` is still 杏花 and the box has to return to it.
    box.value = '桃花'
    box.dispatchEvent(new Event('input'))
    await nextTick()
    await change()
    await expect.poll(() => box.value).toBe('杏花')
  }
})

it('a date field takes the value at which a spinning column would stop if the user confirms, and keeps its date if they cancel', async () => {
  const [text, open] = [ref('2026-05-01'), ref(false)]
  show(() => h(DateField, { 'modelValue': text.value, 'open': open.value, 'onUpdate:modelValue': date => text.value = date }))
  async function setOpen(isOpen: boolean) {
    open.value = isOpen
    await nextTick()
    await nextTick()
    // The second column is that of the months.
    return app.querySelectorAll('.date-wheels .van-picker-column')[1]!
  }
  // Drags a column up by 40 pixels without any pause, so it is still spinning when the next step
  // of the test runs.
  const spin = (column: Element) => [['touchstart', 100], ['touchmove', 60], ['touchend', 60]].forEach(([type, clientY]) =>
    column.dispatchEvent(Object.assign(new Event(type as string), { touches: [{ clientX: 0, clientY }] })))
  async function confirm(column: Element) {
    // Emptied so that the wait below ends with the newly emitted date and not with the old one.
    // The click follows before Vue renders again, so the field has not yet received the empty
    // text.
    text.value = ''
    column.closest('.sheet')!.querySelector<HTMLElement>('button:last-of-type')!.click()
    await vi.waitUntil(() => text.value)
  }

  // Closing the sheet cancels the spin: the confirmation after reopening gives May again.
  spin(await setOpen(true))
  await setOpen(false)
  await confirm(await setOpen(true))
  expect(text.value).toBe('2026-05-01')

  // Here the user confirms during the spin. The quick drag carries the month from May to the end
  // of its column, so December is expected at once.
  const month = await setOpen(true)
  spin(month)
  await confirm(month)
  expect(text.value).toBe('2026-12-01')
})
