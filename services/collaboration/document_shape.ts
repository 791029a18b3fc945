import { z } from 'zod';
import type { BlockDataJson } from '#plyk';

const is_object = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** Records never change, they are replaced: each is checked once, however many edits follow. */
function once(schema: z.ZodType) {
  const known = new WeakSet<object>();
  return (value: unknown) => {
    if (!is_object(value)) return false;
    const is_valid = known.has(value) || schema.safeParse(value).success;
    if (is_valid) known.add(value);
    return is_valid;
  };
}

function record<Shape extends z.ZodRawShape>(shape: Shape) {
  const schema = z.looseObject(shape);
  return z.custom<z.infer<typeof schema>>(once(schema));
}

const by_id = <T extends z.ZodType>(value: T) => z.record(z.string(), value);
/** The same for a thousand blocks, of which an edit changes one: `z.record` would copy them all each time. */
function blocks_by_id<T extends z.ZodType>(schema: T) {
  const is_valid = once(schema);
  return z.custom<Record<string, z.infer<T>>>((value) => is_object(value) && Object.values(value).every(is_valid));
}
const ids = z.array(z.string());
/** What panels show: an object there would end them. */
const text = z.union([z.string(), z.number(), z.boolean()]);
const label = text.nullish();
const point = z.looseObject({ x: z.number().nullable(), y: z.number().nullable() });

const block = z.looseObject({
  type: z.string(),
  location: z.array(z.number().nullable()).length(2),
  shadows: by_id(label),
  fields: by_id(label),
  field_constraints: by_id(z.unknown()),
  field_extra_attr: by_id(z.unknown()),
  mutation: z.string(),
  comment: label,
});
const scripts = z.custom<BlockDataJson>(
  once(
    z.looseObject({
      blocks: blocks_by_id(block),
      connections: by_id(by_id(z.looseObject({ type: z.string() }))),
      comments: by_id(record({ text: label })),
    }),
  ),
);
const entity = { name: label, styles: ids, current_style_id: z.string(), block_data_json: scripts };
const named = record({ name: label });
/** The stage cannot show one without a name. */
const variable = record({ name: text });
const sound = record({ name: text, url: z.string().optional() });

/** What an editor cannot open a project without. Documents of any version have it. */
const project = z.looseObject({
  project_name: label,
  size: z.looseObject({ width: z.number(), height: z.number() }),
  theatre: z.looseObject({
    scenes: by_id(record({ ...entity, screen_name: label, actors: ids, group_order: ids })),
    scenes_order: ids,
    actors: by_id(record({ ...entity, scene: z.string() })),
    groups: by_id(record({ name: label, actors: ids, scene: z.string() })),
    styles: by_id(record({ name: label, url: z.string(), pivot: point, rotate_center: point })),
    videos: by_id(named),
  }),
  variables: by_id(variable),
  variable_order: ids,
  cloud_variables: by_id(variable),
  audio: by_id(sound),
  audio_order: ids,
  midimusic: z.array(z.tuple([z.string(), named])),
  midi_order: ids,
  broadcasts: by_id(ids),
});

export type SharedProject = z.infer<typeof project>;

/** Gives the document when every editor can open it, and throws otherwise. It stays the same object. */
export function check_project(doc: unknown): SharedProject {
  const { error } = project.safeParse(doc);
  if (error) throw new Error(`The document would be damaged at ${error.issues[0]?.path.join('.')}`);
  const { scenes, scenes_order } = (doc as SharedProject).theatre;
  // It is what an editor shows first.
  if (!Object.hasOwn(scenes, scenes_order[0] ?? '')) throw new Error('The document would have no first scene.');
  return doc as SharedProject;
}
