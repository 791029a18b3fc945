import { Howler } from 'howler';

/** One playback. */
type Voice = number;

/** Makes a loaded sound heard, as howler does for a decoded one. */
export type SoundOutput = {
  duration(): number;
  play(): Voice;
  stop(voice: Voice): unknown;
  fade(from: number, to: number, milliseconds: number, voice: Voice): unknown;
  seek(voice: Voice): number;
  volume(level: number): unknown;
  rate(rate: number): unknown;
  unload(): unknown;
};

/** Browsers play no slower. */
const SLOWEST = 0.0625;

type Player = { audio: HTMLAudioElement; gain: GainNode };

/** Is read while it plays, as a sound that would take too much memory as a whole. */
export class StreamedSound implements SoundOutput {
  private readonly url: string;
  private readonly seconds: number;
  private readonly on_end: (voice: Voice) => void;
  private readonly voices = new Map<Voice, Player>();
  /** To be used again: browsers have only so many, and are slow to open one. */
  private readonly idle: Player[] = [];
  private last_voice = 0;
  private level = 1;
  private speed = 1;

  /** `url` is an object URL, and goes with the sound. */
  constructor(url: string, seconds: number, on_end: (voice: Voice) => void) {
    this.url = url;
    this.seconds = seconds;
    this.on_end = on_end;
  }

  duration() {
    return this.seconds;
  }

  private create_player(): Player {
    Howler.volume(); // makes the context, unless a decoded sound has
    const { ctx, masterGain } = Howler;
    const audio = new Audio(this.url);
    audio.preservesPitch = false;
    const gain = new GainNode(ctx);
    ctx.createMediaElementSource(audio).connect(gain).connect(masterGain);
    return { audio, gain };
  }

  play() {
    const voice = ++this.last_voice;
    const player = this.idle.pop() ?? this.create_player();
    const { audio, gain } = player;
    this.voices.set(voice, player);
    gain.gain.cancelScheduledValues(0).value = this.level;
    audio.playbackRate = this.speed;
    audio.currentTime = 0;
    const end = () => {
      if (!this.voices.has(voice)) return;
      this.stop(voice);
      this.on_end(voice);
    };
    // The event may still be that of the playback before.
    audio.onended = () => audio.ended && end();
    audio.play().catch(end);
    return voice;
  }

  stop(voice: Voice) {
    const player = this.voices.get(voice);
    if (!player) return;
    this.voices.delete(voice);
    player.audio.pause();
    this.idle.push(player);
  }

  fade(from: number, to: number, milliseconds: number, voice: Voice) {
    const { gain, context } = this.voices.get(voice)?.gain ?? {};
    const now = context?.currentTime ?? 0;
    gain?.setValueAtTime(from, now).linearRampToValueAtTime(to, now + milliseconds / 1000);
  }

  seek(voice: Voice) {
    return this.voices.get(voice)?.audio.currentTime ?? 0;
  }

  volume(level: number) {
    this.level = level;
    for (const { gain } of this.voices.values()) gain.gain.value = level;
  }

  rate(rate: number) {
    this.speed = Math.max(rate, SLOWEST);
    for (const { audio } of this.voices.values()) audio.playbackRate = this.speed;
  }

  unload() {
    for (const voice of this.voices.keys()) this.stop(voice);
    for (const { audio, gain } of this.idle.splice(0)) {
      gain.disconnect();
      audio.removeAttribute('src');
      audio.load();
    }
    URL.revokeObjectURL(this.url);
  }
}
