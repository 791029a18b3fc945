/** What the 5 × 5 lights of a board show. Fields hold it as JSON without any blanks, titles included. */

/** One of the ready images has a title and an index, one's own has neither. */
export type LatticeImage = {
  title: string;
  index: number | '';
  /** 0 or 1 for each light, row by row from the upper left. */
  value: number[];
};

export const SIDE = 5;
const DARK: LatticeImage = { title: '', index: '', value: Array(SIDE * SIDE).fill(0) };

export const write_image = ({ title, index, value }: LatticeImage) =>
  JSON.stringify({ title, index, value }).replace(/\s/g, '');

/** Whatever a stranger's project says, there is an image to draw. */
export function read_image(text: string): LatticeImage {
  try {
    const { title = '', index = '', value } = JSON.parse(text);
    return { title, index, value: DARK.value.map((_, light) => (value[light] === 1 ? 1 : 0)) };
  } catch {
    return DARK;
  }
}

/** The same image with other lights. */
export function set_lights(text: string, light_at: (lit: number, index: number) => number) {
  const image = read_image(text);
  return write_image({ ...image, value: image.value.map(light_at) });
}
