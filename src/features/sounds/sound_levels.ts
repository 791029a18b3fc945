import { clamp, is_finite } from '#app/utils/numbers.ts';

/** `volume` is a fraction of the sound's own loudness, `playback_rate` a factor of its speed. */
type SoundLevels = { volume: number; playback_rate: number };

export const level_ranges = { volume: [0, 1], playback_rate: [0.05, 4] } as const;

export const clamp_level = (key: keyof SoundLevels, value: number) =>
  clamp(value, level_ranges[key][0], level_ranges[key][1]);

/** Older files hold percentages: a level above its range is one. */
export function normalise_sound_levels<Sound extends SoundLevels>(sound: Sound): Sound {
  const read = (key: keyof SoundLevels) => {
    const value = sound[key];
    if (!is_finite(value)) return 1;
    return value > level_ranges[key][1] ? Math.round(value) / 100 : value;
  };
  return { ...sound, volume: read('volume'), playback_rate: read('playback_rate') };
}
