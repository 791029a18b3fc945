import { z } from 'zod';

const by_id = <Value extends z.ZodType>(value: Value) =>
  z.record(z.string(), value).transform((record) => new Map(Object.entries(record)));

const entity = z.object({
  id: z.string(),
  name: z.string(),
  styles: z.array(z.string()),
  /** The images of its stage and of its scripts. */
  preview: z.string().optional(),
  xml_image: z.string().optional(),
  /** Where each script begins in that image, and where one may be divided, in px from the top. */
  xml_image_layout: z
    .object({
      width: z.number(),
      height: z.number(),
      starts: z.array(z.number()),
      breaks: z.array(z.number()).default([]),
    })
    .optional(),
});

/** What the page shows of the document that the editor uploads. */
export const plan_document = z.object({
  project_name: z.string(),
  user_name: z.string().optional(),
  preview_url: z.string(),
  language: z.string(),
  stage_type: z.string(),
  scenes_order: z.array(z.string()),
  scenes: by_id(entity.extend({ screen_name: z.string() })),
  actors: by_id(entity.extend({ scene: z.string(), x: z.number(), y: z.number() })),
  styles: by_id(z.object({ name: z.string(), url: z.string().optional() })),
  variable: by_id(z.object({ name: z.string(), value: z.unknown().optional() })),
  videos: by_id(z.object({ name: z.string() })),
});

export type Plan = z.infer<typeof plan_document>;
export type PlanEntity = z.infer<typeof entity>;
