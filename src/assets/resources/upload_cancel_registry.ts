import { v4 as new_id } from 'uuid';

/** How everybody recognises a cancelled request. */
export const CANCEL_MESSAGE = 'cancel request';

type Kind = 'audio' | undefined;
type Source = { kind: Kind; controller: AbortController };

const sources = new Map<string, Source>();

/** Lets the uploads that carry the signal be cancelled until the source is removed. */
export function create_cancel_source(kind?: string) {
  const id = new_id();
  const controller = new AbortController();
  sources.set(id, { kind: kind === 'audio' ? kind : undefined, controller });
  return { id, signal: controller.signal };
}

export const remove_cancel_source = (id: string) => void sources.delete(id);

/** Cancels the uploads of sounds, all uploads, or without a kind those of everything but sounds. */
export function cancel_requests(kind?: 'audio' | 'all') {
  for (const [id, source] of sources) {
    if (kind !== 'all' && source.kind !== kind) continue;
    source.controller.abort();
    sources.delete(id);
  }
}
