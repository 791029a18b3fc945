import type { RefusedImage } from '#app/images/image_refusal.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_file_notice } from '#ui_kit/notices/show_file_notice.ts';

/** Names the images that were left out: each reason in a notice of its own. */
export function show_refused_images(refused: RefusedImage[]) {
  for (const reason of new Set(refused.map((image) => image.reason))) {
    const names = refused.filter((image) => image.reason === reason).map(({ name }) => name);
    app_store.dispatch(show_file_notice('files/refused/title', `files/refused/${reason}`, [...new Set(names)]));
  }
}
