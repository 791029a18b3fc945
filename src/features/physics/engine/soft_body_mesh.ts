import { Mesh, PlaneGeometry } from 'pixi.js';
import type { Point } from '#document/project_document.ts';
import { to_stage } from '#stage/actors/placement.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { m_to_px } from './physics_constants.ts';

/** Pixels. */
const CELL = 10;
const MOST_CELLS = 24;
/** How many particles each vertex follows. */
const ANCHORS = 6;

/** `offset` leads from the weighted middle of the anchors to the vertex, in the body at rest. */
type Vertex = { anchors: { index: number; weight: number }[]; offset: Point };

/** Draws an actor's costume in place of its sprite, warped so that it follows the particles of its soft body. */
export class SoftBodyMesh {
  private readonly actor: StageActor;
  private readonly mesh: Mesh<PlaneGeometry>;
  private readonly vertices: Vertex[] = [];

  /** `rest` is where the particles lie in the body at rest: pixels from the pivot, not turned. */
  constructor(actor: StageActor, rest: Point[]) {
    this.actor = actor;
    const { sprite, wrapper, placement } = actor;
    const { width, height } = sprite.texture;
    const count = (size: number) => Math.min(Math.ceil(size / CELL), MOST_CELLS) + 2;
    const geometry = new PlaneGeometry({
      width,
      height,
      verticesX: count(actor.get_width()),
      verticesY: count(actor.get_height()),
    });
    const place = to_stage({ ...placement, x: 0, y: 0, rotation: 0 });
    const { positions } = geometry;
    for (let i = 0; i < positions.length; i += 2) {
      const point = { x: (positions[i] as number) - width / 2, y: (positions[i + 1] as number) - height / 2 };
      this.vertices.push(bind_vertex(place(point), rest));
    }
    this.mesh = new Mesh({ geometry, texture: sprite.texture, eventMode: 'none' });
    this.mesh.onRender = () => {
      this.mesh.alpha = sprite.alpha;
      this.mesh.visible = sprite.visible;
    };
    // Unlike a hidden sprite, a culled one still takes the pointer.
    sprite.culled = true;
    wrapper.addChildAt(this.mesh, 0);
  }

  /** `particles` are in the engine's units; `angle` is how the body as a whole is turned. */
  set_anchors(particles: Point[], angle: number) {
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const { geometry } = this.mesh;
    const { positions } = geometry;
    this.vertices.forEach(({ anchors, offset }, i) => {
      let [x, y] = [0, 0];
      for (const { index, weight } of anchors) {
        const particle = particles[index] as Point;
        x += weight * particle.x;
        y += weight * particle.y;
      }
      positions[2 * i] = m_to_px(x) + offset.x * cos - offset.y * sin;
      positions[2 * i + 1] = m_to_px(y) + offset.x * sin + offset.y * cos;
    });
    geometry.getBuffer('aPosition').update();
  }

  destroy() {
    const { geometry } = this.mesh;
    this.actor.sprite.culled = false;
    this.mesh.destroy();
    geometry.destroy(true);
  }
}

function bind_vertex(point: Point, rest: Point[]): Vertex {
  const nearest: { index: number; distance: number }[] = [];
  rest.forEach(({ x, y }, index) => {
    const distance = (x - point.x) ** 2 + (y - point.y) ** 2;
    if (distance >= (nearest[ANCHORS - 1]?.distance ?? Infinity)) return;
    nearest.splice(nearest.findLastIndex((other) => other.distance <= distance) + 1, 0, { index, distance });
    nearest.splice(ANCHORS);
  });
  const closeness = (distance: number) => 1 / (distance + CELL ** 2);
  const total = nearest.reduce((sum, { distance }) => sum + closeness(distance), 0);
  const anchors = nearest.map(({ index, distance }) => ({ index, weight: closeness(distance) / total }));
  const offset = { ...point };
  for (const { index, weight } of anchors) {
    offset.x -= weight * (rest[index] as Point).x;
    offset.y -= weight * (rest[index] as Point).y;
  }
  return { anchors, offset };
}
