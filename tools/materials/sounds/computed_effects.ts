/** Sound effects that are computed. */
import type { Samples } from '../../audio/samples.ts';
import type { Names } from '../catalogue.ts';
import { keys_of_notes } from './notation.ts';
import {
  envelope,
  frequency_of,
  glide,
  mix,
  noise,
  saw,
  sequence,
  shape,
  square,
  tone,
  triangle,
  voice,
} from './signal.ts';

type ComputedEffect = { names: Names; compute: () => Samples };

const beep = (note: string, seconds: number, steepness = 0.5, timbre = square) =>
  envelope(
    tone(seconds, () => frequency_of(Math.min(...keys_of_notes(note))), timbre),
    steepness,
  );

/** Notes one after the other; the last rings for `ending`. */
function jingle(notes: string, interval: number, ending: number, timbre = square) {
  const all = notes.split(' ');
  const play = (note: string, index: number) =>
    index < all.length - 1 ? beep(note, interval, 0.3, timbre) : beep(note, ending, 2, timbre);
  return sequence(interval, all.map(play));
}

const wobble = (time: number, rate: number) => Math.sin(2 * Math.PI * rate * time);

/** The bubble that a drop leaves rises in pitch. */
const drop = (pitch: number, seconds = 0.14) => envelope(tone(seconds, glide(seconds, pitch, pitch * 2.6)), 3);

const knock = (pitch: number, seconds: number) =>
  mix(
    [
      envelope(
        tone(seconds, () => pitch),
        6,
        0.0005,
      ),
    ],
    [
      envelope(
        noise(seconds / 2, 'band', () => pitch * 2.7, 3),
        6,
        0.0005,
      ),
      0,
      1.5,
    ],
  );

function meow() {
  const pitch = glide(0.8, 480, 700, 780, 760, 700, 600, 470);
  const mouth = voice(glide(0.8, 550, 900, 1400, 1350, 1000, 650), glide(0.8, 3100, 2900, 2300, 1900, 1500, 1250));
  return envelope(
    tone(0.8, (time) => pitch(time) * (1 + 0.008 * wobble(time, 23)), mouth),
    0.6,
    0.07,
  );
}

/** A croak is a quick row of short, ringing pulses. */
function croak(seconds: number, from: number, to: number) {
  const throat = voice(glide(seconds, from, to), glide(seconds, from * 2.6, to * 2.6));
  const pulses = shape(tone(seconds, glide(seconds, 190, 240), throat), (time) => (1 - ((time * 48) % 1)) ** 2);
  return envelope(pulses, 0.4, 0.015);
}

function chirp() {
  const pulse = envelope(tone(0.024, glide(0.024, 4500, 4300)), 1, 0.008);
  return sequence(0.033, [pulse, pulse, pulse, pulse]);
}

const times = <Item>(count: number, item: Item) => Array.from({ length: count }, () => item);

export const game_effects: ComputedEffect[] = [
  {
    names: { zh: '跳跃', tw: '跳躍', en: 'Jump' },
    compute: () => envelope(tone(0.26, glide(0.26, 240, 430, 660, 800), square), 1),
  },
  { names: { zh: '金币', tw: '金幣', en: 'Coin' }, compute: () => jingle('G5 C6 G6', 0.05, 0.42) },
  {
    names: { zh: '击中', tw: '擊中', en: 'Hit' },
    compute: () =>
      mix(
        [envelope(tone(0.24, glide(0.24, 420, 130, 70), square), 1.5)],
        [envelope(noise(0.14, 'low', glide(0.14, 6000, 700)), 2), 0, 2],
      ),
  },
  {
    names: { zh: '能量升级', tw: '能量升級', en: 'Power Up' },
    compute: () => jingle('C4 G4 C5 D4 A4 D5 E4 B4 E5 G4 D5 G5 C6', 0.045, 0.35),
  },
  {
    names: { zh: '激光', tw: '雷射', en: 'Laser' },
    compute: () => envelope(tone(0.3, glide(0.3, 2200, 800, 380, 200), saw), 1.2),
  },
  {
    names: { zh: '爆炸', tw: '爆炸', en: 'Explosion' },
    compute: () =>
      mix(
        [envelope(noise(1.5, 'low', glide(1.5, 5000, 900, 400, 220, 120)), 2), 0, 3],
        [envelope(tone(0.7, glide(0.7, 120, 50, 36)), 2), 0, 0.7],
      ),
  },
  {
    names: { zh: '弹簧', tw: '彈簧', en: 'Boing' },
    compute: () => {
      const rise = glide(0.6, 150, 290, 330, 340);
      return envelope(
        tone(
          0.6,
          (time) => rise(time) * (1 + 0.25 * Math.exp(-4 * time) * wobble(time, 17)),
          voice(glide(0.6, 400, 1100)),
        ),
        1.6,
      );
    },
  },
  {
    names: { zh: '掉落', tw: '掉落', en: 'Fall' },
    compute: () =>
      envelope(
        tone(0.9, (time) => glide(0.9, 1500, 1050, 640, 300)(time) * (1 + 0.012 * wobble(time, 9)), triangle),
        0.5,
        0.01,
      ),
  },
  {
    names: { zh: '传送', tw: '傳送', en: 'Teleport' },
    compute: () =>
      envelope(
        tone(0.9, (time) => glide(0.9, 260, 2000)(time) * (1 + 0.22 * wobble(time, 21)), triangle),
        0.9,
        0.01,
      ),
  },
  {
    names: { zh: '嗖的一声', tw: '咻的一聲', en: 'Whoosh' },
    compute: () => envelope(noise(0.42, 'band', glide(0.42, 500, 2200, 1300, 450), 2.2), 1.8, 0.12),
  },
  {
    names: { zh: '按钮点击', tw: '按鈕點擊', en: 'Button Click' },
    compute: () => mix([knock(900, 0.07)], [knock(1350, 0.09), 0.045, 0.8]),
  },
  { names: { zh: '泡泡破了', tw: '泡泡破了', en: 'Pop' }, compute: () => drop(420, 0.09) },
  {
    names: { zh: '答错了', tw: '答錯了', en: 'Wrong Answer' },
    compute: () => sequence(0.19, [beep('Eb3', 0.15, 0.2), beep('C3', 0.4, 0.4)]),
  },
  {
    names: { zh: '倒计时', tw: '倒數計時', en: 'Countdown' },
    compute: () => sequence(1, [...times(3, beep('E5', 0.25, 0.4, triangle)), beep('E6', 0.7, 0.8, triangle)]),
  },
  {
    names: { zh: '游戏结束', tw: '遊戲結束', en: 'Game Over' },
    compute: () =>
      mix([jingle('G5 Eb5 C5 F5 D5 B4 Eb5 D5 C5', 0.16, 0.9)], [jingle('C3 G2 G2 C3', 0.427, 0.9, triangle), 0, 0.9]),
  },
  {
    names: { zh: '警报', tw: '警報', en: 'Alarm' },
    compute: () => sequence(0.45, times(4, envelope(tone(0.38, glide(0.38, 520, 860, 940), square), 0.25))),
  },
];

export const computed_world_effects: ComputedEffect[] = [
  { names: { zh: '猫叫', tw: '貓叫', en: 'Cat Meow' }, compute: meow },
  {
    names: { zh: '青蛙叫', tw: '青蛙叫', en: 'Frog Croak' },
    compute: () => sequence(0.7, times(2, sequence(0.2, [croak(0.15, 650, 800), croak(0.17, 800, 1100)]))),
  },
  { names: { zh: '蟋蟀叫', tw: '蟋蟀叫', en: 'Cricket' }, compute: () => sequence(0.42, times(5, chirp())) },
  {
    names: { zh: '水滴', tw: '水滴', en: 'Water Drop' },
    compute: () => mix([drop(720)], [drop(980, 0.1), 0.2, 0.3]),
  },
  {
    names: { zh: '水花', tw: '水花', en: 'Splash' },
    compute: () =>
      mix(
        [envelope(noise(0.9, 'band', glide(0.9, 900, 3200, 2400, 1500)), 2.5, 0.02), 0, 2.5],
        [drop(170, 0.16), 0, 0.6],
        [
          sequence(
            0.07,
            [700, 1150, 520, 1400, 860, 1250, 640, 1050].map((pitch) => drop(pitch, 0.07)),
          ),
          0.12,
          0.15,
        ],
      ),
  },
  {
    names: { zh: '时钟滴答', tw: '時鐘滴答', en: 'Clock Ticking' },
    compute: () =>
      sequence(
        0.5,
        [1300, 950, 1300, 950].map((pitch) => knock(pitch, 0.16)),
      ),
  },
];
