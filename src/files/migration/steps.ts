/** What the steps of documents and of packages have in common. Each changes what it is given. */
import { v4 as new_id } from 'uuid';
import { get_intl } from '#app/i18n/intl.ts';
import { is_data_url, normalize_uri } from '#app/utils/urls.ts';
import type { Point, Size, TimerRecord } from '#document/project_document.ts';
import { rename_in_block_json } from '#document/references/block_data_references.ts';
import { StageType, stage_type_of_size } from '#document/stage_size.ts';
import { default_toolbox_show_state } from '#document/templates/toolbox_defaults.ts';
import { Plyk } from '#plyk';
import { read_pieces } from '../load/read_pieces.ts';
import { element, field } from './block_elements.ts';
import { apply_message_names, rename_messages } from './message_names.ts';
import { name_called_functions } from './old_procedures.ts';
import { type OldEntity, type OldParts, scripts_of } from './old_tpx.ts';
import { upgrade_value_inputs } from './value_inputs.ts';

/** Blocks of different entities could have the same id. */
export function renew_repeated_ids(entities: OldEntity[]) {
  const seen = new Set<string>();
  for (const entity of entities) {
    for (const block of scripts_of(entity).querySelectorAll('block, shadow')) {
      const id = block.getAttribute('id') ?? '';
      if (seen.has(id)) block.setAttribute('id', Plyk.utils.gen_uid());
      else if (id) seen.add(id);
    }
  }
}

function normalized(url: string) {
  try {
    return normalize_uri(url);
  } catch {
    return url; // It holds a "%" that escapes nothing.
  }
}

/** A URL could be data or a place in the network; now each has its own field. */
export function split_urls({ theatre, audio }: OldParts) {
  for (const resource of [...Object.values(theatre.styles ?? {}), ...Object.values(audio ?? {})]) {
    const { url = '', base64_url = '' } = resource;
    const data = [base64_url, url].find(is_data_url);
    resource.base64_url = data ?? '';
    resource.cdn_url = data ? '' : normalized(url);
    delete resource.url;
  }
}

/** Tells whether messages had to be renamed. */
export function upgrade_inputs_and_messages(entities: OldEntity[]): boolean {
  const messages = new Set<string>();
  for (const entity of entities) upgrade_value_inputs(scripts_of(entity), messages);
  const renamed = rename_messages(messages, get_intl().formatMessage({ id: 'broadcast/name' }));
  if (renamed.size > 0) for (const entity of entities) apply_message_names(scripts_of(entity), renamed);
  return renamed.size > 0;
}

/** A collection of styles becomes the styles that it held, also those of collections inside it. */
export function expand_style_collections(entities: OldEntity[], { theatre }: OldParts) {
  const collections = theatre.style_collections ?? {};
  const expand = (ids: string[], around: string[] = []): string[] =>
    ids.flatMap((id) => {
      const collection = collections[id];
      if (!collection) return [id];
      return around.includes(id) ? [] : expand(collection.styles, [...around, id]);
    });
  for (const entity of entities) entity.styles = expand(entity.styles ?? []);
  delete theatre.style_collections;
}

export const uses_timer = (entities: OldEntity[]) =>
  entities.some((entity) => scripts_of(entity).querySelector('block[type=get_timer], block[type=reset_timer]'));

/** From the upper left corner of the stage. */
const timer_places: Record<StageType, Point> = {
  [StageType.Vertical]: { x: 474, y: 42 },
  [StageType.Landscape_4_3]: { x: 814, y: 86 },
  [StageType.Landscape_16_9]: { x: 1108, y: 64 },
};

/** The timer ran by itself and could not be seen: now it has a place on the stage and a script that starts it unseen. */
export function add_timer(entity: OldEntity, size: Size): TimerRecord {
  const shown = () => ({ id: Plyk.utils.gen_uid(), inline: 'true', visible: 'visible' });
  const start = element('block', { type: 'set_timer_state', ...shown() }, field('actions', 'start'));
  const hide = element(
    'block',
    { type: 'show_hide_timer', ...shown() },
    field('state', 'hide'),
    element('next', {}, start),
  );
  scripts_of(entity).append(
    element('block', { type: 'start_on_click', ...shown(), x: '-24', y: '354' }, element('next', {}, hide)),
  );
  return { position: timer_places[stage_type_of_size(size)], scale: 1 };
}

export function scripts_to_block_data(entity: OldEntity) {
  const scripts = scripts_of(entity);
  name_called_functions(scripts);
  entity.block_data_json = Plyk.json.workspace_dom_to_json(scripts);
  delete entity.blocksXML;
}

/** Places were counted from the upper left corner downwards, now from the middle upwards. */
export function move_origin_to_centre(placed: { position?: Point }[], { width, height }: Size) {
  for (const record of placed) {
    if (!record.position) continue;
    const { x, y } = record.position;
    record.position = { x: x - width / 2, y: height / 2 - y };
  }
}

export function turn_other_way(entities: OldEntity[]) {
  for (const entity of entities) if (entity.rotation) entity.rotation = -entity.rotation;
}

/** Pieces of music had ids that two projects could share. */
export function renew_midi_ids(entities: OldEntity[], parts: OldParts) {
  if (!parts.midimusic) return;
  const pieces = read_pieces(parts.midimusic);
  const renewed = new Map(pieces.map(([id]) => [id, new_id()]));
  const renew = (id: string) => renewed.get(id) ?? id;
  parts.midimusic = pieces.map(([id, piece]) => [renew(id), { ...piece, id: renew(id) }]);
  parts.midi_order = (parts.midi_order ?? [...renewed.keys()]).map(renew);
  for (const { block_data_json } of entities) {
    for (const [old_id, id] of renewed) rename_in_block_json(block_data_json, old_id, id, 'midimusic');
  }
}

export function complete_toolbox(parts: OldParts) {
  parts.toolbox = { ...default_toolbox_show_state(), ...parts.toolbox };
}
