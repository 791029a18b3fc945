/** The audio clock of a filmed page, which stands still between frames. */
import type { Page } from 'playwright-core';
import type { Clock, Sound } from '../film/film.ts';

const SAMPLE_RATE = 44100;

declare global {
  var studio: { advance(time: number): Promise<void>; finish(seconds: number): Promise<number[]> };
}

/** Runs in the page: puts an offline audio context in place of the real one. */
function install_studio(sample_rate: number) {
  const context = new OfflineAudioContext(1, 60 * sample_rate, sample_rate);
  const resume = context.resume.bind(context);
  context.resume = async () => {};
  window.AudioContext = new Proxy(AudioContext, { construct: () => context });
  let rendering: Promise<AudioBuffer> | undefined;
  globalThis.studio = {
    async advance(time) {
      const reached = context.suspend(time);
      if (rendering) void resume();
      else rendering = context.startRendering();
      await reached;
      // The transport's timer must have its turn.
      await new Promise((resolve) => setTimeout(resolve, 12));
    },
    async finish(seconds) {
      void resume();
      return [...((await rendering)?.getChannelData(0).subarray(0, seconds * sample_rate) ?? [])];
    },
  };
}

export const prepare_studio = (page: Page) => page.addInitScript(install_studio, SAMPLE_RATE);

export const audio_clock = (page: Page): Clock => ({
  fps: 25,
  advance_to: (seconds) => page.evaluate((time) => studio.advance(time), seconds),
});

export const recorded_sound = async (page: Page, seconds: number): Promise<Sound> => ({
  samples: await page.evaluate((length) => studio.finish(length), seconds),
  rate: SAMPLE_RATE,
});
