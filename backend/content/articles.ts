import { servicesUrl, sendDrawing } from '../drawings'
import { projectArticle } from '../palette/craftsmen'
import { refuse, type Area } from '../world'
import { articlePicture } from './pictures'
import { trainingCatalogue } from './training'

// The articles on the content server, which needs no login. One of them contains only the list of training videos, as
// data.

interface Article {
  title: string
  content: string
}

const colourArticles: Record<string, Article> = {
  46: textArticle(
    '陶土与鼠尾草：今年的温柔配色',
    '一面陶土色的墙，配上鼠尾草绿的布艺，客厅便有了阳光的味道。',
  ),
  45: textArticle('小户型怎样选颜色', '墙、顶和门用同一种浅色，空间看起来会大一些。'),
  44: textArticle('客厅的第三种颜色', '六成主色，三成辅色，剩下的一成留给最喜欢的那种颜色。'),
  43: textArticle('给朝北的房间添一点暖意', '朝北的房间光线偏冷，带一点黄的白色最稳妥。'),
  42: textArticle('灰色也有冷暖', '选灰色前，先把色卡放到窗边，早晚各看一次。'),
  41: textArticle('儿童房不只有粉和蓝', '低饱和的绿和黄，能陪孩子从幼儿园走到中学。'),
  40: textArticle('深色墙面显小吗', '只刷一面，再配上暖光，深色反而让房间有了深度。'),
  39: textArticle('白色有多少种', '偏黄的白温暖，偏蓝的白清爽，同一套房子只选一种。'),
  20: textArticle('厨房的好胃口配色', '暖色让人有食欲，台面附近选耐擦洗的墙漆。'),
  19: textArticle('卧室里的安静蓝', '灰蓝色配原木，睡前多看两眼，心就静了。'),
  18: textArticle('玄关第一眼', '玄关面积小，可以大胆一些：墨绿、酒红都值得一试。'),
  17: textArticle('书房的专注色', '视线正前方用素净的颜色，身后的墙再添变化。'),
  16: { title: 'qdrWeb艺术漆上墙实录', content: '/storage/cms/articles/4.html' },
  15: textArticle('看视频学艺术漆', '跟着师傅看一遍，再动手就有数了。'),
  12: textArticle('家有萌宝，“漆”彩童年', '墙面选耐擦洗的，孩子的画笔就多了一块画布。'),
  14: textArticle('邂逅爱情，爱无“漆”限', '两个人喜欢的颜色，总能在一面墙上相遇。'),
  11: textArticle('色彩撩人~家是一首多彩的诗', '每个房间一种颜色，门框用同一种白，整套房子便有了韵脚。'),
  // The app shows only the cover of this article.
  13: { title: '', content: '' },
}

function textArticle(title: string, words: string): Article {
  return { title, content: `<p>${words}</p><p><img src="/upload/body.jpg" alt=""></p>` }
}

/** Writes data as the editor of the content server stores it: as JavaScript in a code block. */
const asCodeBlock = (data: object) =>
  `<pre class="prettyprint lang-js">${JSON.stringify(data, null, 2)
    .replaceAll('"', "'")
    .replace(/(?<=[\]}'])\n(?= *[\]}])/g, ',\n')}</pre>`

function findArticle(id: string): Article | undefined {
  if (id === '75') return { title: '培训视频', content: asCodeBlock(trainingCatalogue()) }
  const article = colourArticles[id] ?? projectArticle(id)
  // The content of some articles is only a link. The app needs its full address.
  return article?.content.startsWith('/') ? { ...article, content: servicesUrl(article.content) } : article
}

export const content: Area = server => {
  server.route('/index.php/ApiCms/postSchoolInfo', { fields: ['id'], open: true }, ({ fields }) => {
    const { id = '' } = fields
    const article = findArticle(id) ?? refuse('没有找到这篇文章！')
    const number = (words: string) => words.replace('body', `${id}-1`)
    return { id, title: article.title, content: number(article.content), thumb: `/upload/${id}.jpg` }
  })

  server.app.get('/upload/:file{\\d+(?:-\\d+)?\\.jpg}', context => {
    const [article, number] = context.req
      .param('file')
      .split(/[-.]/)
      .map(text => Number(text) || 0)
    // `articlePicture` chooses the scene by the sum of both numbers. This sum always leads to a furnished room.
    return sendDrawing(context, articlePicture(article! * 6 + 1 - number!, number))
  })
}
