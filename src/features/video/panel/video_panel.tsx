import './video_panel.css';
import { useAppSelector } from '#app/store/app_store.ts';
import { AddButton, ListPanel } from '#blocks/toolbox/list_panel/list_panel.tsx';
import { usePanelSelection } from '#blocks/toolbox/list_panel/use_panel_selection.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { useText } from '#ui_kit/use_text.ts';
import { upload_video } from '../upload/video_upload.ts';
import { VideoItem } from './video_item.tsx';

/** The project's clip, above the blocks that play it. */
export function VideoPanelComponent() {
  const videos = Object.values(useAppSelector((state) => state.theatre_state.videos));
  const is_uploading = useAppSelector((state) => state.theatre_state.video_is_uploading);
  const { selected_id, select } = usePanelSelection('video');
  const text = useText();

  // Never disabled: its click tells why no further clip can be added.
  const add_button = (
    <AddButton
      classnames={class_names('add-video', (is_uploading || videos.length > 0) && 'full')}
      data_report="视频-添加视频"
      on_click={() => upload_video()}
    >
      {text('video')}
    </AddButton>
  );
  return (
    <ListPanel
      header={add_button}
      label={text('video/video_panel/video_count')}
      has_items={videos.length > 0}
      reports={{ collapse: '视频-收起视频管理', expand: '视频-展开视频管理' }}
    >
      <ul>
        {videos.map((video) => (
          <VideoItem key={video.id} video={video} is_selected={video.id === selected_id} select={select} />
        ))}
      </ul>
    </ListPanel>
  );
}
