import { CmsArticleDto } from '@proto/cms'
import { daysAgo } from './clock'
import { villages } from './county'
import { picture } from './files'
import { stableId } from './ids'
import { randomFrom } from './random'
import { table } from './table'

/* eslint-disable style/max-len -- one row a line */
/**
 * For each category, the number of articles and the titles that they get in turn. The categories are 1: village rules;
 * 2: policies; 3: public notices; 4: village news; 5: instructions for each kind of meeting or activity.
 */
const titles: Record<string, [count: number, titles: string[]]> = {
  1: [14, ['村规民约', '红白事办理公约', '人居环境卫生公约', '移风易俗倡议书', '邻里互助公约', '护林防火公约', '水源保护公约']],
  2: [14, ['耕地地力保护补贴政策解读', '农机购置补贴实施细则', '城乡居民医保缴费政策', '退耕还林补助办法', '高龄津贴发放办法', '农业保险保费补贴办法', '农村危房改造政策']],
  3: [27, ['停水检修通知', '补贴资金发放公示', '村民代表大会决议公告', '村级财务收支公示', '低保对象名单公示', '道路施工绕行通知', '疫苗接种安排通知', '护林防火公告', '宅基地审批结果公示']],
  4: [47, ['杏花节迎来八方游客', '千亩荞麦喜获丰收', '光伏路灯照亮回家路', '合作社分红现场暖意浓', '志愿者上门帮老人收玉米', '新修文化广场投入使用', '蔬菜大棚迎来采摘季', '返乡青年带动村民增收', '农家书屋举办读书会', '技术员田间讲授苹果修剪']],
  5: [9, ['支部党员大会', '支部委员会', '党小组会', '党课', '村民代表大会', '主题党日', '志愿服务', '走访慰问', '文体活动'].map(kind => `${kind}工作规范`)],
}
/* eslint-enable style/max-len */

function announcement(title: string, village: string, image: string) {
  return `<h2>${title}</h2>
<p>${village}村民委员会结合本村实际，经村民代表会议讨论，现将有关事项告知全体村民，请大家互相转告。</p>
<p><img src="/download/${image}" alt="${title}"></p>
<h3>具体安排</h3>
<table><tbody><tr><th>事项</th><th>时间</th><th>地点</th></tr><tr><td>登记</td><td>每周一至周五</td><td>村便民服务中心</td></tr><tr><td>咨询</td><td>上午八点至十二点</td><td>村委会办公室</td></tr></tbody></table>
<p>详情可向村干部咨询，或查看<a href="https://example.com/policy">政策原文</a>。</p>`
}

/** The body of a news article. It has no title or picture, because the page shows them above the text. */
function news(village: string) {
  return `<p>连日来，${village}处处洋溢着热闹的气氛。村干部、党员志愿者和乡亲们一起动手，把好事办得红红火火。</p>
<p>“日子一天比一天有奔头。”乡亲们高兴地说。${village}村民委员会表示，今后要把更多实事办到群众心坎上。</p>`
}

const random = randomFrom(7)

export const articles = table<CmsArticleDto, { categoryId: string, articleDetail: string }>(
  'articles',
  CmsArticleDto,
  () => Object.entries(titles).flatMap(([categoryId, [count, subjects]]) =>
    Array.from({ length: count }, (_, index) => {
      const village = villages[(index * 5) % villages.length]!.name
      const title = `${village}${subjects[index % subjects.length]}`
      const image = picture(title)
      const published = daysAgo(index * 3 + random.between(1, 20) / 10)
      return {
        articleId: stableId('article', categoryId, index),
        categoryId,
        title,
        subTitle: `${village}村民委员会`,
        author: `${village}村委会`,
        intro: `${title}，请广大村民关注。`,
        picUrl: categoryId === '4' ? image : '',
        articleDetail: categoryId === '4' ? news(village) : announcement(title, village, image),
        // One notice is not published yet.
        publishDate: categoryId === '3' && index === 6 ? undefined : published,
        createDate: published,
      }
    })),
)
