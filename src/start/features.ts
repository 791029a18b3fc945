import { install_about } from '#about/about_feature.ts';
import { install_backpack } from '#assets/backpack/backpack_feature.ts';
import { install_materials } from '#assets/materials/materials_feature.ts';
import { install_block_images } from '#block_images/block_images_feature.ts';
import { install_block_search } from '#block_search/block_search_feature.tsx';
import { install_toolbox } from '#blocks/toolbox/toolbox_feature.ts';
import { install_cloud } from '#cloud/cloud_feature.ts';
import { install_cloud_variables } from '#cloud_variables/cloud_variables_feature.ts';
import { install_code_view } from '#code_view/code_view_feature.ts';
import { register_doc_effects } from '#document/effects/register_doc_effects.ts';
import { install_editor } from '#editor/editor_feature.tsx';
import { install_files } from '#files/files_feature.ts';
import { install_hardware } from '#hardware/hardware_feature.ts';
import { install_midi } from '#media/midi/midi_feature.ts';
import { install_sounds } from '#media/sounds/sounds_feature.ts';
import { install_video } from '#media/video/video_feature.ts';
import { install_painter } from '#painter/painter_feature.ts';
import { install_physics } from '#physics/physics_feature.ts';
import { install_realtime } from '#realtime/realtime_feature.ts';
import { install_speech } from '#speech/speech_feature.ts';
import { install_teaching_modes } from '#teaching_modes/teaching_modes_feature.ts';

/** One line for each feature. Their hooks run, and their overlays lie, in this order. */
export function install_features() {
  register_doc_effects();
  install_toolbox();
  install_files();
  install_editor();
  install_block_search();
  install_block_images();
  install_code_view();
  install_teaching_modes();
  install_about();
  install_sounds();
  install_midi();
  install_video();
  install_painter();
  install_physics();
  install_cloud();
  install_materials();
  install_cloud_variables();
  install_backpack();
  install_realtime();
  install_hardware();
  install_speech();
}
