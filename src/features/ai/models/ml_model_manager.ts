import { v4 as new_id } from 'uuid';
import * as z from 'zod';
import { ai_text } from '../ai_text.ts';

/** A field that cannot be read is as if it were absent. */
const optional = <T extends z.ZodType>(field: T) => field.optional().catch(undefined);

/** JSON has no minus infinity: "no score yet" is saved as null. */
const score = z.number().catch(-Infinity);

const ml_model_record = z.looseObject({
  id: z.string(),
  name: z.string(),
  /** The classifier saves the JSON text of its network, the auto player the JSON itself. */
  network: z.unknown().optional(),

  // The classifier's
  max: optional(z.array(z.number())),
  min: optional(z.array(z.number())),
  /** The labels, by class index. */
  output_value: z.array(z.unknown()).catch([]),
  training_times: z.number().catch(0),
  /** The sizes of the hidden layers. With `update`, the next training builds a new network of them. */
  layer: optional(z.array(z.number())),
  update: optional(z.boolean()),

  // The auto player's
  layer_info: optional(z.object({ input: z.number(), hiddens: z.array(z.number()), output: z.number() })),
  generation_num: optional(z.number()),
  best_generation: optional(z.tuple([z.number(), score])),
  total_iter_num: optional(z.number()),
});

export type MlModelRecord = z.infer<typeof ml_model_record>;

const NOT_OF_AUTO_PLAYER = {
  layer_info: undefined,
  generation_num: undefined,
  best_generation: undefined,
  total_iter_num: undefined,
};

/** The same for all co-editors, whose blocks name it before anybody has stored it. */
const FIRST_MODEL_ID = '5d1c7a0e-3b52-4f86-9c41-7e2a8b6d0f13';

/** The named models that the classifier and the auto player train; the project's key `models`. */
export class MlModelManager {
  private readonly models = new Map<string, MlModelRecord>();

  /** A project without a model gets one to begin with. */
  load(saved: Record<string, unknown>) {
    this.models.clear();
    for (const entry of Object.values(saved)) {
      const { data: record } = ml_model_record.safeParse(entry);
      if (record) this.models.set(record.id, { ...record, update: false });
    }
    if (this.models.size === 0) this.add_model(ai_text('ml_model_dialog/default_name'), FIRST_MODEL_ID);
  }

  get_saved = () => Object.fromEntries(this.models);

  get_model = (id: string) => this.models.get(id);

  has_name = (name: string) => [...this.models.values()].some((model) => model.name === name);

  add_model(name: string, id: string = new_id()) {
    this.models.set(id, { id, name, output_value: [], training_times: 0 });
    return id;
  }

  /** Does nothing for an unknown id. */
  change_model(id: string, changes: Partial<MlModelRecord>) {
    const model = this.models.get(id);
    if (model) this.models.set(id, { ...model, ...changes });
  }

  /** Stores a trained network. What the auto player had noted of the one before goes. */
  set_model(id: string, trained: Partial<MlModelRecord>) {
    this.change_model(id, { ...NOT_OF_AUTO_PLAYER, ...trained });
  }
}

export const ml_model_manager = new MlModelManager();
