import { inject_sprite } from './inject_sprite.ts';
import sprite from './sprites/midi_painter.svg?raw';

inject_sprite(sprite);
