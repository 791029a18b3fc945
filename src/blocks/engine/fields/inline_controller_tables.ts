import { create_registry } from '#app/registry.ts';

type SliderColours = {
  /** Right of the handle, left of it, and the handle itself. */
  scroll_light_style: string;
  scroll_dark_style: string;
  scroll_pointer_style: string;
};

export type Slider = SliderColours & {
  min_value: number;
  max_value: number;
  /** Message ids of what the ends mean. */
  text_left: string;
  text_right: string;
};

/** The background of the dial's face. */
export type Dial = { angle_table_style: string };

/** Where the range depends on a menu of the block: its field, and the sliders by its value. */
export type SlidersByChoice = { field: string; sliders: Record<string, Slider> };

/** Numbers that are also set with a dial or a slider, by the block that they stand in. */
export const inline_controllers = create_registry<Dial | Slider | SlidersByChoice>('inline controller');

const colours = (light: string, dark: string, pointer: string): SliderColours => ({
  scroll_light_style: light,
  scroll_dark_style: dark,
  scroll_pointer_style: pointer,
});

export const default_slider_colours = colours('#FFE4E4', '#FF838B', '#E04852');
const pink = colours('#FEE3FF', '#F2A8F4', '#E76CEA');
const violet = colours('#EAE0FF', '#B897FD', '#A073FF');

export const slider = (
  min_value: number,
  max_value: number,
  left: string,
  right: string,
  colour = default_slider_colours,
): Slider => ({
  min_value,
  max_value,
  text_left: `controller/${left}`,
  text_right: `controller/${right}`,
  ...colour,
});

inline_controllers.add({
  self_point_towards: { angle_table_style: 'linear-gradient(90deg, #F46767 12%, #FF9749 91%)' },
  self_set_effect_2: {
    field: 'scope',
    sliders: {
      '1': slider(0, 100, 'no_effect', 'transparent', pink),
      '2': slider(0, 200, 'dark', 'bright', pink),
      '4': slider(0, 100, 'no_effect', 'ripple', pink),
      '5': slider(0, 100, 'no_effect', 'distort', pink),
      '6': slider(0, 100, 'no_effect', 'black', pink),
    },
  },
  set_volume_or_rate_2: {
    field: 'audio_key',
    sliders: {
      volume: slider(0, 100, 'down', 'up', violet),
      rate: slider(5, 400, 'slow', 'fast', violet),
    },
  },
});
