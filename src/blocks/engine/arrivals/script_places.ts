/** Free places for scripts that are not on the screen. */
import { filter_values } from '#document/builders/map_values.ts';
import {
  type Area,
  type BlockDataJson,
  contains,
  joined,
  measure_scripts as measure_in,
  Plyk,
  shifted,
  way_to_free_place,
} from '#plyk';

function measure_scripts(scripts: BlockDataJson) {
  const workspace = Plyk.mainWorkspace?.get_toolbox()?.flyout.workspace;
  if (!workspace) throw new Error('There is no workspace to measure scripts in.');
  return measure_in(scripts, workspace);
}

/** How far inside a view something begins that can be seen, in workspace units. */
const MARGIN = 64;

const corner_of = ({ left, top }: Area): Area => ({ left, top, right: left, bottom: top });

function move<R extends { location: [number, number] }>(records: Record<string, R>, [dx, dy]: [number, number]) {
  const moved = Object.entries(records).map(([id, record]) => {
    const [x, y] = record.location;
    return [id, { ...record, location: [Math.round(x + dx), Math.round(y + dy)] }];
  });
  return Object.fromEntries(moved) as Record<string, R>;
}

/**
 * Moves scripts and notes, all by the same way, to where they hide nothing that is present. They stay near their place
 * if they have one that `view` shows. `next_view` is the corner of a view that shows them, when this one does not.
 */
export function move_to_free_place(scripts: BlockDataJson, present: BlockDataJson, view: Area, has_place: boolean) {
  const areas = measure_scripts(scripts);
  const area = [...areas.values()].reduce(joined);
  const [left, top] = [view.left + MARGIN, view.top + MARGIN];
  const shown = { left, top, right: view.right - MARGIN, bottom: view.bottom - MARGIN };
  const start =
    has_place && contains(shown, corner_of(area)) ? area : shifted(area, [left - area.left, top - area.top]);
  const place = shifted(start, way_to_free_place(start, [...measure_scripts(present).values()], shown));
  const way: [number, number] = [place.left - area.left, place.top - area.top];
  const top_blocks = filter_values(scripts.blocks, (_, id) => areas.has(id));
  return {
    scripts: {
      ...scripts,
      blocks: { ...scripts.blocks, ...move(top_blocks, way) },
      comments: move(scripts.comments, way),
    },
    next_view: contains(shown, corner_of(place)) ? undefined : { x: place.left - MARGIN, y: place.top - MARGIN },
  };
}
