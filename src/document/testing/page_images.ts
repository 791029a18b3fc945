import { vi } from 'vitest';

/** Stands in for the page where images are loaded: every image can be shown, a bitmap in the given size. */
export function images_can_load(width = 1, height = 1) {
  class LoadingImage {
    width = width;
    height = height;
    naturalWidth = width;
    naturalHeight = height;
    onload = () => {};
    async decode() {}
    set src(url: string) {
      const svg = url.startsWith('data:image/svg+xml;base64,') ? atob(url.slice(url.indexOf(',') + 1)) : '';
      const [, svg_width = width, svg_height = height] = /^<svg [^>]*width="(\d+)" height="(\d+)"/.exec(svg) ?? [];
      Object.assign(this, { naturalWidth: Number(svg_width), naturalHeight: Number(svg_height) });
      queueMicrotask(() => this.onload());
    }
  }
  vi.stubGlobal('Image', LoadingImage);
}

export const image = (content: string) => `data:image/png;base64,${btoa(content)}`;
