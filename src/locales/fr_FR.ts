import ai_lab from './fr_FR/ai_lab.json';
import audio from './fr_FR/audio.json';
import blockly from './fr_FR/blockly.json';
import cloud_variables from './fr_FR/cloud_variables.json';
import default_blocks from './fr_FR/default_blocks.json';
import default_functions from './fr_FR/default_functions.json';
import hardware from './fr_FR/hardware.json';
import midi_painter from './fr_FR/midi_painter.json';
import painter2 from './fr_FR/painter2.json';
import runtime_error from './fr_FR/runtime_error.json';
import tavlon from './fr_FR/tavlon.json';
import theatre from './fr_FR/theatre.json';
import velmora_ai from './fr_FR/velmora_ai.json';
import type { LanguagePack } from './language_pack.ts';

export const fr_FR: LanguagePack = {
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
