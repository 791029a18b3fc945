import { Howl } from 'howler';
import { AnimatedSprite } from 'pixi.js';
import { os_kind } from '#app/device/device_detect.ts';
import type { StageCore } from '#stage/core/stage_core.ts';
import { FRAME_RATE } from '../convert/frame_sheets.ts';
import type { Clip, ClipListeners } from './clip.ts';

async function load_frames({ sprite_sheets, data }: StageCore, description_url: string) {
  const ids = await sprite_sheets.load_sprite_sheet(description_url);
  if (!Array.isArray(ids)) throw ids;
  return ids.flatMap((id) => data.get_texture(id) ?? []);
}

const load_sound_track = (url: string) =>
  new Promise<Howl>((resolve, reject) => {
    const sound: Howl = new Howl({
      src: [url],
      format: ['mp3'],
      html5: os_kind() === 'ios',
      onload: () => resolve(sound),
      onloaderror: () => reject(new Error('failed to load animation sound.')),
    });
  });

/** Plays a converted video on a phone: the frames of its sprite sheets, beside its sound track. */
export async function load_animated_clip(
  stage: StageCore,
  { sheet_urls, sound_url }: { sheet_urls: string[]; sound_url: string },
  { on_end }: ClipListeners,
): Promise<Clip> {
  const textures = (await Promise.all(sheet_urls.map((url) => load_frames(stage, url)))).flat();
  const sound = await load_sound_track(sound_url);
  // The speed counts in frames of the ticker, 60 a second.
  const sprite = new AnimatedSprite({ textures, anchor: 0.5, loop: false, animationSpeed: FRAME_RATE / 60 });
  sprite.onComplete = on_end;
  return {
    sprite,
    play() {
      sprite.play();
      // One that is over before the images stands at its start again, and stays silent.
      if (!sound.playing() && (sprite.currentFrame === 0 || sound.seek() > 0)) sound.play();
    },
    pause() {
      sprite.stop();
      sound.pause();
    },
    rewind() {
      sprite.gotoAndStop(0);
      sound.stop();
    },
    destroy() {
      sprite.destroy();
      sound.unload();
      for (const url of sheet_urls) stage.sprite_sheets.destroy_sprite_sheet(url);
    },
  };
}
