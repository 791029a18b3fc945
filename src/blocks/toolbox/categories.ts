import type { ToolboxSwitch } from '#document/project_document.ts';

/** Blocks that stand together; `online_only` ones need the maker's services. */
export type BlockGroup = { types: string[]; online_only?: true };

export type Category = {
  /** What reports call it. */
  report: string;
  /** Keys of its name and its colour. */
  message: string;
  colour: string;
  /** Symbol of the editor's icons. */
  icon: string;
  /** By this kind the engine asks for the content of the flyout; a kind that nobody answers for shows the blocks here. */
  flyout?: string;
  is_board?: true;
  /** The project's switch that turns an extension on. */
  shown_by?: ToolboxSwitch;
  /** Only older projects use it: its blocks run, but the toolbox offers them no more. */
  is_retired?: true;
  /** Its name in saved orders, where that is not its key. */
  saved_as?: string;
  blocks: (string[] | BlockGroup)[];
  /** For the scripts of scenes, where they differ. */
  scene_blocks?: (string[] | BlockGroup)[];
  /** The maker's services do the work. */
  online_only?: true;
  /** Scenes cannot do it: they show the category grey, with a word why. */
  not_in_scenes?: true;
};

const online = (...types: string[]): BlockGroup => ({ types, online_only: true });

/** Every category by its key, as they stand in the toolbox from top to bottom. */
export const categories = {
  events: {
    report: '事件',
    message: 'events',
    colour: 'EVENTS_HUE',
    icon: 'iconicon_shijian1',
    saved_as: 'event',
    blocks: [
      ['start_on_click', 'sprite_on_tap', 'on_swipe', 'on_keydown', 'when'],
      ['stop', 'terminate', 'restart'],
      ['self_listen', 'self_broadcast', 'self_broadcast_and_wait'],
      ['on_running_group_activated', 'switch_to_screen', 'set_scene_transition'],
      [
        'start_as_a_mirror',
        'mirror',
        'dispose_clone',
        'get_current_clone_index',
        'get_clone_num',
        'get_clone_index_property',
      ],
    ],
  },
  control: {
    report: '控制',
    message: 'control',
    colour: 'CONTROL_HUE',
    icon: 'iconicon_kongzhi',
    blocks: [
      ['repeat_forever', 'repeat_n_times', 'repeat_forever_until', 'break'],
      ['controls_if_1', 'controls_if'],
      ['wait', 'wait_until'],
      ['clone'],
    ],
  },
  actions: {
    report: '动作',
    message: 'actions',
    colour: 'ACTIONS_HUE',
    icon: 'iconicon_dongzuo',
    saved_as: 'action',
    blocks: [
      ['self_go_forward', 'self_rotate', 'self_rotate_around', 'self_shake', 'self_bounce_off_edge'],
      ['self_point_towards', 'self_face_to'],
      ['self_move_to', 'self_move_specify'],
      ['self_set_position', 'self_change_coordinate', 'self_glide_to', 'self_glide_coordinate'],
      ['self_set_draggable', 'self_set_rotation_type', 'self_set_role_camp'],
    ],
    scene_blocks: [
      ['self_go_forward', 'self_rotate', 'self_shake'],
      ['self_point_towards', 'self_face_to'],
      ['self_move_to', 'self_move_specify'],
      ['self_set_position', 'self_change_coordinate', 'self_glide_to', 'self_glide_coordinate'],
      ['self_set_rotation_type'],
    ],
  },
  appearance: {
    report: '外观',
    message: 'appearance',
    colour: 'APPEARANCE_HUE',
    icon: 'iconicon_waiguan',
    blocks: [
      ['set_costume', 'self_prev_next_style'],
      ['self_appear', 'self_disappear', 'self_gradually_show_hide', 'set_entity_show_hide'],
      ['create_stage_dialog', 'self_dialog_wait', 'self_dialog'],
      ['self_ask', 'get_answer', 'ask_and_choose', 'get_choice_or_index'],
      online('translate', 'translate_result'),
      ['set_scale', 'self_change_scale_2', 'set_width_height_scale', 'add_width_height_scale_2'],
      ['self_set_effect_2', 'self_change_effect_3', 'self_clear_effects'],
      ['set_theatre_layer', 'self_flip'],
    ],
    scene_blocks: [
      ['set_costume', 'self_prev_next_style'],
      ['self_appear', 'self_disappear', 'self_gradually_show_hide', 'set_entity_show_hide'],
      ['create_stage_dialog'],
      online('translate', 'translate_result'),
      ['self_set_effect_2', 'self_change_effect_3', 'self_clear_effects'],
      ['self_flip'],
    ],
  },
  sound: {
    report: '声音',
    message: 'sound',
    colour: 'SOUND_HUE',
    icon: 'iconicon_shengyin',
    saved_as: 'audio',
    blocks: [
      ['play_audio_2', 'play_audio_and_wait_2'],
      ['set_volume_or_rate_2', 'change_volume_or_rate_2'],
      ['stop_audio_2'],
      online('play_words_audio', 'play_words_audio_wait'),
      online('voice_recognition', 'self_ask_listen', 'get_voice_answer'),
      online('self_ask_record', 'play_ask_record'),
    ],
  },
  pen: {
    report: '画笔',
    message: 'pen',
    colour: 'PEN_HUE',
    icon: 'iconicon_huabi',
    blocks: [
      ['self_pen_down', 'self_pen_up', 'clear_drawing'],
      ['self_set_pen_size', 'self_change_pen_size_2'],
      ['self_set_pen_color', 'self_set_pen_color_property', 'self_change_pen_color_property_2'],
      ['image_stamp', 'stamp'],
      ['set_fill_style', 'set_pen_path', 'set_layer_with_pen'],
    ],
    not_in_scenes: true,
  },
  sensing: {
    report: '侦测',
    message: 'sensing',
    colour: 'SENSING_HUE',
    icon: 'iconicon_zhence',
    blocks: [
      ['mouse_down', 'check_key', 'bump', 'bump_into_color', 'self_out_of_boundary', 'check_screen'],
      ['get_3', 'self_distance_to', 'get_orientation', 'get_mouse_info', 'get_stage_info'],
      ['get_time', 'set_timer_state', 'get_timer', 'show_hide_timer'],
      ['enable_voice_detection', 'get_voice_volume'],
    ],
  },
  operators: {
    report: '运算',
    message: 'operators',
    colour: 'LOGIC_HUE',
    icon: 'iconicon_yunsuan',
    saved_as: 'operator',
    blocks: [
      ['shadow_number', 'math_arithmetic', 'random'],
      ['math_number_property', 'divisible_by', 'logic_operation'],
      ['calculate', 'math_single', 'math_modulo', 'math_trig', 'math_round'],
      ['logic_compare', 'logic_boolean', 'logic_negate'],
      [
        'shadow_text',
        'convert_type',
        'text_join',
        'text_length',
        'text_select_changeable',
        'text_contain',
        'text_split',
      ],
    ],
  },
  variable: {
    report: '变量',
    message: 'category_variable',
    colour: 'VARIABLES_HUE',
    icon: 'iconicon_bianliang',
    blocks: [['variables_get', 'variables_set', 'change_variable', 'show_hide_variable']],
  },
  list: {
    report: '列表',
    message: 'category_list',
    colour: 'VARIABLES_HUE',
    icon: 'iconicon_liebiao',
    blocks: [
      ['lists_get', 'lists_append', 'lists_insert_value', 'lists_delete', 'lists_replace', 'lists_copy'],
      ['lists_get_value', 'lists_length', 'lists_index_of', 'lists_is_exist', 'show_hide_list'],
    ],
  },
  procedure: {
    report: '函数',
    message: 'procedures',
    colour: 'PROCEDURES_HUE',
    icon: 'iconicon_hanshu',
    flyout: 'PROCEDURE',
    blocks: [],
  },
  mobile_control: {
    report: '虚拟手柄',
    message: 'mobile_control',
    colour: 'SENSING_HUE',
    icon: 'iconicon_shoujishoubing',
    flyout: 'MOBILE_CONTROL',
    shown_by: 'mobile_control',
    online_only: true,
    blocks: [
      ['on_mobile_slide', 'on_mobile_slope', 'on_mobile_click_btn', 'on_mobile_shake'],
      ['get_mobile_slope_value', 'get_mobile_rocker_value', 'mobile_vibrate'],
    ],
  },
  midimusic: {
    report: 'MIDI音乐',
    message: 'midimusic',
    colour: 'SOUND_HUE',
    icon: 'iconmidi',
    flyout: 'MIDIMUSIC',
    shown_by: 'midimusic',
    blocks: [
      ['on_midimusic_play_note', 'on_midimusic_play_columns'],
      ['play_midimusic', 'play_midimusic_till_end'],
      ['stop_midimusic', 'set_midimusic_instrument', 'set_midimusic_speed'],
      ['play_midimusic_column', 'midimusic_column_tag'],
    ],
  },
  physics2: {
    report: '物理',
    message: 'physics',
    colour: 'PHYSICS_HUE',
    icon: 'iconicon_wuli',
    flyout: 'PHYSICS',
    shown_by: 'physics2',
    blocks: [
      ['physics2_set_gravity', 'physics2_set_boundary', 'physics2_enable_force'],
      [
        'physics2_set_actor_as',
        'physics2_forbid_bump_with',
        'physics2_allow_rotate',
        'physics2_set_resilience',
        'physics2_set_roughness',
      ],
      ['physics2_set_speed', 'physics2_get_property'],
      [
        'physics2_set_mass',
        'physics2_set_texture',
        'physics2_set_flexibility',
        'physics2_set_force',
        'physics2_set_force_in_time',
      ],
    ],
    not_in_scenes: true,
  },
  physics: {
    report: '物理',
    message: 'physics',
    colour: 'PHYSICS_HUE',
    icon: 'iconicon_wuli',
    flyout: 'PHYSICS',
    shown_by: 'physics',
    is_retired: true,
    blocks: [
      ['self_enable_physics', 'self_disable_physics', 'set_actor_as', 'allow_rotate'],
      ['set_gravity', 'set_gravity_by_orientation', 'self_set_boundary'],
      [
        'self_set_mass',
        'self_set_density',
        'self_set_friction',
        'self_set_restitution',
        'self_texture',
        'get_physics_property',
      ],
      ['set_velocity', 'set_velocity_by_vector', 'set_force', 'set_force_by_vector'],
    ],
    not_in_scenes: true,
  },
  cloud_variable: {
    report: '云变量',
    message: 'cloud_variable',
    colour: 'CLOUD_HUE',
    icon: 'iconicon_yunbianliang',
    flyout: 'CLOUD_VARIABLE',
    shown_by: 'cloud_variable',
    online_only: true,
    blocks: [
      ['cloud_variables_get', 'cloud_variables_set', 'change_cloud_variable', 'show_hide_cloud_variable'],
      ['show_ranking', 'hide_ranking', 'is_ranking_show_hide'],
      ['username_get', 'user_id_get', 'connected_users_get'],
    ],
  },
  cloud_list: {
    report: '云列表',
    message: 'cloud_list',
    colour: 'CLOUD_HUE',
    icon: 'iconicon_yunliebiao',
    flyout: 'CLOUD_LIST',
    shown_by: 'cloud_list',
    online_only: true,
    blocks: [
      ['cloud_lists_append', 'cloud_lists_insert_value', 'cloud_lists_delete', 'cloud_lists_replace'],
      [
        'cloud_lists_get_value',
        'cloud_lists_length',
        'cloud_lists_index_of',
        'cloud_lists_is_exist',
        'show_hide_cloud_list',
      ],
    ],
  },
  advanced: {
    report: '工具',
    message: 'advanced',
    colour: 'ADVANCED_HUE',
    icon: 'iconicon_gongju',
    flyout: 'ADVANCED',
    shown_by: 'advanced',
    blocks: [['warp'], ['get_running_device', 'check_running_device']],
  },
  ai_lab: {
    report: '分类AI',
    message: 'ai_lab',
    colour: 'AI_HUE',
    icon: 'iconicon_ai',
    flyout: 'AILAB',
    shown_by: 'ai_lab',
    blocks: [],
  },
  ai_game: {
    report: 'GAMEAI',
    message: 'ai_game',
    colour: 'AI_HUE',
    icon: 'iconGAMEAI',
    flyout: 'AIGAME',
    shown_by: 'block_ai_game',
    blocks: [
      ['auto_player_on_ai_ready', 'auto_player_run_game_ai', 'auto_player_actor_die', 'auto_player_actor_is_dead'],
      [
        'auto_player_init_new_model',
        'auto_player_use_model_supervised',
        'auto_player_use_model_unsupervised',
        'auto_player_train_save_restart',
      ],
      [
        'auto_player_set_feature',
        'auto_player_set_action',
        'auto_player_make_decision',
        'auto_player_record_features_for_action',
        'auto_player_record_score_and_delete_actor',
      ],
    ],
    not_in_scenes: true,
  },
  cognitive: {
    report: '认知',
    message: 'cognitive',
    colour: 'AI_COGNITIVE_HUE',
    icon: 'iconicon_tihu',
    flyout: 'COGNITIVE',
    shown_by: 'cognitive',
    online_only: true,
    blocks: [
      ['capture_or_upload_face_pic', 'get_face_age'],
      ['get_emotion_result', 'get_emotion'],
      ['get_face_shape_result', 'get_face_shape'],
      ['get_gender', 'get_glasses'],
    ],
  },
  camera: {
    report: 'AR',
    message: 'camera',
    colour: 'CAMERA_HUE',
    icon: 'iconicon_VR',
    flyout: 'CAMERA',
    shown_by: 'camera',
    blocks: [
      ['set_camera_status', 'set_camera_opcity', 'get_camera_data'],
      online('turn_on_the_qrcode_camera', 'display_recognition_result', 'get_recognition_result'),
    ],
  },
  video: {
    report: '视频',
    message: 'video',
    colour: 'VIDEO_HUE',
    icon: 'iconicon_shipin',
    flyout: 'VIDEO',
    shown_by: 'video',
    online_only: true,
    blocks: [['play_video', 'play_video_until_end', 'continue_pause_video', 'show_hide_video']],
  },
  fenn: {
    report: '鹈鹕',
    message: 'fenn_toolbox',
    colour: 'PROCEDURES_HUE',
    icon: 'iconicon_tihu1',
    flyout: 'FENN',
    shown_by: 'fenn',
    online_only: true,
    blocks: [['fenn_block_set', 'fenn_block_get']],
  },
  arduino: {
    report: 'Arduino',
    message: 'hardware_arduino',
    colour: 'BLUE_6',
    icon: 'iconicon_arduino',
    flyout: 'ARDUINO',
    is_board: true,
    shown_by: 'block_hardware_arduino',
    blocks: [
      [
        'set_digital_port_status',
        'set_pwm_port_value',
        'is_digital_port_status',
        'get_analog_port_value',
        'servo_motor_angle',
      ],
      [
        'led_light',
        'led_light_intensity',
        'dc_single_motor_turn',
        'dc_single_motor_speed',
        'dc_both_motor_turn',
        'dc_both_motor_speed',
        'pwm_double_motor',
        'buzzer_sound',
        'set_buzzer_port_value',
        'shake_sensor',
        'shake_sensor_intensity',
        'set_relay_port_status',
      ],
      [
        'is_get_sound',
        'get_sound_intensity',
        'is_get_light',
        'get_light_sensor_intensity',
        'get_fire_sensor_intensity',
      ],
      [
        'is_switch_on',
        'is_button_pressed',
        'is_sensor_touched',
        'is_limit_switch_pressed',
        'is_sensor_level',
        'infrared_sensor_switch',
        'is_sensor_get_line',
        'is_get_sport',
        'is_get_high_temp',
        'is_get_magnetic',
        'is_color_picked',
      ],
      [
        'hcsr04_get_distance',
        'dht11_get_temp_humi',
        'get_press_intensity',
        'soil_sensor_get_humi',
        'grayscale_sensor_get',
        'get_potentiometer_turn_angle',
        'get_resistance_intensity',
      ],
      ['joystick_get_x_value', 'joystick_get_y_value', 'is_joystick_pressed'],
    ],
  },
  weeemake: {
    report: 'Weeemake',
    message: 'hardware_weeemake',
    colour: 'BLUE_6',
    icon: 'iconicon_elfmini',
    flyout: 'WEEEMAKE',
    is_board: true,
    shown_by: 'block_hardware_weeemake',
    blocks: [
      [
        'led_light_on',
        'car_light_on',
        'digital_show',
        'buzzer_play_midi',
        'fan_speed',
        'steering_angle',
        'rgb_light_color',
        'rgb_light_color_digital',
        'weeemake_motor_turn_speed',
      ],
      [
        'get_distance',
        'sensor_get_light_intensity',
        'sensor_get_sound_intensity',
        'get_temp_humi',
        'weeemake_get_potentiometer_angle',
        'weeemake_get_double_line',
        'weeemake_joystick_get_x_value',
        'weeemake_joystick_get_y_value',
      ],
      ['is_touch_sensor_switch', 'is_infrared_control', 'weeemake_is_get_sport'],
    ],
  },
  microbit: {
    report: 'Micro:bit',
    message: 'hardware_microbit',
    colour: 'BLUE_6',
    icon: 'iconicon_microbit',
    flyout: 'MICROBIT',
    is_board: true,
    shown_by: 'block_hardware_microbit',
    blocks: [
      ['microbit_when_press_key', 'microbit_when_incline', 'microbit_when_be_operated'],
      [
        'microbit_display_lattice_image',
        'microbit_display_custom_lattice_image',
        'microbit_display_text',
        'microbit_set_light_intensity',
      ],
      ['microbit_set_xy_light_intensity', 'microbit_turn_off_xy_light', 'microbit_clear_screen'],
      [
        'microbit_is_press_key',
        'microbit_is_incline',
        'microbit_get_incline_angle',
        'microbit_get_acceleration',
        'microbit_get_light_intensity',
        'microbit_get_temperature',
      ],
      ['microbit_get_compass_heading', 'microbit_get_compass_field_strength', 'microbit_is_pin_level'],
    ],
  },
  ai: {
    report: 'AI',
    message: 'ai',
    colour: 'AI_HUE',
    icon: 'iconicon_ai1',
    flyout: 'AI',
    shown_by: 'block_ai_classification',
    is_retired: true,
    blocks: [
      [
        'get_excel',
        'set_input_tensor',
        'set_output_tensor',
        'set_layer',
        'ml_train',
        'ml_predict',
        'ml_result',
        'ml_probability',
      ],
    ],
    scene_blocks: [],
  },
} satisfies Record<string, Category>;

export type ToolboxCategoryKey = keyof typeof categories;

export const category_entries = Object.entries(categories) as [ToolboxCategoryKey, Category][];
