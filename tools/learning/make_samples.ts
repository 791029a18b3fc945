/** Builds the samples and takes their images from the running works: all, or the numbers on the command line. */
import { readFileSync, writeFileSync } from 'node:fs';
import { write_works } from './builder/write_works.ts';
import { start_studio } from './editor.ts';
import { Player } from './player.ts';
import { file_of, write_lists } from './samples/files.ts';
import { banner_jpeg, cover_png, preview_gif, TITLE_TIME } from './samples/pictures.ts';
import { samples } from './samples/samples.ts';
import { LANGUAGES } from './source/work.ts';

const wanted = samples.filter((_, index) => process.argv.length < 3 || process.argv.includes(String(index + 1)));

await using studio = await start_studio();
write_lists();
await write_works(
  studio,
  wanted.flatMap((sample) =>
    LANGUAGES.map((language) => ({ work: sample.work, language, file: file_of(sample, '.tpx4', language) })),
  ),
);

const easel = await studio.blank_page();
for (const sample of wanted) {
  for (const language of LANGUAGES) {
    const project = JSON.parse(readFileSync(file_of(sample, '.tpx4', language), 'utf8'));
    writeFileSync(file_of(sample, '.png', language), await cover_png(studio, easel, project));
    if (language !== 'en') continue;

    await using player = await Player.start(studio, project);
    await player.wait(TITLE_TIME);
    await sample.demo(player);
    const images = player.recorded;
    writeFileSync(file_of(sample, '.gif'), await preview_gif(easel, images, sample.preview_y ?? 0));
    if (!sample.banner) continue;
    const stills = [images[Math.floor(images.length / 2)], images.at(-1)].flatMap((image) => image ?? []);
    writeFileSync(file_of(sample, '-banner.jpg'), await banner_jpeg(easel, sample.banner, stills));
  }
}
