import { refusal } from '../input.ts';
import type { ServiceContext } from '../service.ts';

/** For what this machine cannot work out, however often it is asked. No answer is made up in its place. */
export const unavailable = () => refusal(501, 'E_NOT_IMPLEMENTED');

/** As `signed_in`, with the code by which an AI service says that nobody is. */
export const signed_in_or =
  (signed_in: ServiceContext['signed_in'], error_code: string): ServiceContext['signed_in'] =>
  (c, next) =>
    signed_in(c, next).catch(() => {
      throw refusal(403, error_code);
    });
