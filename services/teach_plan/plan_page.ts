import { createHash } from 'node:crypto';
import { html, raw } from 'hono/html';
import type { Plan, PlanEntity } from './plan_document.ts';

const english = {
  print: 'Print or Save as PDF',
  variables: 'Variables and lists',
  videos: 'Videos',
  no_scripts: 'No scripts',
  empty: 'Empty',
};
const words_by_language = new Map([
  ['zh', { print: '打印或存为PDF', variables: '变量和列表', videos: '视频', no_scripts: '没有积木', empty: '空' }],
  ['tw', { print: '打印或存為PDF', variables: '變量和列表', videos: '視頻', no_scripts: '沒有積木', empty: '空' }],
  [
    'fr',
    {
      print: 'Imprimer ou enregistrer en PDF',
      variables: 'Variables et listes',
      videos: 'Vidéos',
      no_scripts: 'Aucun script',
      empty: 'Vide',
    },
  ],
]);

const STAGE_SIZES = new Map<string, [width: number, height: number]>([
  ['vertical', [620, 900]],
  ['landscape_4_3', [960, 720]],
  ['landscape_16_9', [1280, 720]],
]);

const LONGEST_VALUE = 80;
const PRINT = 'print()';
const print_hash = createHash('sha256').update(PRINT).digest('base64');

/** The page shares the editor's origin, and anyone who is signed in can upload a document for it. */
export const PAGE_POLICY = `default-src 'none'; img-src 'self' data:; style-src 'unsafe-inline'; script-src 'unsafe-hashes' 'sha256-${print_hash}'`;

const STYLE = `
  @page { margin: 15mm }
  body { max-width: 180mm; margin: 24px auto; color: #3d3734; font: 14px / 1.5 "Noto Sans CJK SC", system-ui, sans-serif;
    print-color-adjust: exact }
  header { display: flex; align-items: center; gap: 24px }
  header img { max-width: 60mm; max-height: 45mm; border-radius: 8px }
  h1 { margin: 0; font-size: 30px; line-height: 1.2 }
  h2 { margin: 28px 0 0; padding: 6px 14px; border-radius: 8px; background: #ffe9db; font-size: 18px; break-after: avoid }
  h3 { margin: 0 0 8px }
  p, li span { margin: 4px 0; color: #7d746e }
  button { margin-left: auto; padding: 10px 20px; border: 0; border-radius: 6px; background: #ff7b2e; color: #fff;
    font: inherit; font-weight: 700; white-space: nowrap; cursor: pointer }
  ul { columns: 3; margin: 8px 0; padding: 0; list-style: none }
  li { padding: 2px 0; overflow-wrap: anywhere; break-inside: avoid }
  li span { margin-left: 8px }
  /* Scripts that are too wide to stand beside their stage come below it. A page ends between two of them. */
  article { display: flex; flex-wrap: wrap; align-items: start; gap: 8mm; padding: 14px 0;
    border-bottom: 1px solid #eee6e0; break-inside: avoid }
  article > div { width: 48mm }
  article > .scripts { width: auto; max-width: 100%; zoom: .7 }
  .scripts > * { display: block; max-width: 100%; height: auto }
  /* Many stages are as white as the page. */
  .stage { position: relative; width: fit-content; overflow: hidden; border-radius: 6px; outline: 1px solid #eee6e0 }
  .stage img { display: block; max-width: 48mm; max-height: 44mm }
  .stage i { position: absolute; width: 36px; height: 36px; border: 3px solid #ff7b2e; border-radius: 50%;
    outline: 2px solid #fff; translate: -50% -50% }
  .styles { display: flex; flex-wrap: wrap; gap: 4px; margin-top: 8px }
  .styles img { width: 10mm; height: 10mm; border: 1px solid #eee6e0; border-radius: 4px; object-fit: contain }
  @media print { body { margin: 0 } button { display: none } }`;

function shown_value(value: unknown) {
  const whole = Array.isArray(value) ? `[${value.join(', ')}]` : String(value ?? '');
  return whole.length > LONGEST_VALUE ? `${whole.slice(0, LONGEST_VALUE)}…` : whole;
}

/** Px of the image, about half a page. */
const LONGEST_UNDIVIDED = 700;

/** Each script is a piece of the image, so that none is cut where a page ends; a long one is a piece for each block. */
function scripts(url: string, layout: PlanEntity['xml_image_layout']) {
  if (!layout) return html`<img src="${url}" alt="" />`;
  const { width, height, starts, breaks } = layout;
  return starts.map((start, index) => {
    const end = starts[index + 1] ?? height;
    const cuts = end - start > LONGEST_UNDIVIDED ? breaks.filter((cut) => cut > start && cut < end) : [];
    return [start, ...cuts].map((top, part) => {
      const piece = (cuts[part] ?? end) - top;
      // Without a width of its own Safari draws the image too small.
      const image = html`<image href="${url}" width="${width}" />`;
      return html`<svg viewBox="0 ${top} ${width} ${piece}" width="${width}" height="${piece}">${image}</svg>`;
    });
  });
}

export function plan_page(plan: Plan) {
  const words = words_by_language.get(plan.language) ?? english;
  const [width, height] = STAGE_SIZES.get(plan.stage_type) ?? [];

  /** A ring shows where an actor stands on its stage. */
  const entity = (
    { name, preview, xml_image, xml_image_layout, styles }: PlanEntity,
    at?: { x: number; y: number },
  ) => html`<article>
    <div>
      <h3>${name}</h3>
      <div class="stage">
        <img src="${preview}" alt="" />
        ${at && width && height && html`<i style="left: ${50 + (100 * at.x) / width}%; top: ${50 - (100 * at.y) / height}%"></i>`}
      </div>
      <div class="styles">
        ${styles.flatMap((id) => plan.styles.get(id) ?? []).map((one) => html`<img src="${one.url}" alt="${one.name}" />`)}
      </div>
    </div>
    ${xml_image ? html`<div class="scripts">${scripts(xml_image, xml_image_layout)}</div>` : html`<p>${words.no_scripts}</p>`}
  </article>`;

  const shown = (value: unknown) => (Array.isArray(value) && !value.length ? words.empty : shown_value(value));
  const list = (title: string, rows: { name: string; value?: unknown }[]) =>
    rows.length > 0 &&
    html`<h2>${title}</h2>
      <ul>${rows.map(({ name, value }) => html`<li>${name}<span>${shown(value)}</span></li>`)}</ul>`;

  const scenes = plan.scenes_order.flatMap((id) => plan.scenes.get(id) ?? []);
  const actors = [...plan.actors.values()];
  return html`<!doctype html>
    <meta charset="utf-8" />
    <title>${plan.project_name}</title>
    <link rel="icon" href="/favicon_tv4.png" />
    <style>${raw(STYLE)}</style>
    <header>
      <img src="${plan.preview_url}" alt="" />
      <div><h1>${plan.project_name}</h1><p>${plan.user_name}</p></div>
      <button onclick="${PRINT}">${words.print}</button>
    </header>
    ${list(words.variables, [...plan.variable.values()])}
    ${list(words.videos, [...plan.videos.values()])}
    ${scenes.map(
      (scene, index) => html`<h2>${index + 1} · ${scene.screen_name}</h2>
        ${entity(scene)}
        ${actors.filter((actor) => actor.scene === scene.id).map((actor) => entity(actor, actor))}`,
    )}`;
}
