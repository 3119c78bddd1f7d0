export const landPicture = (name: string) => `./static/image/loadManage/${name}.svg`
export const weatherPicture = (name: string) => `./static/weather/${name}.svg`

/** The pictures for ranges of the weather service's icon codes. Ranges overlap: the first match counts. */
const skies: [first: number, last: number, picture: string][] = [
  [100, 100, 'sun'],
  [101, 103, 'sun-cloud'],
  [104, 104, 'cloud'],
  [150, 150, 'moon'],
  [151, 153, 'moon-cloud'],
  [154, 154, 'cloud'],
  [302, 304, 'thunder'],
  [300, 399, 'rain'],
  [400, 499, 'snow'],
  [503, 508, 'dust'],
  [500, 515, 'fog'],
  [900, 900, 'hot'],
  [901, 901, 'cold'],
]

export function skyPicture(icon: string) {
  return weatherPicture(skies.find(([first, last]) => Number(icon) >= first && Number(icon) <= last)?.[2] ?? 'unknown')
}
