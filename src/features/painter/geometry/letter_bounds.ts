/** A line of a text as the drawing library lays it out. Only a text of several styles has more than one piece. */
export type TextLine = {
  y: number;
  pieces: { content: string; font: string; tracking: string; x: number; y: number }[];
};

let context: OffscreenCanvasRenderingContext2D | null = null;

/** Around the ink of all letters, which may lie far beyond their lines. */
export function measureLetters(lines: TextLine[]) {
  context ??= new OffscreenCanvas(1, 1).getContext('2d');
  const around = { left: 0, top: 0, right: 0, bottom: 0 };
  if (!context) return around;
  for (const line of lines) {
    for (const { content, font, tracking, x, y } of line.pieces) {
      context.font = font;
      context.letterSpacing = tracking;
      const ink = context.measureText(content);
      around.left = Math.min(around.left, x - ink.actualBoundingBoxLeft);
      around.right = Math.max(around.right, x + ink.actualBoundingBoxRight);
      around.top = Math.min(around.top, line.y + y - ink.actualBoundingBoxAscent);
      around.bottom = Math.max(around.bottom, line.y + y + ink.actualBoundingBoxDescent);
    }
  }
  return around;
}
