import { vi } from 'vitest';

/** Stands in for the page where images are loaded: every image can be shown, in the given size. */
export function images_can_load(width = 1, height = 1) {
  class LoadingImage {
    width = width;
    height = height;
    naturalWidth = width;
    naturalHeight = height;
    onload = () => {};
    async decode() {}
    set src(_: string) {
      queueMicrotask(() => this.onload());
    }
  }
  vi.stubGlobal('Image', LoadingImage);
}

export const image = (content: string) => `data:image/png;base64,${btoa(content)}`;
