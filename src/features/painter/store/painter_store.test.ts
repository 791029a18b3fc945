import { expect, test } from 'vitest';
import { colorFromHueAndSlider, mixOf } from './colors.ts';
import { deleteFrame, moveFrame, type PainterFrameItem, setFrameList } from './frame_slice.ts';
import { dispatch, getState } from './painter_store.ts';
import { setInitialTavlonHistoryColorList, setTavlonHistoryColor } from './palette_slice.ts';
import { nextZoom } from './paper_slice.ts';

test.each([
  [2, deleteFrame(2), 'aBd'],
  [1, deleteFrame(3), 'aBc'],
  [0, deleteFrame(0), 'Bcd'],
  [1, deleteFrame(4), 'aBcd'],
  [2, moveFrame({ from: 0, to: 3 }), 'bCda'],
  [2, moveFrame({ from: 2, to: 0 }), 'Cabd'],
])('with frame %i current, %j leaves %s', (currentIndex, action, expected) => {
  dispatch(setFrameList({ frames: [...'abcd'].map((id) => ({ id }) as PainterFrameItem), currentIndex }));
  dispatch(action);
  const { frame } = getState();
  expect(frame.list.map(({ id }, index) => (index === frame.currentIndex ? id.toUpperCase() : id)).join('')).toBe(
    expected,
  );
});

test('there are eight recent colours, each once, the newest first', () => {
  dispatch(setInitialTavlonHistoryColorList([...'1234567A'].map((digit) => `#00000${digit}`)));
  for (const color of ['#00000a', '#000009']) dispatch(setTavlonHistoryColor(color));
  expect(
    getState()
      .palette.historyColorList.map((color) => color.at(-1))
      .join(''),
  ).toBe('9a123456');
});

test.each(['#ff0000', '#000000', '#ffffff', '#660000', '#80ffff'])('the sliders find %s again', (color) => {
  expect(colorFromHueAndSlider(mixOf(color))).toBe(color);
});

test.each([
  [100, 80, 150],
  [130, 100, 150],
  [35, 20, 40],
])('from %i per cent the zoom steps to %i and %i', (zoom, out, into) => {
  expect([nextZoom(zoom, -1), nextZoom(zoom, 1)]).toEqual([out, into]);
});
