import { CanvasSource, Sprite, Texture, VideoSource } from 'pixi.js';
import type { Clip, ClipListeners } from './clip.ts';

/** Plays a video file. Resolves when its first frame is there. */
export async function load_element_clip(file: Blob | string, { on_end, on_frame }: ClipListeners): Promise<Clip> {
  const url = file instanceof Blob ? URL.createObjectURL(file) : file;
  const element = Object.assign(document.createElement('video'), {
    crossOrigin: 'anonymous',
    preload: 'auto',
    playsInline: true,
    src: url,
  });
  const describe_error = () => `Error ${element.error?.code}; details: ${element.error?.message}`;
  await new Promise((resolve, reject) => {
    element.addEventListener('loadeddata', resolve);
    element.addEventListener('error', () => reject(new Error(describe_error())));
  });
  // A file whose video codec is unknown still loads when its sound can be played.
  if (!element.videoWidth) throw new Error('The video track cannot be decoded.');

  // WebGL takes frames as they are stored, which can be narrower than the film or turned; a canvas draws them as shown.
  const { videoWidth: width, videoHeight: height } = element;
  const source = new CanvasSource({ width, height });
  const video = await new VideoSource({ resource: element, autoPlay: false, autoLoad: false }).load();
  video.on('update', () => {
    source.context2D.drawImage(element, 0, 0, width, height);
    source.update();
    on_frame();
  });
  video.update();
  // The first frame can come later. Firefox has none before 132.
  element.requestVideoFrameCallback?.(() => video.update());

  const sprite = new Sprite({ texture: new Texture({ source }), anchor: 0.5 });
  const listening = new AbortController();
  const listen = (name: string, listener: () => void) =>
    element.addEventListener(name, listener, { signal: listening.signal });
  const fail = (error: unknown) => {
    console.warn('The video cannot be played', error);
    on_end();
  };
  listen('ended', on_end);
  listen('error', () => fail(describe_error()));

  return {
    sprite,
    // A pause that comes before the playback has begun aborts it; that is no failure.
    play: () => void element.play().catch((error) => error.name === 'AbortError' || fail(error)),
    pause: () => element.pause(),
    rewind() {
      if (element.currentTime > 0) element.currentTime = 0;
    },
    destroy() {
      listening.abort();
      video.destroy();
      sprite.destroy({ texture: true, textureSource: true });
      if (file instanceof Blob) URL.revokeObjectURL(url);
    },
  };
}
