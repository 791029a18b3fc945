import type { Pause } from '#app/utils/create_pause.ts';
import { measure_scripts } from '#blocks/engine/arrivals/script_places.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import type { Area } from '#plyk';
import { make_room } from './blocks/make_room.ts';

/** Fields show the names of variables only once their project is open. */
const ROOM_FOR_NAMES = 100;

/** Blocks that are measured, which takes as long as to show them. Of more, the author's places have to do. */
const MOST_MEASURED = 10_000;

/** Blocks are larger here than in Scratch: scripts that would cover each other move apart. */
export async function arrange_scripts({ theatre }: ProjectDocument, pause: Pause) {
  let unmeasured = MOST_MEASURED;
  for (const { block_data_json } of Object.values({ ...theatre.actors, ...theatre.scenes })) {
    const count = Object.keys(block_data_json.blocks).length;
    if (count > unmeasured) continue;
    unmeasured -= count;
    const areas = new Map<string, Area>();
    for (const [id, area] of measure_scripts(block_data_json)) {
      areas.set(id, { ...area, right: area.right + ROOM_FOR_NAMES });
      await pause();
    }
    for (const [id, { left, top }] of make_room(areas)) {
      const [first, before] = [block_data_json.blocks[id], areas.get(id)];
      if (!first || !before) continue;
      const [x, y] = first.location;
      first.location = [Math.round(x + left - before.left), Math.round(y + top - before.top)];
    }
  }
}
