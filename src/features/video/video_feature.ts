import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { add_entries } from '#blocks/engine/fields/add_entries.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { extensions, init_extension_module } from '#document/extensions/extension_loader.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import video from './block_images/video.svg?inline';
import video_head from './block_images/video_head.svg?inline';
import { cancel_video_upload } from './upload/running_upload.ts';
import { video_blocks } from './video_blocks.ts';
import { video_category, video_help } from './video_category.ts';
import { video_effects } from './video_effects.ts';
import { get_project_video } from './video_resources.ts';

const load = () => import('./video_extension.ts');

export function install_video() {
  block_images.add({ BLOCK_VIDEO_ICON: video, BLOCK_VIDEO_HEAD: video_head });
  block_definitions.add(video_blocks);
  categories.add(video_category);
  added_converters.add({ video: async () => (await import('./video_converters.ts')).video_converters });
  flyout_help_texts.add(video_help);
  project_doc_adapter.registerEffects(video_effects, 'video');
  extensions.add({ video: { switches: ['video'], start: async () => (await load()).start_video() } });
  // A clip shows on the stage even while its category is switched off.
  project_hooks.add({ video: { open: () => get_project_video() && init_extension_module('video') } });
  lab_extension_items.add({
    video: {
      image: '#iconshipin',
      report_name: '视频',
      has_data: () => get_project_video() !== undefined,
      before_removal(remove) {
        cancel_video_upload();
        remove();
      },
    },
  });
  flyout_panels.add({
    video_widget: {
      category: 'video',
      shown_by: 'video',
      load: async () => (await load()).VideoPanelComponent,
    },
  });
  add_entries.add({ video: async (take) => (await load()).upload_video(take) });
  dialogs.add({
    video_convert_wechat: { load: async () => (await load()).VideoConvertWechatDialogComponent },
    video_upload: { load: async () => (await load()).VideoUploadDialogComponent },
  });
}
