/*
 * Serves the articles of the subsidy pages as searchable pages and as single texts. The table is
 * filled from the fixed `titles`, and its rows hold no body: `getArticleDetail` builds one from
 * the title and date of the row.
 */
import { articleCategory } from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { dateText, daysAgo } from '../clock'
import { picture } from '../files'
import { stableId } from '../ids'
import { serve } from '../serve'
import { table } from '../table'

const titles = {
  [articleCategory.cardNotices]: ['惠农补贴全部通过一卡通发放', '关于核对一卡通账户信息的通知', '第三批惠农补贴已发放到卡', '谨防冒充发放补贴的电话诈骗'],
  [articleCategory.news]: ['全省耕地地力补贴发放进度过九成', '青禾镇入户核对补贴面积', '农机购置补贴助力秋收', '补贴政策宣讲走进田间地头', '县农业农村局抽查补贴发放情况'],
  [articleCategory.policies]: ['耕地地力保护补贴实施方案', '农机购置补贴实施细则', '惠农补贴资金管理办法', '补贴信息公开公示办法'],
  [articleCategory.notices]: ['关于开展补贴面积核实工作的通知', '补贴资金发放时间安排', '关于补贴公示期间受理举报的公告'],
}

/**
 * The body is HTML. The title and date go in unescaped, which suits the fixed titles above.
 */
function bodyOf(title: string, date: string) {
  return `<h2>${title}</h2><p>${date}</p>
<p>为把惠农政策落到实处，各地按照“农户申报、村组核实、张榜公示、乡镇复核、县级审核”的程序开展工作，补贴资金直接发放到户。</p>
<table><tbody><tr><th>环节</th><th>负责单位</th><th>完成时间</th></tr><tr><td>申报核实</td><td>村民委员会</td><td>一月中旬</td></tr><tr><td>复核上报</td><td>乡镇农业推广站</td><td>一月底</td></tr><tr><td>资金发放</td><td>县财政局</td><td>六月底</td></tr></tbody></table>
<p>对补贴面积或金额有疑问的，可向村干部或乡镇农业推广站咨询。</p>`
}

interface Article {
  articleId: string
  categoryId: string
  title: string
  summary: string
  date: string
  picture: string
  userName: string
}

/**
 * The position in a category sets the age: the first article is 2 days old, the second 8, the
 * fourth 2 + 3 * 6 = 20. Reordering the titles therefore changes the dates, and also the ids,
 * which are made from the category and the position.
 */
export const subsidyArticles = table<Article>('subsidyArticles', () =>
  Object.entries(titles).flatMap(([categoryId, titles]) =>
    titles.map((title, index) => ({
      articleId: stableId('subsidyArticle', categoryId, index),
      categoryId,
      title,
      summary: '补贴资金直接发放到户，请广大农户留意村里的公示，及时核对自家的面积和账号。',
      date: dateText(daysAgo(2 + index * 6).seconds).slice(0, 10),
      picture: categoryId === articleCategory.news ? picture(title) : '',
      userName: '农业农村局',
    }))))

export default serve(nbAppService, {
  // The search text is looked up in the title alone, and the minus sign puts the latest date
  // first.
  getSiteArticlePage: req =>
    subsidyArticles.page(req, { categoryId: 'equal', searchKeyword: ['contains', 'title'] }, '-date'),
  getArticleDetail({ articleId }) {
    const { title, date } = subsidyArticles.get(articleId)
    return { articleDetail: bodyOf(title, date) }
  },
}, 'anyone')
