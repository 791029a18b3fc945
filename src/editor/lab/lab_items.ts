import type { ToolboxCategoryKey } from '#blocks/toolbox/categories.ts';
import type { ToolboxSwitch } from '#document/project_document.ts';
import arduino_nano from '#features/hardware/images/arduino_nano.svg';
import arduino_uno from '#features/hardware/images/arduino_uno.svg';
import microbit from '#features/hardware/images/microbit.svg';
import weeemake from '#features/hardware/images/weeemake.svg';
import smart_home from './images/smart_home.svg';

export type LabItem = {
  /** The id of an icon ("#…"), or the URL of an image. */
  image: string;
  /** The category whose blocks the preview shows. */
  category?: ToolboxCategoryKey;
  /** Its page in the help book. */
  help_url: string;
  /** What the report of a confirmation calls it. */
  report_name?: string;
  /** What the reports of hovers and clicks call it, where that differs. */
  report_label?: string;
  is_new?: true;
};

const item = (image: string, category: ToolboxCategoryKey, help_url: string, report_name: string): LabItem => ({
  image,
  category,
  help_url,
  report_name,
});

/** By toolbox switch. The UI configuration says which are offered, and in what order. */
export const lab_extension_items: Partial<Record<ToolboxSwitch, LabItem>> = {
  mobile_control: {
    ...item('#iconicn_controler', 'mobile_control', 'vgtufg', 'mobile_control'),
    report_label: '虚拟手柄',
    is_new: true,
  },
  physics2: { ...item('#iconshipin1', 'physics2', 'abehgg', '物理'), is_new: true },
  cloud_variable: item('#iconyunbianliang', 'cloud_variable', 'xecn6w', '云变量'),
  cloud_list: item('#iconyunliebiao', 'cloud_list', 'tag5ip', '云列表'),
  cognitive: item('#iconrenzhiAI', 'cognitive', 'fh2wld', '认知AI'),
  advanced: item('#icongaojigongju', 'advanced', 'kktbkw', '高级工具'),
  fenn: { ...item('#icontihu', 'fenn', 'vwm7f9', '鹈鹕函数'), report_label: '鹈鹕' },
  video: item('#iconshipin', 'video', 'fg81lg', '视频'),
  camera: item('#iconAR', 'camera', 'oupnwx', 'AR'),
  block_ai_game: item('#icongameai', 'ai_game', 'cr4koz', 'GameAI'),
  midimusic: item('#icondianziqin1', 'midimusic', 'rw3o4t', 'midimusic'),
  ai_lab: { ...item('#iconAI20', 'ai_lab', 'cr6yy2', 'AI2.0'), is_new: true },
};

/** By type id, in the order in which they are shown. */
export const lab_hardware_items: Record<string, LabItem> = {
  hardware_arduino_uno: { ...item(arduino_uno, 'arduino', 'is86x5', '硬件-Arduino Uno'), report_label: 'uino' },
  hardware_arduino_nano: { ...item(arduino_nano, 'arduino', 'is86x5', '硬件-Arduino Nano'), report_label: 'nano' },
  hardware_weeemake: { ...item(weeemake, 'weeemake', 'is86x5', '硬件-Weeemake'), report_label: 'weeemake' },
  hardware_microbit: { ...item(microbit, 'microbit', 'is86x5', '硬件-Micro:bit'), report_label: 'microbit' },
  WIDGET_LVMI: { image: smart_home, help_url: 'grzwpx', report_label: 'lvmi' },
};
