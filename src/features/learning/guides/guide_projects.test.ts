/*
 * Holds the guide table against the files on disk: the block ids must occur in the first actor of
 * the project's first scene, and the clips must exist.
 */
import { existsSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { guide_v2_projects } from './guide_projects.ts';

const shipped = (url: string) => `resources/offline/${url}`;

// Spreading the map gives pairs of id and guide. Exactly one listed join may be open in the saved
// project, which is the one the user makes; the others must already hold.
test.each([...guide_v2_projects])('guide %s is shipped, with one block to snap in', (_, { tpx_url, steps }) => {
  const { theatre } = JSON.parse(readFileSync(shipped(tpx_url), 'utf8')) as ProjectDocument;
  const [first_actor = ''] = theatre.scenes[theatre.scenes_order[0] ?? '']?.actors ?? [];
  const blocks = theatre.actors[first_actor]?.block_data_json.blocks ?? {};
  const joins = steps.flatMap((step) => step.connect_blocks ?? []);

  expect(Object.keys(blocks)).toEqual(expect.arrayContaining(joins.flatMap((one) => [one.parent_id, one.child_id])));
  expect(joins.filter(({ parent_id, child_id }) => blocks[child_id]?.parent_id !== parent_id)).toHaveLength(1);
  expect(steps.filter(({ video_url }) => video_url && !existsSync(shipped(video_url)))).toEqual([]);
});
