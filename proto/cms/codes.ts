/** The codes of the article categories (CmsArticleReq.categoryId), and the names of the categories. */
export const articleCategory = { rules: '1', policies: '2', notices: '3', news: '4' } as const
export const articleCategoryText: Record<string, string> = { 1: '村规民约', 2: '最新政策', 3: '公示公告', 4: '乡村资讯' }
