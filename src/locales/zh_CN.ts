import type { LanguagePack } from './language_pack.ts';
import ai_lab from './zh_CN/ai_lab.json';
import audio from './zh_CN/audio.json';
import blockly from './zh_CN/blockly.json';
import cloud_variables from './zh_CN/cloud_variables.json';
import default_blocks from './zh_CN/default_blocks.json';
import default_functions from './zh_CN/default_functions.json';
import hardware from './zh_CN/hardware.json';
import midi_painter from './zh_CN/midi_painter.json';
import painter2 from './zh_CN/painter2.json';
import runtime_error from './zh_CN/runtime_error.json';
import tavlon from './zh_CN/tavlon.json';
import theatre from './zh_CN/theatre.json';
import velmora_ai from './zh_CN/velmora_ai.json';

export const zh_CN: LanguagePack = {
  ai_lab,
  audio,
  cloud_variables,
  velmora_ai,
  default_blocks,
  default_functions,
  hardware,
  midi_painter,
  painter2,
  theatre,
  runtime_error,
  blockly,
  tavlon,
};
