/** Where the things in a flyout stand: one below the other, or side by side where one says that the next follows it. */

export type FlyoutPiece = {
  width: number;
  height: number;
  align: 'left' | 'center' | 'right';
  /** The next piece stands in the same row. */
  inline: boolean;
  margin_right: number;
  /** Distance from its row to the next one. */
  gap: number;
  /** Distance from the top of the flyout, for a piece that stands outside the rows. */
  fixed_top?: number;
};

type FlyoutRoom = { left: number; right: number; top: number };

type FlyoutRows = { places: [x: number, y: number][]; height: number };

export function lay_out_flyout(pieces: FlyoutPiece[], room: FlyoutRoom): FlyoutRows {
  const places = new Map<FlyoutPiece, [x: number, y: number]>();
  let y = room.top;
  let lowest_fixed = 0;
  let row: FlyoutPiece[] = [];
  const end_row = () => {
    const height = Math.max(0, ...row.map((piece) => piece.height));
    const lefts = place_in_row(row, room);
    for (const [index, piece] of row.entries()) places.set(piece, [lefts[index] ?? 0, y + (height - piece.height) / 2]);
    y += height + (row.at(-1)?.gap ?? 0);
    row = [];
  };
  for (const piece of pieces) {
    if (piece.fixed_top !== undefined) {
      places.set(piece, [place_in_row([piece], room)[0] ?? 0, piece.fixed_top]);
      lowest_fixed = Math.max(lowest_fixed, piece.fixed_top + piece.height);
      continue;
    }
    row.push(piece);
    if (!piece.inline) end_row();
  }
  end_row();
  return { places: pieces.map((piece) => places.get(piece) ?? [0, 0]), height: Math.max(y, lowest_fixed) };
}

/** The left edges. Pieces at the right keep their order and end at the flyout's right margin. */
function place_in_row(row: FlyoutPiece[], { left, right }: FlyoutRoom): number[] {
  const space = (piece: FlyoutPiece) => piece.width + piece.margin_right;
  let next_left = left;
  let next_right = right - row.reduce((sum, piece) => sum + (piece.align === 'right' ? space(piece) : 0), 0);
  return row.map((piece) => {
    if (piece.align === 'center') return (left + right - piece.width) / 2;
    const x = piece.align === 'right' ? next_right : next_left;
    if (piece.align === 'right') next_right += space(piece);
    else next_left += space(piece);
    return x;
  });
}
