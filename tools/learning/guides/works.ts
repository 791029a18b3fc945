import { christmas_tree } from './christmas_tree.ts';
import { fruit_slice } from './fruit_slice.ts';
import { jungle_flight } from './jungle_flight.ts';
import { music_flower } from './music_flower.ts';
import { space_battle } from './space_battle.ts';
import { velmora_dash } from './velmora_dash.ts';

/** In the order of the guides' ids. */
export const guide_works = [fruit_slice, space_battle, jungle_flight, velmora_dash, christmas_tree, music_flower];
