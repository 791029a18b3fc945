import type { Point } from '#document/project_document.ts';

/** The gravity of a strength of 1, for each degree of tilt. */
const PER_DEGREE = 0.5;

/** Tells the gravity (y up) whenever the device is tilted, until the returned function is called. */
export function follow_tilt(strength: number, set_gravity: (gravity: Point) => void): () => void {
  const is_portrait = matchMedia('(orientation: portrait)').matches;
  const on_tilt = ({ beta, gamma }: DeviceOrientationEvent) => {
    if (beta === null && gamma === null) return;
    const [right, down] = is_portrait ? [gamma ?? 0, beta ?? 0] : [0 - (beta ?? 0), gamma ?? 0];
    set_gravity({ x: strength * right * PER_DEGREE, y: 0 - strength * down * PER_DEGREE });
  };
  window.addEventListener('deviceorientation', on_tilt);
  return () => window.removeEventListener('deviceorientation', on_tilt);
}
