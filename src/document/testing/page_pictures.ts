import { vi } from 'vitest';

/** Stands in for the page where pictures are loaded: every picture can be shown. */
export function pictures_can_load() {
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

export const picture = (content: string) => `data:image/png;base64,${btoa(content)}`;
