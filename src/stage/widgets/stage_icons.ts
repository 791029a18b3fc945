import type { Sprite, Texture } from 'pixi.js';
import { load_once } from '#app/utils/load_once.ts';
import { texture_from_url } from '../textures/texture_from_url.ts';

/** In the page itself: most are needed only later, when the network may be gone. */
const urls = import.meta.glob<string>('../icons/*.svg', { query: '?inline', import: 'default', eager: true });

export const icon_url = (name: string) => urls[`../icons/${name}.svg`];

const loaded = new Map<string, Texture>();

/** The same texture for everybody who asks. */
const load_icon = load_once(async (name: string) => {
  const url = icon_url(name);
  if (!url) throw new Error(`The stage has no icon ${name}.`);
  const texture = await texture_from_url(url);
  loaded.set(name, texture);
  return texture;
});

/** Shows the icon as soon as it is there. One that cannot be loaded leaves its place empty. */
export async function show_icon(sprite: Sprite, name: string, size: number, render: () => void) {
  const show = (texture: Texture) => {
    sprite.texture = texture;
    sprite.setSize(size);
  };
  sprite.label = name;
  // Who asks may be drawn before any promise tells: monitors are made anew, in the midst of a frame, after each run.
  const known = loaded.get(name);
  if (known) show(known);
  try {
    const texture = await load_icon(name);
    if (sprite.destroyed || sprite.label !== name) return; // it is gone, or has another icon by now
    show(texture);
    render();
  } catch (error) {
    console.warn(`The icon ${name} could not be loaded.`, error);
  }
}
