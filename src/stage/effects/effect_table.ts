import { ColorMatrixFilter, type Filter, type Ticker } from 'pixi.js';
import { AsciiFilter } from 'pixi-filters/ascii';
import { PixelateFilter } from 'pixi-filters/pixelate';
import { clamp, to_radians } from '#app/utils/numbers.ts';
import type { Point, Size } from '#document/project_document.ts';
import { CentredTwist } from './centred_twist.ts';
import { Ripple } from './ripple.ts';

/** The image that an effect changes. */
type EffectImage = {
  /** As drawn. */
  get_size(): Size;
  /** In pixels from the view's top left. */
  get_place(): Point;
  fills_view: boolean;
  ticker: Ticker;
};

type Effect = {
  /** With this value the image stays as it is. */
  none: number;
  limit(value: number, size: Size): number;
  create(image: EffectImage): { filter: Filter; show(value: number): void; end?(): void };
};

const unlimited = (value: number) => value;
const within = (min: number, max: number) => (value: number) => clamp(value, min, max);
/** The side of a cell, which is no larger than the image. Below a pixel there are none. */
const cell = (value: number, { width, height }: Size) => clamp(value, 0, Math.max(Math.min(width, height), 1));

/** In the order in which they change the image. */
export const effects = {
  /** Degrees on the colour wheel. */
  hue: {
    none: 0,
    limit: unlimited,
    create() {
      const filter = new ColorMatrixFilter();
      return { filter, show: (degrees) => filter.hue(degrees, false) };
    },
  },
  /** 0 is black, 200 white. */
  brightness: {
    none: 100,
    limit: unlimited,
    create() {
      const filter = new ColorMatrixFilter();
      return {
        filter,
        show(value) {
          const more = clamp(value / 100 - 1, -1, 1);
          filter.matrix = [1, 0, 0, 0, more, 0, 1, 0, 0, more, 0, 0, 1, 0, more, 0, 0, 0, 1, 0];
        },
      };
    },
  },
  /** The side of a square of one colour. */
  pixelate: {
    none: 0,
    limit: cell,
    create() {
      const filter = new PixelateFilter();
      return {
        filter,
        show(size) {
          filter.enabled = size >= 1;
          filter.size = size;
        },
      };
    },
  },
  /** How far waves move through the image in a sixtieth of a second. */
  displacement: {
    none: 0,
    limit: within(0, 100),
    create({ ticker, fills_view }) {
      const filter = new Ripple(fills_view ? 0 : 10);
      ticker.add(filter.move);
      return {
        filter,
        show(speed) {
          filter.speed = speed;
        },
        end: () => void ticker.remove(filter.move),
      };
    },
  },
  /** The middle turns by ten degrees for each step. */
  twist: {
    none: 0,
    limit: within(0, 100),
    create({ get_size, get_place }) {
      const filter = new CentredTwist(() => {
        const { width, height } = get_size();
        const radius = Math.hypot(width, height) / 2;
        return { ...get_place(), radius, margin: Math.ceil(radius - Math.min(width, height) / 2) };
      });
      return {
        filter,
        show(value) {
          filter.angle = to_radians(value * 10);
        },
      };
    },
  },
  /** -100 is grey. */
  saturate: {
    none: 0,
    limit: within(-100, 100),
    create() {
      const filter = new ColorMatrixFilter();
      return { filter, show: (value) => filter.saturate(value / 100, false) };
    },
  },
  /** The size of the characters that the image is made of. */
  ascii: {
    none: 0,
    limit: cell,
    create() {
      const filter = new AsciiFilter();
      return {
        filter,
        show(size) {
          filter.enabled = size >= 1;
          filter.size = size;
        },
      };
    },
  },
} satisfies Record<string, Effect>;

export type EffectName = keyof typeof effects;
export const effect_names = Object.keys(effects) as EffectName[];
