/*
 * Loads a sheet's description and its one large image, and cuts that into textures which the rest
 * of the stage finds by frame name in the shared data cache. The whole image goes through the
 * texture manager under an id made from the sheet's address. The frames are views into its pixels,
 * so it has to stay loaded as long as they are in use.
 */
import { Spritesheet, type SpritesheetData } from 'pixi.js';
import { ErrorMsg } from '../core/result.ts';
import type { StageDataCache } from './stage_data_cache.ts';
import type { TextureManager } from './texture_manager.ts';

/** Images that hold many others, with a description of where each one is. */
export class SpriteSheets {
  private readonly data: StageDataCache;
  private readonly textures: TextureManager;
  /** Address -> the ids of its images, in the order of the description; nothing while it is being loaded. */
  private readonly sheets = new Map<string, string[] | undefined>();

  constructor(data: StageDataCache, textures: TextureManager) {
    this.data = data;
    this.textures = textures;
  }

  /** Gives the ids of the images. */
  async load_sprite_sheet(url: string): Promise<string[] | ErrorMsg> {
    const known = this.sheets.get(url);
    if (known) return known;
    // A key without a value means loading, so a second request neither fetches again nor waits for
    // the first.
    if (this.sheets.has(url)) return new ErrorMsg('Sprite sheet is being loaded.');
    this.sheets.set(url, undefined);
    try {
      const response = await fetch(url);
      if (!response.ok) throw new Error(`${url}: ${response.status}`);
      const ids = await this.cut(url, await response.json());
      this.sheets.set(url, ids);
      return ids;
    } catch (error) {
      // Forgotten after a failure, so that a later call can try again.
      this.sheets.delete(url);
      return new ErrorMsg(error);
    }
  }

  private async cut(url: string, description: SpritesheetData): Promise<string[]> {
    const id = sheet_id(url);
    // Relative to the description, not to the page: "a.png" in "sheets/a.json" is "sheets/a.png".
    await this.textures.load_texture(id, new URL(description.meta.image ?? '', new URL(url, document.baseURI)).href);
    const whole = this.data.get_texture(id);
    if (!whole) throw new Error('Cannot load the image of sprite sheet');
    const frames = Object.entries(await new Spritesheet(whole, description).parse());
    for (const [name, texture] of frames) this.data.textures.set(name, texture);
    return frames.map(([name]) => name);
  }

  get_sprite_sheet_texture_ids(url: string) {
    return this.sheets.get(url);
  }

  destroy_sprite_sheet(url: string): ErrorMsg | undefined {
    const ids = this.sheets.get(url);
    // Also the answer while the sheet is still loading.
    if (!ids) return new ErrorMsg(`Cannot find sprite sheet ${url}`);
    for (const id of ids) {
      // Frees the frame but not the pixels it shares; those go with the whole image at the end.
      this.data.get_texture(id)?.destroy();
      this.data.textures.delete(id);
    }
    this.sheets.delete(url);
    return this.textures.destroy_texture(sheet_id(url));
  }
}

const sheet_id = (url: string) => `SPRITE_SHEET_${url}`;
