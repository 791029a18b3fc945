type Place = [x: number, y: number];

/** Where a block is set down that has lost its place in what lies at `place`, in workspace units. */
export const beside = ([x, y]: Place): Place => [x + 40, y + 40];
