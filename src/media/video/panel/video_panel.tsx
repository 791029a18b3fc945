import './video_panel.css';
import { useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { usePanelSelection } from '#blocks/toolbox/use_panel_selection.ts';
import { CodeBookButton } from '#help_book/code_book_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { useEarlyLeave } from '#ui_kit/inputs/use_early_leave.ts';
import { ExpandFooter, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { upload_video } from '../upload/video_upload.ts';
import { VideoItem } from './video_item.tsx';

/** The project's clip, above the blocks that play it. */
export function VideoPanelComponent() {
  const videos = Object.values(useAppSelector((state) => state.theatre_state.videos));
  const is_uploading = useAppSelector((state) => state.theatre_state.video_is_uploading);
  const { selected_id, select } = usePanelSelection('video');
  const [is_expanded, set_is_expanded] = useState(true);
  const panel = useRef<HTMLDivElement>(null);
  const text = useText();
  useEarlyLeave(panel);

  return (
    <div ref={panel} className="video-panel">
      {/* Never disabled: its click tells why no further clip can be added. */}
      <LegacyButton
        type="dark"
        classnames={class_names('add-video', (is_uploading || videos.length > 0) && 'full')}
        width="100%"
        height={28}
        data_report="视频-添加视频"
        on_click={() => upload_video()}
      >
        <Icon id="#iconicon_add" size={14} />
        {text('video')}
      </LegacyButton>
      <ul hidden={!is_expanded}>
        {videos.map((video) => (
          <VideoItem key={video.id} video={video} is_selected={video.id === selected_id} select={select} />
        ))}
      </ul>
      <ExpandFooter
        label={text('video/video_panel/video_count')}
        has_items={videos.length > 0}
        is_expanded={is_expanded}
        on_expand_btn_click={() => {
          report_click(is_expanded ? '视频-收起视频管理' : '视频-展开视频管理');
          set_is_expanded(!is_expanded);
        }}
      />
      <CodeBookButton blockType="has_sep" />
    </div>
  );
}
