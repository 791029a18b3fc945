/** Builds the guides' projects and films their clips: all, or the ids on the command line. */
import { readFileSync } from 'node:fs';
import { guide_v2_projects } from '#features/learning/guides/guide_projects.ts';
import { write_works } from './builder/write_works.ts';
import { start_studio } from './editor.ts';
import { film_guide } from './guides/clips.ts';
import { guide_works } from './guides/works.ts';

const FOLDER = 'resources/offline/';

const wanted = [...guide_v2_projects].flatMap(([id, guide], index) => {
  const work = guide_works[index];
  if (!work) throw new Error(`Guide ${id} has no project.`);
  const is_wanted = process.argv.length < 3 || process.argv.includes(id);
  return is_wanted ? { guide, work, language: 'zh' as const, file: FOLDER + guide.tpx_url } : [];
});

await using studio = await start_studio();
await write_works(studio, wanted);
for (const { guide, file } of wanted) await film_guide(studio, JSON.parse(readFileSync(file, 'utf8')), guide, FOLDER);
