/*
 * Answers requests for dictionaries, which are lists of codes with their names. The goods form a
 * tree of two layers, flattened once when the module loads, while the other dictionaries are plain
 * lists.
 */
import { dictService } from '@proto/dict/service'
import { stableId } from '../ids'
import { serve } from '../serve'
import { dictionary } from '../zara/dictionary'

/**
 * A list here takes precedence over one with the same `typeCode` in `../zara/dictionary`.
 */
const flat: Record<string, [code: string, name: string][]> = {
  jyxc_good_category: [['jyxc', '家有鲜菜'], ['jyxr', '家有鲜肉'], ['jyxg', '家有鲜果'], ['jyxd', '家有鲜蛋']],
}

const goods = {
  粮油: ['小麦面粉', '荞麦', '胡麻油', '杂粮', '大米', '香油', '粉条'],
  蔬菜: ['马铃薯', '番茄', '辣椒', '白菜', '黄瓜', '南瓜', '胡萝卜', '红薯', '鲜玉米'],
  水果: ['苹果', '梨', '杏', '葡萄', '桃', '西瓜', '草莓'],
  肉蛋: ['羊肉', '牛肉', '土鸡', '鸡蛋', '猪肉'],
  干货: ['花椒', '木耳', '核桃', '红枣', '香菇', '花生', '蜂蜜', '茶叶'],
  手工艺: ['剪纸', '刺绣', '柳编'],
}

/**
 * Without a parent this is a category. 荞麦, the second kind in 粮油, gets the code "粮油-荞麦", depth 2
 * and `listOrder` 2. Its `parentId` is built from the same parts as the category's own `dictId`,
 * so the two must change together.
 */
function entry(name: string, index: number, parent = '') {
  return {
    dictId: stableId('goods', parent, name),
    typeCode: 'dict_goods_category',
    dictCode: `${parent && `${parent}-`}${name}`,
    dictName: name,
    parentId: parent && stableId('goods', '', parent),
    depth: parent ? 2 : 1,
    listOrder: index + 1,
    enable: true,
  }
}

/** The categories of goods in the market, each followed by its kinds of goods. */
export const goodsCategories = Object.entries(goods).flatMap(([category, kinds], index) => [
  entry(category, index),
  ...kinds.map((kind, index) => entry(kind, index, category)),
])

export default serve(dictService, {
  findEnableLeafLayDict: ({ typeCode }) => ({
    dictLayEntryList: typeCode === 'dict_goods_category' ? goodsCategories : [],
  }),
  findDictEntryList: ({ typeCode }) => ({
    dictEntryList: (flat[typeCode] ?? dictionary(typeCode).map(({ dictCode, dictName }) => [dictCode, dictName]))
      .map(([dictCode, dictName], index) => ({ typeCode, dictCode, dictName, listOrder: index + 1, enable: true })),
  }),
})
