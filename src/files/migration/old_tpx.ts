import type { AudioRecord, GroupRecord, MidiEntry, Point, Size, TimerRecord } from '#document/project_document.ts';
import { type BlockDataJson, Plyk } from '#plyk';

/** An actor or a scene of any older version. */
export type OldEntity = {
  /** The scripts until version 19. */
  blocksXML?: string;
  /** Images of the scripts, until version 12. */
  xml_image?: unknown;
  /** The scripts from version 20 on. */
  block_data_json?: BlockDataJson;
  /** Style ids, and until version 16 ids of collections of styles. */
  styles?: string[];
  rotation?: number;
  /** Of a scene, until version 21. */
  actors?: string[];
  /** Of a scene, from version 17 on. */
  group_order?: string[];
  /** Of an actor, from version 22 on. */
  scene?: string;
};

type OldResource = { url?: string; base64_url?: string; cdn_url?: string };
type Placed = { position?: Point };
type Records<R> = Record<string, R>;

/** What documents and packages have in common. */
export type OldParts = {
  version: number;
  variables?: Records<Placed>;
  audio?: Records<OldResource & Partial<AudioRecord>>;
  midimusic?: [id: string, piece: MidiEntry][];
  midi_order?: string[];
  toolbox?: Records<unknown>;
  theatre: {
    styles?: Records<OldResource & { rotate_center?: Point; pivot?: Point }>;
    /** Until version 16. */
    style_collections?: Records<{ styles: string[] }>;
    timer?: TimerRecord;
  };
};

export type OldTpx = OldParts &
  Partial<Size> & {
    size?: Size;
    variable_order?: string[];
    audio_order?: string[];
    cloud_variables?: Records<Placed>;
    work_source_label?: number;
    broadcasts?: Records<string[]>;
    theatre: {
      actors: Records<OldEntity>;
      scenes: Records<OldEntity>;
      groups?: Records<GroupRecord>;
      current_entity?: string;
      current_scene?: string;
    };
  };

export type OldTpxp = OldParts & { theatre: { entity: OldEntity } };

const parsed = new WeakMap<OldEntity, Element>();

/** The scripts of an entity as elements. They are read once; the steps until version 19 work on them. */
export function scripts_of(entity: OldEntity): Element {
  const scripts = parsed.get(entity) ?? Plyk.xml.text_to_dom(`<xml>${entity.blocksXML ?? ''}</xml>`);
  parsed.set(entity, scripts);
  return scripts;
}
