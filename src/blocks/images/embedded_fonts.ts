/** An SVG that is drawn as an image can fetch nothing, so it must hold the parts of the page's font that it uses. */
import { read_as_data_url } from '#app/utils/read_files.ts';

const data_urls = new Map<string, string>();

/** `range` as in CSS: "U+20-7E, U+A0". */
const covers = (range: string, code_points: number[]) =>
  range.split(',').some((part) => {
    const [first = 0, last = first] = part
      .trim()
      .slice(2)
      .split('-')
      .map((hex) => Number.parseInt(hex, 16));
    return code_points.some((point) => point >= first && point <= last);
  });

function font_faces(): CSSFontFaceRule[] {
  const own = [...document.styleSheets].filter(({ href }) => !href || href.startsWith(location.origin));
  return own.flatMap(({ cssRules }) => [...cssRules].filter((rule) => rule instanceof CSSFontFaceRule));
}

async function embed(face: CSSFontFaceRule) {
  const [source, path] = /url\("?([^")]+)"?\)/.exec(face.cssText) ?? [];
  if (!source || !path) return '';
  const url = new URL(path, face.parentStyleSheet?.href ?? document.baseURI).href;
  const data_url = data_urls.get(url) ?? (await read_as_data_url(await (await fetch(url)).blob()));
  data_urls.set(url, data_url);
  return face.cssText.replace(source, `url("${data_url}")`);
}

/** The rules that `text` needs of the font families named in `css`. Without a part, another font stands in. */
export async function embedded_fonts(text: string, css: string): Promise<string> {
  const code_points = [...new Set(text)].map((letter) => letter.codePointAt(0) ?? 0);
  const used = font_faces().filter(
    ({ style }) =>
      css.includes(style.getPropertyValue('font-family').replaceAll('"', '')) &&
      covers(style.getPropertyValue('unicode-range') || 'U+0-10FFFF', code_points),
  );
  return (await Promise.all(used.map((face) => embed(face).catch(() => '')))).join('\n');
}
