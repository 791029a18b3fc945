import type { Category } from '#blocks/toolbox/category.ts';

declare module '#document/project_document.ts' {
  interface ToolboxSwitches {
    mobile_control: boolean;
  }
}

export const phone_category: Record<string, Category> = {
  mobile_control: {
    report: '虚拟手柄',
    message: 'mobile_control',
    colour: 'SENSING_HUE',
    icon: 'iconicon_shoujishoubing',
    flyout: 'MOBILE_CONTROL',
    shown_by: 'mobile_control',
    place: 10,
    help_page: 'vgtufg',
    online_only: true,
    blocks: [
      ['on_mobile_slide', 'on_mobile_slope', 'on_mobile_click_btn', 'on_mobile_shake'],
      ['get_mobile_slope_value', 'get_mobile_rocker_value', 'mobile_vibrate'],
    ],
  },
};

export const phone_help = {
  on_mobile_slide: '事件的开端：当手指在手柄上向指定的方向滑动时触发后续指令',
  on_mobile_slope: '事件的开端：当手柄向指定的方向倾斜时触发后续指令',
  on_mobile_click_btn: '事件的开端：当手柄上的按钮被点击、按下或松开时触发后续指令',
  on_mobile_shake: '事件的开端：当手柄被摇晃时触发后续指令',
  get_mobile_slope_value: '获取手柄倾斜的角度',
  get_mobile_rocker_value: '获取手柄的摇杆在左右（X）或上下（Y）方向上的值',
  mobile_vibrate: '让手柄振动一下',
};
