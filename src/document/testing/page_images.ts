import { vi } from 'vitest';

/** Stands in for the page where images are loaded: every image can be shown. */
export function images_can_load() {
  class LoadingImage {
    width = 1;
    height = 1;
    onload = () => {};
    set src(_: string) {
      queueMicrotask(() => this.onload());
    }
  }
  vi.stubGlobal('Image', LoadingImage);
}

export const image = (content: string) => `data:image/png;base64,${btoa(content)}`;
