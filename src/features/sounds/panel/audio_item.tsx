import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { format_mm_ss } from '#app/utils/texts.ts';
import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { DeleteButton } from '#blocks/toolbox/list_panel/delete_button.tsx';
import { ListItem } from '#blocks/toolbox/list_panel/list_item.tsx';
import { NameInput } from '#blocks/toolbox/list_panel/name_input.tsx';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { take_name } from '#document/naming/take_name.ts';
import { open_document } from '#document/open_document.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { CollMark } from '#features/presence/coll_mark.tsx';
import { RowButton } from '#ui_kit/lists/row_button.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { unique_sound_name } from '../add_sounds.ts';
import type { AudioEntry } from '../audio_state.ts';
import { AudioPlayer } from '../playback/audio_player.ts';
import { whole_seconds } from '../sound_length.ts';
import { AudioLevels } from './audio_levels.tsx';
import { PlayProgress } from './play_progress.tsx';
import { start_preview, stop_preview } from './preview.ts';

type AudioItemProps = {
  sound: AudioEntry;
  /** The number by which blocks know the sound. */
  index: number;
  is_selected: boolean;
  /** Its sliders are open. */
  is_editing: boolean;
  select: (id: string) => void;
  toggle_editing: (id: string) => void;
};

/** A sound of the panel: its name and length, and what can be done with it. */
export function AudioItem({ sound, index, is_selected, is_editing, select, toggle_editing }: AudioItemProps) {
  const { id, name, is_playing, duration = 0 } = sound;
  const text = useText();
  const name_input = useRef<HTMLInputElement>(null);

  const rename = (typed: string, was_clicked: boolean) => {
    const new_name = unique_sound_name(take_name(typed, name), name);
    if (new_name === name) return true;
    if (was_clicked) report_click('声音-双击改名');
    project_doc_ops.audio.set_audio(id, 'name', new_name);
    return true;
  };
  const remove = () => {
    if (is_playing) stop_preview();
    const is_own = !open_document().audio[id]?.cdn_url?.includes(offline_material_folder);
    const remove_now = () => project_doc_ops.audio.remove_audio(id);
    remove_unless_in_use(CollElementType.Audio, id, remove_now, ask_to_remove('audio', sound, is_own));
  };
  return (
    <ListItem
      class_name="audio-item"
      {...{ id, is_selected, is_editing, select, name_input }}
      rename_entry={{ text: 'variable/variable_panel/modify_name', data_report: '声音-右键改名' }}
    >
      {is_playing && !is_editing && <PlayProgress get_progress={() => AudioPlayer.get_progress(id)} />}
      <div className="list-row">
        <span className="audio-number">{index}.</span>
        <NameInput
          ref={name_input}
          label={text('variable/variable_panel/modify_name')}
          name={name}
          is_chosen={is_selected && !is_playing}
          is_open={is_editing}
          on_second_click={() => report_click('声音-修改名称')}
          rename={rename}
        />
        <span className="audio-duration">{format_mm_ss(whole_seconds(duration))}</span>
        <DeleteButton name={name} data_report="声音-删除" remove={remove} />
        <RowButton
          icon={is_playing ? '#iconicon-musicpause' : '#iconicon-play'}
          label={`${text(is_playing ? 'audio/audio_panel/stop' : 'audio/audio_panel/play')}: ${name}`}
          data_report="声音-播放"
          on_click={() => (is_playing ? stop_preview() : start_preview(id))}
        />
        <RowButton
          icon="#iconicon-dropdown"
          label={`${text('sidebar/audio_volume')}, ${text('sidebar/play_back_rate')}: ${name}`}
          class_name="unfold"
          data_report={is_editing ? '声音-收起' : '声音-展开'}
          on_click={() => toggle_editing(id)}
        />
      </div>
      {is_editing && <AudioLevels sound={sound} />}
      <CollMark type={CollElementType.Audio} id={id} />
    </ListItem>
  );
}
