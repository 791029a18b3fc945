import type { StoredTpx } from '#files/load/check_tpx.ts';

const BLOCKS_PER_ACTOR = 200;

const step = (id: string, next: string) =>
  `<block type="self_change_scale" id="${id}"><value name="scale"><shadow type="math_number" id="${id}n">` +
  `<field name="NUM">10</field></shadow></value>${next && `<next>${next}</next>`}</block>`;

const stack = (actor: number) => {
  const ids = Array.from({ length: BLOCKS_PER_ACTOR / 2 }, (_, i) => `a${actor}b${i}`);
  return ids.reduceRight((below, id) => step(id, below), '');
};

/** A project of version 11 with so many blocks, half of them numbers. The images are shared out among the actors. */
export function old_project(blocks: number, images: string[] = []): StoredTpx {
  const count = Math.ceil(blocks / BLOCKS_PER_ACTOR);
  const styles = Object.fromEntries(images.map((url, i) => [`style${i}`, { id: `style${i}`, name: `${i}`, url }]));
  const worn_by = (actor: number) => Object.keys(styles).filter((_, i) => i % count === actor);
  const actors = Object.fromEntries(
    Array.from({ length: count }, (_, i) => [
      `actor${i}`,
      { name: `Actor ${i}`, styles: worn_by(i), blocksXML: stack(i) },
    ]),
  );
  const theatre = { actors, scenes: { scene: { actors: Object.keys(actors), styles: [] } }, styles };
  return { version: 11, width: 620, height: 900, variables: {}, audio: {}, theatre } as unknown as StoredTpx;
}

export const large_project = (images: string[]) => old_project(4000, images);
