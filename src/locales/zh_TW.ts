import type { LanguagePack } from './language_pack.ts';
import ai_lab from './zh_TW/ai_lab.json';
import audio from './zh_TW/audio.json';
import blockly from './zh_TW/blockly.json';
import cloud_variables from './zh_TW/cloud_variables.json';
import default_blocks from './zh_TW/default_blocks.json';
import default_functions from './zh_TW/default_functions.json';
import hardware from './zh_TW/hardware.json';
import midi_painter from './zh_TW/midi_painter.json';
import painter2 from './zh_TW/painter2.json';
import runtime_error from './zh_TW/runtime_error.json';
import tavlon from './zh_TW/tavlon.json';
import theatre from './zh_TW/theatre.json';
import velmora_ai from './zh_TW/velmora_ai.json';

export const zh_TW: LanguagePack = {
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
