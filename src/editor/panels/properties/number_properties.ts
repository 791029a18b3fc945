import { to_radians } from '#app/utils/numbers.ts';
import type { TheatreActor, TheatreScene } from '#document/theatre/theatre_records.ts';
import type { StageFacade } from '#stage/facade/stage_facade.ts';
import { normalize_direction, type ParsedNumber, parse_number_input, radians_to_degrees } from './number_input.ts';

export type Placement = Pick<TheatreActor | TheatreScene, 'x' | 'y' | 'scale' | 'rotation'>;

export type NumberProperty = {
  key: keyof Placement;
  /** Message id. */
  label: string;
  unit?: string;
  report: string;
  /** The record's value as the field shows it. */
  show: (value: number) => number;
  /** What is shown, as the record has it. */
  to_record: (shown: number) => number;
  /** Reads what is being typed; nothing when the field does not take it. */
  read_typing: (typed: string) => ParsedNumber | undefined;
  /** Reads what the field held when it was left. */
  read: (text: string) => number;
  /** Shows a value on the stage only. */
  preview: (stage: StageFacade, id: string, value: number) => void;
};

const unchanged = (value: number) => value;
const coordinate = (typed: string) => parse_number_input(typed, { min: -100000, max: 100000 });
const whole = (text: string) => parse_number_input(text).number;
/** Six digits, and a minus before them. */
const has_room = (typed: string) => typed.length <= (typed.startsWith('-') ? 7 : 6);

export const number_properties: NumberProperty[] = [
  {
    key: 'x',
    label: 'properties_panel/input_x',
    report: 'x坐标',
    show: Math.round,
    to_record: unchanged,
    read_typing: coordinate,
    read: whole,
    preview: (stage, id, x) => stage.set_x(id, x),
  },
  {
    key: 'y',
    label: 'properties_panel/input_y',
    report: 'y坐标',
    show: Math.round,
    to_record: unchanged,
    read_typing: coordinate,
    read: whole,
    preview: (stage, id, y) => stage.set_y(id, y),
  },
  {
    key: 'scale',
    label: 'properties_panel/size',
    report: '大小',
    show: Math.round,
    to_record: unchanged,
    read_typing: (typed) => parse_number_input(typed, { allow_minus: false, fallback: 1, min: 1, max: 100000 }),
    // Nobody can find an actor of size 0 again.
    read: (text) => parse_number_input(text, { allow_minus: false, fallback: 1, min: 1 }).number,
    preview: (stage, id, percent) => stage.set_scale(id, percent),
  },
  {
    key: 'rotation',
    label: 'properties_panel/direction',
    unit: '°',
    report: '方向',
    show: (radians) => normalize_direction(radians_to_degrees(radians)),
    to_record: to_radians,
    read_typing: (typed) => (has_room(typed) ? parse_number_input(typed) : undefined),
    read: whole,
    preview: (stage, id, radians) => stage.set_rotation(id, radians),
  },
];
