/** An address with its area, unless it begins with that itself, or with a province. Goods may have an area's code; a mere contact has no address. */
export function wholeAddress({ area = '', address = '' }: { area?: string, address?: string } = {}, between = '') {
  const [first = ''] = area.match(/\S+?(?:[省市县区镇乡村]|(?=\s)|$)/) ?? []
  return !address || /^\d*$/.test(area) || address.trim().startsWith(first) || /^\S+?(?:省|自治区)/.test(address.trim()) ? address : area + between + address
}
