import { except } from 'hono/combine';
import { z } from 'zod';
import { json } from '../input.ts';
import { is_from_here } from '../port.ts';
import type { Service } from '../service.ts';
import { synthesize } from './system_voice.ts';
import { signed_in_or, unavailable } from './vendor_errors.ts';

/** Characters; the rest of a longer text is not spoken. */
const MAX_TEXT = 1024;

/** Speaks with a voice of the system. Recognition and translation need the maker's servers. */
export const speech: Service = ({ app, signed_in }) => {
  const refuse = () => {
    throw unavailable();
  };
  app.post(
    '/public-api/baidu-openapi/text2audio',
    // The voice belongs to whoever sits at this computer, with an account or without.
    except((c) => is_from_here(c.env.incoming.socket), signed_in_or(signed_in, '40000003')),
    json({ tex: z.string().min(1) }),
    async (c) => {
      const wav = await synthesize(c.req.valid('json').tex.slice(0, MAX_TEXT)).catch(refuse);
      return c.json({ audioUrl: `data:audio/wav;base64,${wav.toString('base64')}` });
    },
  );
  // Signing in would not help, so nobody is asked to.
  app.post('/public-api/baidu-openapi/tts/asr', refuse);
  app.post('/tavlon/work/translate', refuse);
};
