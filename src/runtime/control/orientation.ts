/** In degrees: `beta` from front to back, `gamma` from left to right. */
type Orientation = { beta: number; gamma: number };

let orientation: Partial<Orientation> = {};

/** The device has been tilted; kept from run to run. */
export function set_orientation_info(info: Orientation) {
  orientation = info;
}

export const get_orientation_info = () => orientation;
