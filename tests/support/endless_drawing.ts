const repeated = (_: unknown, level: number) => `<g id="g${level + 1}">${`<use href="#g${level}"/>`.repeat(10)}</g>`;

/** An SVG whose copies of copies would keep every browser busy for good. */
export const endless_drawing = `<svg xmlns="http://www.w3.org/2000/svg"><path id="g0" d="M0 0h9v9z"/>
  ${Array.from({ length: 12 }, repeated).join('')}</svg>`;
