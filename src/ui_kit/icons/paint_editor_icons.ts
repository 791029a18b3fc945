import { inject_sprite } from './inject_sprite.ts';
import sprite from './sprites/paint_editor.svg?raw';

inject_sprite(sprite);
