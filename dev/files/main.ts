import '#start/store.ts';
import { createIntl } from 'react-intl';
import { set_intl } from '#app/i18n/intl.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { prepare_tpx } from '#files/load/prepare_tpx.ts';
import { has_unsaved_changes } from '#files/save/saved_mark.ts';
import { large_project, old_project } from './sample_projects.ts';

declare global {
  interface Window {
    /** What takes longest with large projects, in milliseconds. */
    files_bench: typeof files_bench;
  }
}

const milliseconds = async (work: () => unknown) => {
  const start = performance.now();
  await work();
  return performance.now() - start;
};

/** A photograph as PNG: noise does not get smaller either. */
function draw_image(side: number) {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = side;
  const pixels = new ImageData(side, side);
  for (const i of pixels.data.keys()) pixels.data[i] = i % 4 === 3 ? 255 : Math.random() * 256;
  canvas.getContext('2d')?.putImageData(pixels, 0, 0);
  return canvas.toDataURL();
}

const files_bench = {
  migrate(blocks: number) {
    const tpx = old_project(blocks);
    return milliseconds(() => prepare_tpx(tpx));
  },
  /** The text of a project with 300 images, 30 MB in all. */
  large_file: () => JSON.stringify(large_project(Array.from({ length: 300 }, () => draw_image(157)))),
  /** Finds out whether that project has unsaved changes. */
  async compare() {
    const tpx = large_project(Array.from({ length: 300 }, () => draw_image(10)));
    project_doc_adapter.createDocFromTPX((await prepare_tpx(tpx)).tpx);
    return milliseconds(has_unsaved_changes);
  },
};

set_intl(createIntl({ locale: 'en', messages: {}, onError() {} }));
window.files_bench = files_bench;
