/** What the import reads of a Scratch 3 project. */
import { Ajv } from 'ajv';

export type Scalar = string | number | boolean;

/** A value written in place: its kind, its text, and of a variable or list the id and the position. */
export type Primitive = [kind: number, text: Scalar | null, id?: string | null, x?: number, y?: number];
export type BlockReference = string | Primitive | null;

export type Sb3Block = {
  opcode: string;
  next?: string | null;
  inputs?: Record<string, [kind: number, block: BlockReference, covered_shadow?: BlockReference]>;
  /** In projects that come from Scratch 2, the text of a field may be a whole block. */
  fields?: Record<string, [text: unknown, id?: string | null]>;
  shadow?: boolean;
  topLevel?: boolean;
  x?: number | null;
  y?: number | null;
  mutation?: { proccode?: string; argumentids?: string; argumentnames?: string; warp?: unknown };
};

export type Sb3Asset = { assetId: string; dataFormat: string; name: string };
export type Sb3Costume = Sb3Asset & { rotationCenterX?: number; rotationCenterY?: number; bitmapResolution?: number };

export type Sb3Target = {
  isStage: boolean;
  name: string;
  layerOrder?: number;
  costumes: Sb3Costume[];
  sounds: Sb3Asset[];
  currentCostume?: number;
  x?: number;
  y?: number;
  size?: number;
  direction?: number;
  visible?: boolean;
  draggable?: boolean;
  rotationStyle?: string;
  variables: Record<string, [name: Scalar, value: Scalar, is_cloud?: boolean]>;
  lists: Record<string, [name: Scalar, items: Scalar[]]>;
  blocks: Record<string, Sb3Block | Primitive>;
};

export type Sb3Monitor = {
  id: string;
  spriteName?: string | null;
  visible?: boolean;
} & Partial<Record<'x' | 'y' | 'width' | 'height', number | null>>;

export type Sb3Project = { targets: Sb3Target[]; monitors: Sb3Monitor[] };

const text = { type: 'string' };
const number = { type: 'number' };
const flag = { type: 'boolean' };
const scalar = { type: ['string', 'number', 'boolean'] };
const nullable = ({ type }: { type: string | string[] }) => ({ type: [type, 'null'].flat() });
const record = (required: string[], properties: object) => ({ type: 'object', required, properties });
const list_of = (items: object) => ({ type: 'array', items, default: [] });
const map_of = (additionalProperties: object) => ({ type: 'object', additionalProperties, default: {} });
const tuple = (minItems: number, ...items: object[]) => ({ type: 'array', minItems, items });

const primitive = tuple(2, number, nullable(scalar), nullable(text), number, number);
const reference = { anyOf: [nullable(text), primitive] };
const block = record(['opcode'], {
  opcode: text,
  next: nullable(text),
  inputs: { type: 'object', additionalProperties: tuple(2, number, reference, reference) },
  fields: { type: 'object', additionalProperties: tuple(1, {}, nullable(text)) },
  shadow: flag,
  topLevel: flag,
  x: nullable(number),
  y: nullable(number),
  mutation: record([], { proccode: text, argumentids: text, argumentnames: text }),
});
const asset = (more = {}) =>
  record(['assetId', 'dataFormat', 'name'], { assetId: text, dataFormat: text, name: text, ...more });
const target = record(['isStage', 'name'], {
  isStage: flag,
  name: text,
  layerOrder: number,
  costumes: list_of(asset({ rotationCenterX: number, rotationCenterY: number, bitmapResolution: number })),
  sounds: list_of(asset()),
  currentCostume: number,
  x: number,
  y: number,
  size: number,
  direction: number,
  visible: flag,
  draggable: flag,
  rotationStyle: text,
  variables: map_of(tuple(2, scalar, scalar, flag)),
  lists: map_of(tuple(2, scalar, { type: 'array', items: scalar })),
  blocks: map_of({ anyOf: [block, primitive] }),
});
const monitor = record(['id'], {
  id: text,
  spriteName: nullable(text),
  visible: flag,
  x: nullable(number),
  y: nullable(number),
  width: nullable(number),
  height: nullable(number),
});

const ajv = new Ajv({ useDefaults: true, allowUnionTypes: true, strictTuples: false });
const is_project = ajv.compile<Sb3Project>(
  record(['targets'], { targets: { type: 'array', items: target }, monitors: list_of(monitor) }),
);

export function parse_sb3_project(json: string): Sb3Project {
  const project: unknown = JSON.parse(json);
  if (!is_project(project)) throw new Error(`Not a Scratch 3 project: ${ajv.errorsText(is_project.errors)}`);
  if (project.targets.filter(({ isStage }) => isStage).length !== 1) throw new Error('A project has one stage.');
  return project;
}
