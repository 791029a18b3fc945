import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { DeleteButton } from '#blocks/toolbox/list_panel/delete_button.tsx';
import { ListItem } from '#blocks/toolbox/list_panel/list_item.tsx';
import { NameInput } from '#blocks/toolbox/list_panel/name_input.tsx';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { take_name } from '#document/naming/take_name.ts';
import type { VideoEntry } from '#document/project_document.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { CollMark } from '#features/presence/coll_mark.tsx';
import { RowButton } from '#ui_kit/lists/row_button.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

type VideoItemProps = { video: VideoEntry; is_selected: boolean; select: (id: string) => void };

export function VideoItem({ video, is_selected, select }: VideoItemProps) {
  const { id, name, visible } = video;
  const is_converted = video.sound_url || video.img_array || video.json_array;
  const text = useText();
  const name_input = useRef<HTMLInputElement>(null);

  const rename = (typed: string, was_clicked: boolean) => {
    const new_name = take_name(typed, name);
    if (new_name === name) return true;
    if (was_clicked) report_click('视频-修改名称');
    project_doc_ops.video.set_video_props(id, { name: new_name });
    return true;
  };
  const remove = () => {
    const remove_now = () => project_doc_ops.video.remove_video(id);
    remove_unless_in_use(CollElementType.Video, id, remove_now, ask_to_remove('video', video, true));
  };
  return (
    <ListItem {...{ id, is_selected, select, name_input }} rename_entry={{ text: 'video/video_panel/modify_name' }}>
      <div className="list-row">
        <Icon id={is_converted ? '#iconicon_shipinzhuanhua1' : '#iconicon_shipin2'} size={24} />
        <NameInput
          ref={name_input}
          label={text('video/video_panel/modify_name')}
          name={name}
          is_chosen={is_selected}
          rename={rename}
        />
        <DeleteButton name={name} data_report="视频-删除" remove={remove} />
        <RowButton
          icon={visible ? '#iconxianshi1' : '#iconyincang1'}
          label={`${text(visible ? 'video/video_panel/hide' : 'video/video_panel/show')}: ${name}`}
          data_report={visible ? '视频-隐藏' : '视频-显示'}
          on_click={() => project_doc_ops.video.set_video_visible(id, !visible)}
        />
      </div>
      <CollMark type={CollElementType.Video} id={id} />
    </ListItem>
  );
}
