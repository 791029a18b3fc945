/** Properties of actors, in the units that Scratch scripts count in. */
import { STAGE_SCALE } from '../scratch_values.ts';
import { arithmetic, block, holding, number, type Socket, type Written } from './block_xml.ts';

export const times = (value: Socket, factor: number) => holding(arithmetic(value, 'MULTIPLY', number(factor)));
export const doubled = (length: Socket) => times(length, STAGE_SCALE);
export const halved = (length: Written) => arithmetic(holding(length), 'DIVIDE', number(STAGE_SCALE));
export const negated = (value: Socket) => holding(arithmetic(number(0), 'MINUS', value));

/** Scratch counts clockwise from the top, the stage counterclockwise from the right. */
export const turned = (angle: Socket) => arithmetic(number(90), 'MINUS', angle);

/** The same the other way, and above -180 up to 180, as scripts ask for less than 0 to know what looks left. */
function scratch_direction(angle: Written) {
  const from_below = holding(arithmetic(holding(angle), 'ADD', number(90)));
  return arithmetic(
    number(180),
    'MINUS',
    holding(block('math_modulo', { DIVIDEND: from_below, DIVISOR: number(360) })),
  );
}

export const property = (sprite: string, attribute: string) => block('get_2', { sprite, attribute });

export const properties = {
  'x position': (sprite: string) => halved(property(sprite, '0')),
  'y position': (sprite: string) => halved(property(sprite, '1')),
  'costume #': (sprite: string) => property(sprite, '2'),
  direction: (sprite: string) => scratch_direction(property(sprite, '3')),
  'costume name': (sprite: string) => property(sprite, '4'),
  size: (sprite: string) => property(sprite, '5'),
};
