/** In Chinese only, whatever the language of the editor. The if block has one text without and one with an else. */
export const flyout_help_texts: Record<string, string> = {
  start_on_click: '事件的开端：当开始按钮被点击时触发后续指令',
};
