/** What the import reads of a Scratch 3 project. */
import * as z from 'zod';

/** Thousands of these come in a project: a union would make an error for each kind that a value is not. */
const scalar = z.custom<string | number | boolean>((value) => ['string', 'number', 'boolean'].includes(typeof value));
const nullable_number = z.number().nullish();
const id = z.string().nullish();

/** A value written in place: its kind, its text, and of a variable or list the id and the position. */
const primitive = z
  .tuple([z.number(), scalar.nullable(), id, z.number().optional(), z.number().optional()])
  .rest(z.unknown());
const reference = z.union([z.string(), primitive, z.null()]);

const block = z.object({
  opcode: z.string(),
  next: id,
  /** By name: the kind, the block, and the shadow that it covers. */
  inputs: z.record(z.string(), z.tuple([z.number(), reference, reference.optional()]).rest(z.unknown())).optional(),
  /** In projects that come from Scratch 2, the text of a field may be a whole block. */
  fields: z.record(z.string(), z.tuple([z.unknown(), id]).rest(z.unknown())).optional(),
  shadow: z.boolean().optional(),
  topLevel: z.boolean().optional(),
  x: nullable_number,
  y: nullable_number,
  mutation: z
    .object({
      proccode: z.string().optional(),
      argumentids: z.string().optional(),
      argumentnames: z.string().optional(),
      warp: z.unknown().optional(),
    })
    .optional(),
});

const asset = z.object({ assetId: z.string(), dataFormat: z.string(), name: z.string() });
const costume = asset.extend({
  rotationCenterX: z.number().optional(),
  rotationCenterY: z.number().optional(),
  bitmapResolution: z.number().optional(),
});

const target = z.object({
  isStage: z.boolean(),
  name: z.string(),
  layerOrder: z.number().optional(),
  costumes: z.array(costume).default([]),
  sounds: z.array(asset).default([]),
  currentCostume: z.number().optional(),
  x: z.number().optional(),
  y: z.number().optional(),
  size: z.number().optional(),
  direction: z.number().optional(),
  visible: z.boolean().optional(),
  draggable: z.boolean().optional(),
  rotationStyle: z.string().optional(),
  /** By id: the name, the value, and whether it is a cloud variable. */
  variables: z.record(z.string(), z.tuple([scalar, scalar, z.boolean().optional()]).rest(z.unknown())).default({}),
  lists: z.record(z.string(), z.tuple([scalar, z.array(scalar)]).rest(z.unknown())).default({}),
  blocks: z.record(z.string(), z.union([block, primitive])).default({}),
});

const monitor = z.object({
  id: z.string(),
  spriteName: id,
  visible: z.boolean().optional(),
  x: nullable_number,
  y: nullable_number,
  width: nullable_number,
  height: nullable_number,
});

/** Games have hundreds of sprites at most, but a few kilobytes can list a million. */
const MAX_TARGETS = 5000;

const project = z.object({ targets: z.array(target).max(MAX_TARGETS), monitors: z.array(monitor).default([]) });

export type Scalar = z.infer<typeof scalar>;
export type Primitive = z.infer<typeof primitive>;
export type BlockReference = z.infer<typeof reference>;
export type Sb3Block = z.infer<typeof block>;
export type Sb3Asset = z.infer<typeof asset>;
export type Sb3Costume = z.infer<typeof costume>;
export type Sb3Target = z.infer<typeof target>;
export type Sb3Monitor = z.infer<typeof monitor>;
export type Sb3Project = z.infer<typeof project>;

export function parse_sb3_project(json: string): Sb3Project {
  const { data, error } = project.safeParse(JSON.parse(json));
  if (!data) throw new Error('Not a Scratch 3 project', { cause: error.issues[0] });
  if (data.targets.filter(({ isStage }) => isStage).length !== 1) throw new Error('A project has one stage.');
  return data;
}
