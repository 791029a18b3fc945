import { open_document } from './open_document.ts';

type Entities = { actors: Record<string, unknown> };

/** The map of the theatre that holds an entity: "scenes" for every id that is no actor's. */
export const get_entity_kind = (id: string, theatre: Entities = open_document().theatre): 'actors' | 'scenes' =>
  theatre.actors[id] ? 'actors' : 'scenes';
