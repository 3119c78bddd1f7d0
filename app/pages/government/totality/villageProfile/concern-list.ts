/** The people in need of care in one pilot village, by group. Sample data, because no service returns such a list. */
const people: [head: string, names: string[]][] = [
  ['低保户', ['王守田', '李秀莲', '赵根旺', '刘玉兰', '陈满仓']],
  ['老干部', ['张德厚', '孙建业']],
  ['困难党员', ['周长顺', '吴桂花', '徐有福']],
  ['流动党员', []],
  ['留守老人', ['马淑贞']],
  ['留守妇女', []],
  ['留守儿童', []],
  ['军烈属', ['高志远', '郭凤英', '何永昌']],
  ['现役军人', ['罗强', '宋宇', '梁浩', '郑凯', '冯磊']],
]

export const concernList = people.map(([head, names]) => ({
  head,
  num: names.length,
  body: names.length ? names : ['无'],
}))
