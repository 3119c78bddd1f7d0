/**
 * Joins area and address: "青山县 " and "5号摊" become "青山县 5号摊". The area is left out if the address already names it
 * ("青山县5号", "山西省青山县5号"), or if the area is only a code, as for some products. Without an address the result is "".
 */
export function wholeAddress({ area = '', address = '' }: { area?: string, address?: string } = {}, between = '') {
  const [first = ''] = area.match(/\S+?(?:[省市县区镇乡村]|(?=\s)|$)/) ?? []
  const [before, ...rest] = address.trim().split(first)
  const isNamed = rest.length > 0 && /(?:^|[省市区州盟])\s*$/.test(before!)
  return !address || /^\d*$/.test(area) || isNamed ? address : area + between + address
}
