import ai_lab from './en_US/ai_lab.json';
import audio from './en_US/audio.json';
import blockly from './en_US/blockly.json';
import cloud_variables from './en_US/cloud_variables.json';
import default_blocks from './en_US/default_blocks.json';
import default_functions from './en_US/default_functions.json';
import hardware from './en_US/hardware.json';
import midi_painter from './en_US/midi_painter.json';
import painter2 from './en_US/painter2.json';
import runtime_error from './en_US/runtime_error.json';
import tavlon from './en_US/tavlon.json';
import theatre from './en_US/theatre.json';
import velmora_ai from './en_US/velmora_ai.json';
import type { LanguagePack } from './language_pack.ts';

export const en_US: LanguagePack = {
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
