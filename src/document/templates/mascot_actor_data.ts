import { make_data_url } from '#app/utils/urls.ts';
import velmora from './images/velmora.svg?raw';

/** The sprite that is added when no material can be fetched. */
export const mascot_actor_data = {
  /** In the order of the UI languages: zh, tw, en, fr. */
  name: ['维莫拉', '維莫拉', 'Velmora', 'Velmora'],
  base64: [make_data_url(btoa(velmora), 'image', 'svg')],
};
