import area from './area.svg'
import card from './card.svg'
import families from './families.svg'
import light from './light.svg'

/** Advice on choosing a colour for a wall. */
export const colourGuide = [
  {
    title: '先选色系，再选深浅',
    text: '颜色按类别和色系排列。先定下喜欢的色系，再在里面比较深浅，比一个一个地看更快。',
    picture: families,
  },
  {
    title: '白天看，开灯也看',
    text: '光线会改变颜色。请把屏幕调亮，关闭护眼模式，在要刷漆的房间里白天看一次，晚上开灯再看一次。',
    picture: light,
  },
  {
    title: '拿不准，就选浅一点',
    text: '同一个颜色刷满一面墙，看起来会比小小的色块更浓。',
    picture: area,
  },
  {
    title: '以实物色卡为准',
    text: '手机屏幕显示的颜色与涂刷效果会有差别。下单前请到门店对照实物色卡，或者先刷一小块试试。',
    picture: card,
  },
]
