/** An address with its area, unless it begins with that itself, or with its province before that. Goods may have an area's code; a mere contact has no address. */
export function wholeAddress({ area = '', address = '' }: { area?: string, address?: string } = {}, between = '') {
  const [first = ''] = area.match(/\S+?(?:[省市县区镇乡村]|(?=\s)|$)/) ?? []
  const [before, ...rest] = address.trim().split(first)
  const isNamed = rest.length > 0 && /(?:^|[省市区州盟])\s*$/.test(before!)
  return !address || /^\d*$/.test(area) || isNamed ? address : area + between + address
}
