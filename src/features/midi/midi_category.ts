import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    midimusic: boolean;
  }
}

export const midi_category: Record<string, Category> = {
  midimusic: {
    report: 'MIDI音乐',
    message: 'midimusic',
    colour: 'SOUND_HUE',
    icon: 'iconmidi',
    flyout: 'MIDIMUSIC',
    shown_by: 'midimusic',
    place: 20,
    help_page: 'rw3o4t',
    place_in_files: 180,
    removal_report: '',
    blocks: [
      ['on_midimusic_play_note', 'on_midimusic_play_columns'],
      ['play_midimusic', 'play_midimusic_till_end'],
      ['stop_midimusic', 'set_midimusic_instrument', 'set_midimusic_speed'],
      ['play_midimusic_column', 'midimusic_column_tag'],
    ],
  },
};

export const midi_help = {
  on_midimusic_play_note: '事件的开端：当音乐播放到指定的音符时触发后续指令',
  on_midimusic_play_columns: '事件的开端：音乐每播放指定的列数，就触发一次后续指令',
  play_midimusic: '播放指定的音乐，同时继续执行后续指令',
  play_midimusic_till_end: '播放指定的音乐，等音乐播放完再继续执行后续指令',
  stop_midimusic: '停止播放指定的音乐',
  set_midimusic_instrument: '将音乐的乐器设为指定的乐器',
  set_midimusic_speed: '将音乐的播放速度设为指定的值',
  play_midimusic_column: '播放音乐中指定的一列或几列音符',
  midimusic_column_tag: '获取音乐中指定一列的音符编号，或者音乐每分钟的节拍数',
};
