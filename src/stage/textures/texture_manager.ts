import type { Texture } from 'pixi.js';
import { ErrorMsg } from '../core/result.ts';
import type { StageDataCache } from './stage_data_cache.ts';
import { texture_from_url } from './texture_from_url.ts';

/** An image that has been asked for, and the texture ids under which it is known. */
type Image = { ids: Set<string>; loading: Promise<Texture> };

/** Loads and frees the textures of the stage. Ids loaded from one URL share one texture. */
export class TextureManager {
  private readonly data: StageDataCache;
  private readonly images = new Map<string, Image>();
  private readonly urls = new Map<string, string>();

  constructor(data: StageDataCache) {
    this.data = data;
  }

  /** Also while its image is still loading. */
  has_texture(id: string) {
    return this.urls.has(id);
  }

  /** Rejects when the image cannot be loaded; the id is free again then. */
  async load_texture(id: string, url: string): Promise<ErrorMsg | undefined> {
    if (this.urls.has(id) || this.data.textures.has(id)) {
      return new ErrorMsg(`Texture ${id} already exists. Please use new texture id`);
    }
    const image = this.images.get(url) ?? { ids: new Set(), loading: texture_from_url(url) };
    this.images.set(url, image);
    image.ids.add(id);
    this.urls.set(id, url);
    try {
      const texture = await image.loading;
      // The id may have been freed meanwhile, or given to another image.
      if (this.urls.get(id) === url) this.data.textures.set(id, texture);
    } catch (error) {
      if (this.urls.get(id) === url) this.forget(id);
      throw error;
    }
    return undefined;
  }

  /** Resolves when each image that was asked for has come, or cannot come. */
  async all_loaded() {
    await Promise.allSettled([...this.images.values()].map(({ loading }) => loading));
  }

  /** Frees the id, and the texture when no other id stands for it. Nothing may show it any more. */
  destroy_texture(id: string): ErrorMsg | undefined {
    if (!this.urls.has(id)) return new ErrorMsg(`Cannot find texture ${id}`);
    this.forget(id)?.destroy(true);
    return undefined;
  }

  /** Frees the id for another image. Whoever still shows the old one goes on doing so. */
  clear_texture_cache(id: string): ErrorMsg | undefined {
    if (!this.urls.has(id)) return new ErrorMsg(`Cannot find texture ${id}`);
    this.forget(id)?.source.unload();
    return undefined;
  }

  destroy_all_textures() {
    for (const id of [...this.urls.keys()]) this.destroy_texture(id);
  }

  /** Gives the texture when the id was the last that stood for it. */
  private forget(id: string): Texture | undefined {
    const url = this.urls.get(id) ?? '';
    const texture = this.data.textures.get(id);
    this.urls.delete(id);
    this.data.textures.delete(id);
    const ids = this.images.get(url)?.ids;
    ids?.delete(id);
    if (ids?.size) return undefined;
    this.images.delete(url);
    return texture;
  }
}
