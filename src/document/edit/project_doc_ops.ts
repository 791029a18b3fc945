import { actor } from './actor_ops.ts';
import { audio } from './audio_ops.ts';
import { block } from './block_ops.ts';
import { broadcast } from './broadcast_ops.ts';
import { cloud_variable } from './cloud_variable_ops.ts';
import { apply_ops, set } from './doc_ops.ts';
import { group } from './group_ops.ts';
import { midimusic_op } from './midimusic_ops.ts';
import { scene } from './scene_ops.ts';
import { style } from './style_ops.ts';
import { timer } from './timer_ops.ts';
import { toolbox } from './toolbox_ops.ts';
import { user, user_movement_op } from './user_ops.ts';
import { variable } from './variable_ops.ts';
import { video } from './video_ops.ts';

const project = {
  set_project_name(name: string) {
    apply_ops(set(['project_name'], name));
  },
};

/**
 * The one way to change the project. Each operation builds a list of json1 operations from the open document;
 * the document store applies it and brings everything else in line.
 */
export const project_doc_ops = {
  actor,
  scene,
  style,
  group,
  toolbox,
  variable,
  audio,
  midimusic_op,
  cloud_variable,
  video,
  block,
  broadcast,
  timer,
  user,
  project,
  user_movement_op,
};
