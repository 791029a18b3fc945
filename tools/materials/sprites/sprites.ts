import { BURSTS } from './bursts.ts';
import { EMOJI_CHARACTERS } from './emoji_characters.ts';
import { emoji_sprite } from './emoji_sprite.ts';
import { FOOD, SCENERY, STILL_EFFECTS, TOYS_AND_TOOLS, TREASURES, VEHICLES } from './emoji_things.ts';
import { FLYERS_AND_SWIMMERS } from './flyers_and_swimmers.ts';
import { GAME_PIECES } from './game_pieces.ts';
import { BUTTONS, DISPLAYS } from './interface.ts';
import { LAND_ANIMALS } from './land_animals.ts';
import { LOOPING_EFFECTS } from './looping_effects.ts';
import { PEOPLE } from './people.ts';
import { PLATFORMS } from './platforms.ts';
import { OWN_VEHICLES } from './vehicles.ts';
import { VELMORA } from './velmora.ts';

/** By the library's filters, in the order in which it shows them. */
export const SPRITES = {
  CHARACTER: [...VELMORA, ...PEOPLE, ...LAND_ANIMALS, ...FLYERS_AND_SWIMMERS, ...EMOJI_CHARACTERS.map(emoji_sprite)],
  INTERFACE: [...BUTTONS, ...DISPLAYS],
  ITEM: [
    ...GAME_PIECES,
    ...PLATFORMS,
    ...OWN_VEHICLES,
    ...[...TREASURES, ...VEHICLES, ...FOOD, ...TOYS_AND_TOOLS, ...SCENERY].map(emoji_sprite),
  ],
  EFFECT: [...BURSTS, ...LOOPING_EFFECTS, ...STILL_EFFECTS.map(emoji_sprite)],
};
