import { settings } from './settings.ts'

// Works store these ids: they stay.
const DOWNLOADABLE_FONTS = {
  zhanKuKuaiLeTi: '站酷快乐体',
  zhanKuWenYiTi: '站酷文艺体',
  zhanKuKuHeiTi: '站酷酷黑体',
  zhanKuXiaoWeiLogo: '站酷小微logo',
  zhanKuHuangYouTi: '站酷庆科黄油体',
  ruiZiZhenYanTi: '锐字真言体',
  xingShuTi: '行书体',
  baoTuXiaoBaiTi: '包图小白体',
  kaiShuTi: '楷书体',
  shouShuTi: '手书体',
  keAiDeKeAi: '可爱的可爱',
}

const describeFont = (id: string, name: string, cdnUrl = '') => ({
  id,
  name,
  cdnUrl,
  image: `${settings.staticFileBase}tovi/fonts/${id}.png`,
})

/** The fonts to choose from in the editor; the first one is there without loading. */
export const fontCatalogue = [
  describeFont('sans-serif', '默认字体'),
  ...Object.entries(DOWNLOADABLE_FONTS).map(([id, name]) =>
    describeFont(id, name, `${settings.staticFileBase}tovi/fonts/${id}.woff`),
  ),
]

/** The fonts that the editor has loaded, by id. */
export const loadedFontRegistry: Record<string, true> = {}
