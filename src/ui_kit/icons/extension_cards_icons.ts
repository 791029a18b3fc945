import { inject_sprite } from './inject_sprite.ts';
import sprite from './sprites/extension_cards.svg?raw';

inject_sprite(sprite);
