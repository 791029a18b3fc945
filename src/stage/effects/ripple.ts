import { DisplacementFilter, Sprite, Texture, type Ticker } from 'pixi.js';

/** Pixels after which the waves repeat. */
const SIZE = 256;

let waves: Texture | undefined;

/** An image whose red tells how far each pixel moves to the side, and whose green how far up or down. */
function get_waves(): Texture {
  if (waves) return waves;
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = SIZE;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no canvas to draw waves on.');
  const image = context.createImageData(SIZE, SIZE);
  const wave = (x: number, y: number) => Math.sin((2 * Math.PI * (x + y)) / SIZE);
  for (let y = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++) {
      const sideways = wave(2 * x, 3 * y) + wave(-3 * x, y);
      const upright = wave(3 * x, 2 * y) + wave(x, -4 * y);
      image.data.set([128 + 60 * sideways, 128 + 60 * upright, 0, 255], 4 * (y * SIZE + x));
    }
  }
  context.putImageData(image, 0, 0);
  waves = Texture.from(canvas);
  waves.source.style.addressMode = 'repeat';
  return waves;
}

/** Waves that run through an image. */
export class Ripple extends DisplacementFilter {
  private readonly map: Sprite;
  /** In pixels per sixtieth of a second. */
  speed = 0;

  /** Waves reach beyond the edges of the image by the margin. */
  constructor(margin: number) {
    const map = new Sprite(get_waves());
    super({ sprite: map, padding: margin });
    this.map = map;
  }

  /** The map is on no stage, so that nothing else sets its place. */
  readonly move = ({ deltaTime }: Ticker) => {
    const { worldTransform } = this.map;
    worldTransform.tx = (worldTransform.tx + this.speed * deltaTime) % SIZE;
  };
}
