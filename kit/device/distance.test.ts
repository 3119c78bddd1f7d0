/*
 * Checks how distances are rounded and where the unit changes from metres to kilometres.
 */
import { expect, it } from 'vitest'
import { distanceText } from './distance'

/**
 * Degrees of latitude that span one kilometre, about 0.008983.
 */
const degreesPerKm = 180 / Math.PI / 6378.137

it.each([
  [0.0041, '4.1m'],
  [0.35, '350m'],
  [0.99994, '999.9m'],
  [0.99996, '1.0km'],
  [1.15, '1.2km'],
  [2.25, '2.3km'],
])('writes %s km as %s', (km, text) => {
  expect(distanceText({ latitude: 0, longitude: 0 }, { latitude: km * degreesPerKm, longitude: 0 })).toBe(text)
})
