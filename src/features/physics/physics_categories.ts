import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    physics2: boolean;
    physics: boolean;
  }
}

export const physics_categories: Record<string, Category> = {
  physics2: {
    report: '物理',
    message: 'physics',
    colour: 'PHYSICS_HUE',
    icon: 'iconicon_wuli',
    flyout: 'PHYSICS',
    shown_by: 'physics2',
    place: 40,
    help_page: 'abehgg',
    has_large_images: true,
    not_searched: true,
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
    place: 30,
    not_searched: true,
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
};

export const physics_help = {
  physics2_set_gravity: '设置当前屏幕的重力大小和方向',
  physics2_set_boundary: '设置当前屏幕的哪些边缘会挡住角色',
  physics2_enable_force: '让角色开始或停止受到力的作用',
  physics2_set_actor_as: '打开或关闭角色的物理碰撞',
  physics2_forbid_bump_with: '设置角色与另一个角色或边缘会不会碰撞',
  physics2_allow_rotate: '设置角色受到力的作用时能不能旋转',
  physics2_set_resilience: '设置角色的弹性，弹性越大，碰撞后弹得越高',
  physics2_set_roughness: '设置角色表面的粗糙程度，越粗糙越不容易滑动',
  physics2_set_speed: '让角色以指定的速度朝指定的方向运动',
  physics2_get_property: '获取角色的速度、质量等物理属性',
  physics2_set_mass: '设置角色的质量，质量越大，越难被推动',
  physics2_set_texture: '将角色的材质设为坚硬或柔软',
  physics2_set_flexibility: '设置软体角色的柔软程度',
  physics2_set_force: '对角色施加一个指定大小和方向的力',
  physics2_set_force_in_time: '在指定的时间内，对角色持续施加一个力',
};
