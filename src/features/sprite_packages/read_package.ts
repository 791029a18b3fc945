import { is_url } from '#app/utils/urls.ts';
import {
  complete,
  complete_all,
  complete_variables,
  record_defaults as defaults,
  is_record,
  only_records,
} from '#coll';
import { map_values } from '#document/builders/map_values.ts';
import { holds_image } from '#document/entities/style_images.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type {
  ActorRecord,
  AudioRecord,
  MidiEntry,
  StyleRecord,
  TimerRecord,
  VariableRecord,
} from '#document/project_document.ts';
import { get_actor_from_actor_entity } from '#document/theatre/theatre_records.ts';
import { check_tpx } from '#files/load/check_tpx.ts';
import { repair_entity } from '#files/load/complete_theatre.ts';
import { rewrite_legacy_cdn_hosts } from '#files/load/legacy_hosts.ts';
import { LoadError } from '#files/load/load_error.ts';
import { read_pieces } from '#files/load/read_pieces.ts';
import { migrate_tpxp } from '#files/migration/migrate_tpxp.ts';
import type { OldTpxp } from '#files/migration/old_tpx.ts';
import type { MigrationNotice } from '#files/migration/run_steps.ts';

/** A package of the current version with nothing missing. A scene has become an actor. */
export type ReadPackage = {
  theatre: { entity: ActorRecord; styles: Record<string, StyleRecord>; timer: TimerRecord };
  variables: Record<string, VariableRecord>;
  audio: Record<string, AudioRecord>;
  midimusic: [id: string, piece: MidiEntry][];
};

type StoredPackage = Partial<Omit<ReadPackage, 'theatre'>> & { theatre: Partial<ReadPackage['theatre']> };

/** Each version keeps an image under other keys. */
function with_sorted_urls(style: StyleRecord): StyleRecord {
  const urls = [style.base64_url ?? '', style.url, style.cdn_url];
  return { ...style, url: '', base64_url: urls.find(holds_image) ?? '', cdn_url: urls.find(is_url) ?? '' };
}

function complete_package({ theatre, variables, audio, midimusic }: StoredPackage): ReadPackage {
  const styles = map_values(complete_all(theatre.styles ?? {}, defaults.style), with_sorted_urls);
  const stored = repair_entity(styles)(complete({ ...defaults.actor(), id: '' }, theatre.entity));
  const { block_data_json, workspace_offset } = stored;
  const named = Object.entries(only_records(variables ?? {})).filter(([, { name }]) => name);
  return {
    theatre: {
      entity: { ...get_actor_from_actor_entity(stored), block_data_json, workspace_offset },
      styles,
      timer: theatre.timer ?? {},
    },
    variables: complete_variables(Object.fromEntries(named), defaults.variable),
    audio: complete_all(audio ?? {}, defaults.sound),
    midimusic: read_pieces(midimusic).filter(([, piece]) => piece.data?.header),
  };
}

/** Rejects with a `LoadError` for what this editor cannot take. */
export async function check_and_migrate_tpxp(json: unknown, notices: Set<MigrationNotice>): Promise<ReadPackage> {
  const stored = check_tpx(json) as StoredPackage;
  if (!is_record(stored.theatre.entity)) throw new LoadError(LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR);
  try {
    await migrate_tpxp(stored as unknown as OldTpxp, notices);
    return rewrite_legacy_cdn_hosts(complete_package(stored));
  } catch (error) {
    throw new LoadError(LoadErrorCode.UNKNOWN_MIGRATE_ERROR, error);
  }
}
