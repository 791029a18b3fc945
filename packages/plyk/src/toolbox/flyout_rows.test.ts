import { expect, test } from 'vitest';
import { type FlyoutPiece, lay_out_flyout } from './flyout_rows.ts';

const piece = (width: number, height: number, more: Partial<FlyoutPiece> = {}): FlyoutPiece => ({
  width,
  height,
  align: 'left',
  inline: false,
  margin_right: 0,
  gap: 10,
  ...more,
});

test('rows stand below one another; what is inline shares one, from the left, in the middle and from the right', () => {
  const right = { align: 'right', inline: true } as const;
  const { places, height } = lay_out_flyout(
    [
      piece(100, 40, { gap: 50 }),
      piece(60, 20, { inline: true, margin_right: 5 }),
      piece(10, 30, { inline: true }),
      piece(20, 10, right),
      piece(20, 10, { ...right, inline: false }),
      piece(100, 40, { align: 'center', fixed_top: 300 }),
      piece(100, 40, { align: 'center' }),
    ],
    { left: 10, right: 210, top: 12 },
  );
  expect(places).toEqual([
    [10, 12],
    [10, 107],
    [75, 102],
    [170, 112],
    [190, 112],
    [60, 300],
    [60, 142],
  ]);
  expect(height).toBe(340);
});
