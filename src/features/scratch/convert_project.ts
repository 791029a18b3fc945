import { v4 as new_id } from 'uuid';
import { APPLICATION_VERSION, WORK_TYPE } from '#app/config/application.ts';
import { by_id } from '#app/utils/by_id.ts';
import type { AudioRecord } from '#document/project_document.ts';
import type { StoredTpx } from '#files/load/check_tpx.ts';
import { convert_scratch_blocks } from './blocks/convert_scratch_blocks.ts';
import { type ProjectScope, resolve } from './blocks/source_block.ts';
import { type ConvertedFiles, convert_sound, costume_converter, type DrawSvg, file_name_of } from './convert_assets.ts';
import { convert_variables, monitors_by_id } from './convert_variables.ts';
import type { Sb3, Sb3Files } from './read_sb3.ts';
import type { Sb3Target } from './sb3_project.ts';
import { look_up, ROTATION_TYPES, STAGE_SCALE, STAGE_SIZE } from './scratch_values.ts';

/** By file name: a file that several sprites play is one sound. */
function convert_sounds(targets: Sb3Target[], files: Sb3Files, converted: ConvertedFiles) {
  const sounds = new Map<string, AudioRecord>();
  for (const sound of targets.flatMap((target) => target.sounds)) {
    if (sounds.has(file_name_of(sound))) continue;
    const record = convert_sound(sound, files, converted);
    if (record) sounds.set(file_name_of(sound), record);
  }
  return sounds;
}

async function convert_costumes(
  { isStage, costumes, currentCostume = 0 }: Sb3Target,
  convert_costume: ReturnType<typeof costume_converter>,
) {
  const converted = await Promise.all(costumes.map((costume) => convert_costume(costume, isStage)));
  const styles = converted.filter((style) => style !== undefined);
  return { styles, current_style_id: (converted[currentCostume] ?? styles[0])?.id ?? '' };
}

const uses_timer = ({ blocks }: Sb3Target) =>
  Object.keys(blocks).some((id) => {
    const { opcode = '', fields } = resolve(blocks, id) ?? {};
    return ['sensing_timer', 'sensing_resettimer'].includes(opcode) || fields?.WHENGREATERTHANMENU?.[0] === 'TIMER';
  });

const placement = ({ x = 0, y = 0, size = 100, direction = 90, ...sprite }: Sb3Target) => ({
  x: STAGE_SCALE * x,
  y: STAGE_SCALE * y,
  scale: size,
  rotation: ((direction - 90) / 180) * Math.PI,
  rotation_type: look_up(ROTATION_TYPES, sprite.rotationStyle ?? '') ?? 0,
  draggable: sprite.draggable ?? false,
  visible: sprite.visible ?? true,
});

/** Scratch takes scripts of 5 MB, about half as many. */
const MOST_BLOCKS = 60_000;

/** A document of version 15, whose scripts are XML: loading migrates and completes it. */
export type ConvertedSb3 = {
  tpx: StoredTpx;
  files: ConvertedFiles;
  /** A costume or a sound is missing in the archive, or cannot be used. */
  has_losses: boolean;
  /** Sprites that have lost blocks, because they have too many. */
  cut_off: string[];
};

export async function convert_project(
  { project, files }: Sb3,
  project_name: string,
  draw_svg: DrawSvg,
): Promise<ConvertedSb3> {
  const targets = project.targets.toSorted((a, b) => (a.layerOrder ?? 0) - (b.layerOrder ?? 0));
  const converted: ConvertedFiles = new Map();
  const sounds = convert_sounds(targets, files, converted);
  const convert_costume = costume_converter(files, converted, draw_svg);
  const monitors = monitors_by_id(project.monitors);
  const parts = await Promise.all(
    targets.map(async (target) => {
      const id = new_id();
      const variables = convert_variables(target, id, monitors);
      return { target, id, variables, ...(await convert_costumes(target, convert_costume)) };
    }),
  );
  const stages = parts.filter(({ target }) => target.isStage);
  const sprites = parts.filter(({ target }) => !target.isStage);
  const globals = stages.flatMap(({ variables }) => variables);
  const all_variables = parts.flatMap(({ variables }) => variables);
  const cloud_variables = globals.flatMap(({ kind, record }) => (kind === 'cloud' ? [record] : []));

  const scope: ProjectScope = {
    actor_ids: new Map(sprites.map(({ target, id }) => [target.name, id])),
    procedure_names: new Map(),
    toolbox: cloud_variables.length > 0 ? { cloud_variable: true } : {},
    room: { blocks: MOST_BLOCKS },
  };
  const cut_off = new Set<string>();
  const entity = ({ target, id, variables, styles, current_style_id }: (typeof parts)[number]) => ({
    id,
    name: target.name,
    styles: styles.map((style) => style.id),
    current_style_id,
    blocksXML: convert_scratch_blocks(target.blocks, {
      ...scope,
      is_stage: target.isStage,
      variables: [...variables, ...globals],
      on_full: () => cut_off.add(target.name),
      has_timer_script: target.isStage && targets.some(uses_timer),
      style_ids: new Map(styles.map((style) => [style.name, style.id])),
      sound_ids: new Map(target.sounds.map((sound) => [sound.name, sounds.get(file_name_of(sound))?.id])),
    }),
  });
  const actor_ids = sprites.map(({ id }) => id);
  const scenes = stages.map((stage) => ({ ...entity(stage), screen_name: stage.target.name, actors: actor_ids }));
  const actors = sprites.map((sprite) => ({ ...entity(sprite), ...placement(sprite.target) }));

  const tpx = {
    version: 15,
    application_version: APPLICATION_VERSION,
    work_type: WORK_TYPE,
    type: 1,
    project_name,
    ...STAGE_SIZE,
    is_partial: false,
    theatre: {
      scenes_order: scenes.map(({ id }) => id),
      scenes: by_id(scenes),
      actors: by_id(actors),
      styles: by_id(parts.flatMap(({ styles }) => styles)),
      videos: {},
    },
    variables: by_id(all_variables.flatMap(({ kind, record }) => (kind === 'cloud' ? [] : [record]))),
    cloud_variables: by_id(cloud_variables),
    audio: by_id([...sounds.values()]),
    toolbox: scope.toolbox,
  };
  const has_losses = parts.some(
    ({ target, styles }) =>
      styles.length < target.costumes.length || target.sounds.some((sound) => !sounds.has(file_name_of(sound))),
  );
  return { tpx: tpx as unknown as StoredTpx, files: converted, has_losses, cut_off: [...cut_off] };
}
