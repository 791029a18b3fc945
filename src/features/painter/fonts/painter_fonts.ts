import liuJianMaoCao from '@fontsource/liu-jian-mao-cao/files/liu-jian-mao-cao-chinese-simplified-400-normal.woff2?url';
import longCang from '@fontsource/long-cang/files/long-cang-chinese-simplified-400-normal.woff2?url';
import wenKai from '@fontsource/lxgw-wenkai/files/lxgw-wenkai-latin-500-normal.woff2?url';
import maShanZheng from '@fontsource/ma-shan-zheng/files/ma-shan-zheng-chinese-simplified-400-normal.woff2?url';
import notoSans from '@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-900-normal.woff2?url';
import notoSerif from '@fontsource/noto-serif-sc/files/noto-serif-sc-chinese-simplified-900-normal.woff2?url';
import kuaiLe from '@fontsource/zcool-kuaile/files/zcool-kuaile-chinese-simplified-400-normal.woff2?url';
import huangYou from '@fontsource/zcool-qingke-huangyou/files/zcool-qingke-huangyou-chinese-simplified-400-normal.woff2?url';
import xiaoWei from '@fontsource/zcool-xiaowei/files/zcool-xiaowei-chinese-simplified-400-normal.woff2?url';
import zhiMangXing from '@fontsource/zhi-mang-xing/files/zhi-mang-xing-chinese-simplified-400-normal.woff2?url';

import { load_font } from '#assets/resources/font_loader.ts';

export type PainterFont = {
  /** The family that texts are saved with. */
  name: string;
  /** Of the font that is really shown. */
  title: string;
  /** For those who read no Chinese. */
  latinTitle: string;
  /** A font without this is the system's. */
  load?: () => Promise<unknown>;
  /** The family under which a font's own style sheet declares it. */
  declaredAs?: string;
};

export const DEFAULT_FONT_FAMILY = 'STHeitiSC-Medium';

const fromFile = (name: string, title: string, latinTitle: string, url: string): PainterFont => ({
  name,
  title,
  latinTitle,
  load: () => load_font(name, url),
});

export const painter_fonts: PainterFont[] = [
  { name: DEFAULT_FONT_FAMILY, title: '黑体', latinTitle: 'Plain' },
  fromFile('zkklt', '站酷快乐体', 'KuaiLe', kuaiLe),
  fromFile('zkwyt', '思源粗宋体', 'Noto Serif', notoSerif),
  fromFile('zkht', '思源粗黑体', 'Noto Sans', notoSans),
  fromFile('zkxwLOGO', '站酷小薇体', 'XiaoWei', xiaoWei),
  fromFile('zkqkhyt', '站酷庆科黄油体', 'HuangYou', huangYou),
  fromFile('rzzyt', '流江毛草', 'Liu Jian', liuJianMaoCao),
  fromFile('yrdszt', '马善政楷书', 'Ma Shan Zheng', maShanZheng),
  {
    name: 'btxb',
    title: '猫啃什锦黑',
    latinTitle: 'Maoken',
    declaredAs: 'MaokenAssortedSans',
    // It comes in slices, which the browser fetches when a text needs them.
    load: () => import('@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30/result.css'),
  },
  fromFile('myrbsx', '龙藏体', 'Long Cang', longCang),
  fromFile('sst', '志莽行书', 'Zhi Mang Xing', zhiMangXing),
  fromFile('kadka', '霞鹜文楷', 'WenKai', wenKai),
];

/** The fonts lack many Traditional characters. */
const FALLBACK = ['"Noto Sans CJK SC"', '"Noto Sans SC Variable"', 'sans-serif'];

export const fontStack = ({ name, declaredAs }: Pick<PainterFont, 'name' | 'declaredAs'>) =>
  [name, declaredAs ?? [], FALLBACK].flat().join(', ');

/** Under which this editor has stored texts, too. */
const FORMER_NAMES = new Map([
  ['mszks', 'yrdszt'],
  ['lct', 'myrbsx'],
]);

export function fontOf({ fontFamily }: { fontFamily: string }) {
  const first = fontFamily.split(',')[0]?.replace(/["']/g, '').trim() ?? '';
  return painter_fonts.find(({ name }) => name === (FORMER_NAMES.get(first) ?? first));
}
