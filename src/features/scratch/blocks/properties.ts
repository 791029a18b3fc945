/** Properties of actors, in the units that Scratch scripts count in. */
import { STAGE_SCALE } from '../scratch_values.ts';
import { arithmetic, block, holding, number, type Socket, type Written } from './block_xml.ts';

export const doubled = (length: Socket) => holding(arithmetic(length, 'MULTIPLY', number(STAGE_SCALE)));
export const halved = (length: Written) => arithmetic(holding(length), 'DIVIDE', number(STAGE_SCALE));
export const negated = (value: Socket) => holding(arithmetic(number(0), 'MINUS', value));

/** Scratch counts clockwise from the top, the stage counterclockwise from the right. It works in both ways. */
export const turned = (angle: Socket) => arithmetic(number(90), 'MINUS', angle);

export const property = (sprite: string, attribute: string) => block('get_2', { sprite, attribute });

export const properties = {
  'x position': (sprite: string) => halved(property(sprite, '0')),
  'y position': (sprite: string) => halved(property(sprite, '1')),
  'costume #': (sprite: string) => property(sprite, '2'),
  direction: (sprite: string) => turned(holding(property(sprite, '3'))),
  'costume name': (sprite: string) => property(sprite, '4'),
  size: (sprite: string) => property(sprite, '5'),
};
