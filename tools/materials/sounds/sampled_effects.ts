/** Sound effects from the sound fonts: recordings of the world, and short phrases on instruments. */
import type { Names } from '../catalogue.ts';
import type { Drum, Instrument } from './instruments.ts';

/** One of the effects of the GS standard. Those of bank 0 are in the General MIDI font. */
type Recording = { names: Names; program: number; bank: number; seconds: number; strikes?: number };

/**
 * `bank` also decides which font is played, and `strikes` divides `seconds` rather than
 * multiplying it: Dog Bark is two barks of 0.45 s, not two of 0.9 s. Without `strikes` one note
 * lasts the whole time.
 */
export const recordings: Recording[] = [
  { names: { zh: '狗叫', tw: '狗叫', en: 'Dog Bark' }, program: 123, bank: 1, seconds: 0.9, strikes: 2 },
  { names: { zh: '鸟叫', tw: '鳥叫', en: 'Bird Song' }, program: 123, bank: 0, seconds: 3 },
  { names: { zh: '马蹄声', tw: '馬蹄聲', en: 'Horse Gallop' }, program: 123, bank: 2, seconds: 2.5 },
  { names: { zh: '下雨', tw: '下雨', en: 'Rain' }, program: 122, bank: 1, seconds: 4 },
  { names: { zh: '打雷', tw: '打雷', en: 'Thunder' }, program: 122, bank: 2, seconds: 4 },
  { names: { zh: '刮风', tw: '颳風', en: 'Wind' }, program: 122, bank: 3, seconds: 4 },
  { names: { zh: '海浪', tw: '海浪', en: 'Sea Waves' }, program: 122, bank: 0, seconds: 5 },
  { names: { zh: '冒泡泡', tw: '冒泡泡', en: 'Bubbles' }, program: 122, bank: 5, seconds: 2.5 },
  { names: { zh: '鼓掌', tw: '鼓掌', en: 'Applause' }, program: 126, bank: 0, seconds: 4 },
  { names: { zh: '笑声', tw: '笑聲', en: 'Laughter' }, program: 126, bank: 1, seconds: 3 },
  { names: { zh: '出拳', tw: '出拳', en: 'Punch' }, program: 126, bank: 3, seconds: 1 },
  { names: { zh: '脚步声', tw: '腳步聲', en: 'Footsteps' }, program: 126, bank: 5, seconds: 2.2, strikes: 5 },
  { names: { zh: '开门', tw: '開門', en: 'Door Creak' }, program: 124, bank: 2, seconds: 2 },
  { names: { zh: '关门', tw: '關門', en: 'Door Slam' }, program: 124, bank: 3, seconds: 1.5 },
  { names: { zh: '电话铃', tw: '電話鈴', en: 'Telephone' }, program: 124, bank: 0, seconds: 2 },
  { names: { zh: '汽车发动', tw: '汽車發動', en: 'Car Engine' }, program: 125, bank: 1, seconds: 3 },
  { names: { zh: '汽车刹车', tw: '汽車煞車', en: 'Car Brakes' }, program: 125, bank: 2, seconds: 2 },
  { names: { zh: '警笛', tw: '警笛', en: 'Siren' }, program: 125, bank: 5, seconds: 3 },
  { names: { zh: '火车', tw: '火車', en: 'Train' }, program: 125, bank: 6, seconds: 3.5 },
  { names: { zh: '直升机', tw: '直升機', en: 'Helicopter' }, program: 125, bank: 0, seconds: 3.5 },
];

/** Lines of `notation.ts`, all one bar of `seconds`. The words of "drums" are the names of drums. */
export type Phrase = {
  names: Names;
  /**
   * The length of the bar, not of the finished sound, which may ring on after it. More words in a
   * line make each one shorter: six in Guitar's 0.16 s follow each other every 27 ms, as in a
   * strum.
   */
  seconds: number;
  /**
   * Each line divides the bar by its own number of words, so lines that should stay in step need
   * equally many, rests and "-" included.
   */
  lines: Partial<Record<Instrument | 'drums', string>>;
  /**
   * Multiplies the written length of each note; 0.95 if left out. Below 1 it leaves gaps, above 1
   * the notes ring into each other: in Harp a step is 0.9 / 16 = 0.056 s, and a hold of 14 lets
   * each single-step note sound for 0.79 s.
   */
  hold?: number;
};

/**
 * The space left at the end does no harm, since `read_steps` splits at runs of white space. Drum
 * Roll thus has 33 steps, 32 for the snare and one for kick and crash, and its velocity climbs
 * from 60 to 113.
 */
const roll = (drum: Drum, count: number) => `${drum} `.repeat(count);

/**
 * All four lines of Win have 16 words, so a step takes 1.9 / 16 = 0.119 s. The fourth word falls
 * at 0.36 s in each, where trumpet, brass and timpani strike together. Adding a word to one line
 * would shift that line against the others.
 */
export const game_phrases: Phrase[] = [
  {
    names: { zh: '胜利', tw: '勝利', en: 'Win' },
    seconds: 1.9,
    lines: {
      trumpet: 'G4 C5 E5 G5 - E5 F5 - A5 G5+E5 - - - - - -',
      brass: '. . . C4+E4 - . C4+F4 - . C4+G4+C5 - - - - - -',
      glockenspiel: '. . . . . . . . . C6 E6 G6 C7 - - -',
      timpani: 'G2 . . C3 . . F2 . . C3 - - - - - -',
    },
  },
  {
    names: { zh: '失败', tw: '失敗', en: 'Lose' },
    seconds: 2,
    lines: { trombone: 'Bb3 - A3 - Ab3 - G3 - - - - -', tuba: 'Bb2 - A2 - Ab2 - G2 - - - - -' },
    hold: 0.85,
  },
  {
    names: { zh: '答对了', tw: '答對了', en: 'Right Answer' },
    seconds: 0.6,
    lines: { vibraphone: 'E5+G5 G5+C6 - - -', glockenspiel: 'G5 C6 - - -' },
  },
  {
    names: { zh: '魔法', tw: '魔法', en: 'Magic' },
    seconds: 0.7,
    lines: { celesta: 'C5 E5 F#5 G5 B5 C6 E6 F#6 G6 B6 C7 E7', glockenspiel: '. . . G6 . . B6 . . E7 . G7' },
    hold: 5,
  },
];

export const instrument_phrases: Phrase[] = [
  { names: { zh: '门铃', tw: '門鈴', en: 'Doorbell' }, seconds: 1.6, lines: { vibraphone: 'E5 C5 - -' }, hold: 1.3 },
  {
    names: { zh: '钢琴', tw: '鋼琴', en: 'Piano' },
    seconds: 1.5,
    lines: { piano: 'C4 E4 G4 C3+G3+E4+C5 - - - - - -' },
    hold: 1.2,
  },
  {
    names: { zh: '吉他', tw: '吉他', en: 'Guitar' },
    seconds: 0.16,
    lines: { steel_guitar: 'G2 B2 D3 G3 B3 G4' },
    hold: 70,
  },
  {
    names: { zh: '竖琴', tw: '豎琴', en: 'Harp' },
    seconds: 0.9,
    lines: { harp: 'C4 D4 E4 G4 A4 C5 D5 E5 G5 A5 C6 D6 E6 G6 A6 C7' },
    hold: 14,
  },
  {
    names: { zh: '木琴', tw: '木琴', en: 'Xylophone' },
    seconds: 0.9,
    lines: { xylophone: 'C5 D5 E5 F5 G5 A5 B5 C6' },
    hold: 2,
  },
  {
    names: { zh: '打鼓', tw: '打鼓', en: 'Drum Roll' },
    seconds: 1.6,
    lines: { drums: `${roll('snare', 32)} kick+crash` },
  },
];
