/** Numbers that are also set with a dial or a slider, by the block that they stand in. */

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

const colours = (light: string, dark: string, pointer: string): SliderColours => ({
  scroll_light_style: light,
  scroll_dark_style: dark,
  scroll_pointer_style: pointer,
});

const red = colours('#FFE4E4', '#FF838B', '#E04852');
const pink = colours('#FEE3FF', '#F2A8F4', '#E76CEA');
const violet = colours('#EAE0FF', '#B897FD', '#A073FF');
export const default_slider_colours = red;

const slider = (min_value: number, max_value: number, left: string, right: string, colour = red): Slider => ({
  min_value,
  max_value,
  text_left: `controller/${left}`,
  text_right: `controller/${right}`,
  ...colour,
});

const physics_face = 'linear-gradient(90deg, #C63E3B 12%, #EA6A30 91%)';

/** Blocks with a dial, and its colours. */
export const angle_table_style: Record<string, string> = {
  self_point_towards: 'linear-gradient(90deg, #F46767 12%, #FF9749 91%)',
  set_gravity: physics_face,
  set_velocity: physics_face,
  set_force: physics_face,
  physics2_set_gravity: physics_face,
  physics2_set_speed: physics_face,
  physics2_set_force: physics_face,
  physics2_set_force_in_time: physics_face,
};

export const sliders: Record<string, Slider> = {
  self_set_friction: slider(0, 1, 'small', 'large'),
  self_set_restitution: slider(0, 1, 'no_effect', 'bounce'),
  physics2_set_resilience: slider(0, 1, 'weak', 'strong'),
  physics2_set_roughness: slider(0, 1, 'smooth', 'rough'),
  physics2_set_flexibility: slider(1, 100, 'little_soft', 'super_soft'),
};

/** Where the range depends on a menu of the block: its field, and the sliders by its value. */
export const sliders_by_choice: Record<string, { field: string; sliders: Record<string, Slider> }> = {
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
};
