import { shade } from '../drawing/colours.ts';
import { solid } from '../drawing/shading.ts';
import { at, cos, type Drawing, disc, line, type Point, polar, shape, sin } from '../drawing/shapes.ts';

// The ground is y = 0, and everyone walks to the right.

/** A foot slides back along the ground and swings forward through the air. */
const stride = (phase: number, reach: number, lift: number): Point => [
  reach * cos(phase),
  -lift * Math.max(0, -sin(phase)),
];

/** Highest while the legs pass each other. */
const bob = (phase: number) => -4.5 * Math.abs(sin(phase));

/** From -1 to 1, a little after the bob: for hair, ears, capes and tails. */
export const trail = (phase: number) => sin(2 * phase - 70) * 0.6 + sin(phase) * 0.4;

export function leg(phase: number, hip: Point, colour: string, shoe: string, width = 13): Drawing {
  const [dx, dy] = stride(phase, 17, 13);
  const [x, y] = [hip[0] + dx, dy - 9];
  const toe = dy < -1 ? 22 : -14 * cos(phase);
  return [
    line(`M${hip.join(' ')}Q${(hip[0] + x) / 2 - dy * 0.8} ${(hip[1] + y) / 2} ${x} ${y}`, colour, width),
    at(x, y, solid(shape('M-8 8C-11 -1 -6 -5 1 -5C11 -5 17 1 15 8Z', shoe), 3), width / 13, toe),
  ];
}

export type Biped = {
  sleeves: string;
  hands: string;
  trousers: string;
  shoes: string;
  /** A cape, a tail or long hair. */
  behind?: Drawing;
  /** From the shoulders at y = -80 to the hips at y = -30. */
  torso: Drawing;
  /** Around its own middle. */
  head: Drawing;
  /** Around the hand that holds it out in front. */
  held?: Drawing;
};

export function biped(phase: number, { sleeves, hands, trousers, shoes, behind, torso, head, held }: Biped): Drawing {
  const arm = (x: number, angle: number, sleeve: string, thing?: Drawing) => {
    const [dx, dy] = polar(angle, thing ? 35 : 27);
    return at(x, -66, [
      line(`M0 0Q${dx * 0.3 - 3} ${dy * 0.7 + 2} ${dx} ${dy}`, sleeve, 12),
      thing && at(dx, dy, thing, 1, 20 + 5 * cos(phase)),
      disc(dx, dy, 7.5, hands),
    ]);
  };
  const upper = (content: Drawing) => at(0, bob(phase), content, 1, 2);
  return [
    upper([behind, arm(15, (held ? 108 : 150) + (held ? 6 : 30) * cos(phase), shade(sleeves), held)]),
    leg(phase, [6, -34], shade(trousers), shade(shoes)),
    leg(phase + 180, [-5, -34], trousers, shoes),
    upper([torso, arm(-15, 192 - 42 * cos(phase), sleeves), at(2, -115, head, 1, 3 * cos(2 * phase + 40) - 2)]),
  ];
}

type Quadruped = { fur: string; paws: string; tail: Drawing; body: Drawing; head: Drawing };

/** A trot: the legs move in diagonal pairs. The tail starts at its origin; the body lies around (0, -46). */
export function quadruped(phase: number, { fur, paws, tail, body, head }: Quadruped): Drawing {
  const limb = (x: number, offset: number, is_far: boolean) => {
    const [dx, dy] = stride(phase + offset, 13, 11);
    const tone = (colour: string) => (is_far ? shade(colour) : colour);
    return [
      line(`M${x} -40Q${x + dx * 0.2 - dy * 0.5} -22 ${x + dx} ${dy - 8}`, tone(fur), 15),
      line(`M${x + dx} ${dy - 7.5}h3`, tone(paws), 15),
    ];
  };
  return [
    at(-38, bob(phase) - 54, tail, 1, 13 * sin(phase)),
    limb(-20, 0, true),
    limb(28, 180, true),
    limb(-29, 180, false),
    limb(18, 0, false),
    at(0, bob(phase), [body, at(34, -88, head, 1, 4 * cos(2 * phase + 40))]),
  ];
}
