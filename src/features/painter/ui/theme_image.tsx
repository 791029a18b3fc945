import { PALETTE_THEMES } from '../store/colors.ts';

/** The parts of a landscape in cut paper, back to front. */
const LANDSCAPE = [
  'M0 0H182V92H0z',
  'M140 14a15 15 0 1 0 .01 0z',
  'M22 30a7 7 0 0 1 4-13a10 10 0 0 1 19-1a7.5 7.5 0 0 1 4 14z',
  'M0 62L44 38L74 56L106 34L150 60L182 48V92H0z',
  'M0 66Q40 50 90 66T182 62V92H0z',
  'M0 84Q50 68 104 80T182 76V92H0z',
  'M36 80v-8a9 12 0 1 1 3 0v8zM150 85v-6a7 10 0 1 1 3 0v6z',
];

/** For each colour group: which of its colours each part has. */
const COLORING = ['4265301', '1640235', '5263401', '6452103', '2531604', '2341650', '4312560', '0652341', '5643210'];

export function ThemeImage({ index }: { index: number }) {
  return (
    <svg viewBox="0 0 182 92" aria-hidden="true">
      {LANDSCAPE.map((part, at) => (
        <path key={part} d={part} fill={PALETTE_THEMES[index]?.[Number(COLORING[index]?.[at])]} />
      ))}
    </svg>
  );
}
