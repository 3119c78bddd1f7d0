// @vitest-environment happy-dom
import type { Component } from 'vue'
import { expect, it, vi } from 'vitest'
import { createApp, h } from 'vue'
import Card from './Card.vue'
import Facts from './Facts.vue'

/**
 * `van-icon` is registered as a component that draws nothing, so `textContent` holds just the
 * texts of the component under test.
 */
function show(component: Component, props: object, slots = {}) {
  const root = document.createElement('div')
  createApp(() => h(component, props, slots)).component('van-icon', () => null).mount(root)
  return root
}

/**
 * With these values, zero is shown as a value, an empty string and `NaN` become "-", and `false`
 * drops its label too. `skipEmpty` leaves just 人数.
 */
const of = { 人数: 0, 地点: '', 金额: Number.NaN, 原因: false }

it.each([
  [{ of }, '人数0地点-金额-'],
  [{ of, skipEmpty: true }, '人数0'],
  [{ of: { 地点: undefined } }, '暂无数据'],
])('<Facts> with %j shows "%s"', (props, text) => {
  expect(show(Facts, props).textContent.trim()).toBe(text)
})

it('<Facts> shows the slot "照片" as the value of the label "照片："', () => {
  // The label loses its colon to find the slot, and the slot keeps the row although its own value
  // is empty and `skipEmpty` is set.
  expect(show(Facts, { of: { '照片：': '' }, skipEmpty: true }, { 照片: () => '两张' }).textContent).toBe('照片：两张')
})

it.each([['h2', 1], ['p', 1], ['footer button', 0]])('a tap on the %s of a card calls the card\'s onClick %i times', async (part, times) => {
  const onClick = vi.fn()
  const card = show(Card, { title: '请假', onClick }, { default: () => h('p'), footer: () => h('button') })
  // A tap within the millisecond in which the card was rendered would not reach it: Vue takes such an event for an older one.
  await new Promise(resolve => setTimeout(resolve, 2))
  card.querySelector<HTMLElement>(part)!.click()
  expect(onClick).toHaveBeenCalledTimes(times)
})
