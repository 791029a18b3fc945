/** Stands in for howler in Node: `vi.mock('howler', () => import('./testing/fake_howler.ts'))`. */

/** Data with this text in it is no sound. */
export const NOISE = 'no sound';
/** Every other sound lasts that many seconds. */
const DURATION = 1;

export const Howler = {};

type Voice = { howl: Howl; timer: ReturnType<typeof setTimeout> };
const voices = new Map<number, Voice>();
let last_voice = 0;

/** What can be heard now, oldest first. */
export const audible = () => [...voices.values()].map(({ howl }) => ({ url: howl.url, ...howl.levels }));

export class Howl {
  readonly url: string;
  readonly levels = { volume: 1, rate: 1 };
  private readonly listeners = new Map<string, (voice?: number, message?: string) => void>();
  private load_state = 'unloaded';

  constructor({ src: [url] }: { src: [string] }) {
    this.url = url;
  }

  on = (event: string, listener: () => void) => this.listeners.set(event, listener);
  once = this.on;
  state = () => this.load_state;
  duration = () => DURATION;
  volume = (volume: number) => Object.assign(this.levels, { volume });
  rate = (rate: number) => Object.assign(this.levels, { rate });
  fade() {}

  load() {
    this.load_state = 'loading';
    queueMicrotask(() => {
      const data = Buffer.from(this.url.split(',')[1] ?? '', 'base64').toString();
      if (data.includes(NOISE)) return this.listeners.get('loaderror')?.(undefined, 'Decoding audio data failed.');
      this.load_state = 'loaded';
      this.listeners.get('load')?.();
    });
  }

  play() {
    const voice = ++last_voice;
    const end = () => voices.delete(voice) && this.listeners.get('end')?.(voice);
    voices.set(voice, { howl: this, timer: setTimeout(end, (1000 * DURATION) / this.levels.rate) });
    return voice;
  }

  stop(voice: number) {
    clearTimeout(voices.get(voice)?.timer);
    voices.delete(voice);
  }

  unload() {
    this.load_state = 'unloaded';
  }
}
