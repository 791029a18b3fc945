import { zValidator } from '@hono/zod-validator';
import { HTTPException } from 'hono/http-exception';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { z } from 'zod';

/** Throw it to answer with an error: `throw refusal(404, '40204002')`. */
export const refusal = (status: ContentfulStatusCode, error_code: string) =>
  new HTTPException(status, { res: Response.json({ error_code }, { status }) });

export const bad_input = () => refusal(422, 'E_INVALID_INPUT');

const checked =
  <Target extends 'json' | 'query' | 'param'>(target: Target) =>
  <Shape extends z.ZodRawShape>(shape: Shape) =>
    zValidator(target, z.object(shape), ({ success }) => {
      if (!success) throw bad_input();
    });

/** Middleware that answers 422 unless the request has this shape. The route reads it with `c.req.valid('json')`. */
export const json = checked('json');
export const query = checked('query');

/** The query of a paged list. */
export const paging = { offset: z.coerce.number().int().min(0), limit: z.coerce.number().int().min(1).max(100) };
