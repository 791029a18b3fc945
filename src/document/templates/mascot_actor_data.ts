import velmora from './images/velmora.png?inline';

/** The sprite that is added when no material can be fetched. */
export const mascot_actor_data = {
  /** In the order of the UI languages: zh, tw, en, fr. */
  name: ['维莫拉', '維莫拉', 'Velmora', 'Velmora'],
  base64: [velmora],
};
