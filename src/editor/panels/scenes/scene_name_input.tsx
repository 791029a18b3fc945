import { useEffect, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { useSecondClick } from '#ui_kit/inputs/use_second_click.ts';
import { useText } from '#ui_kit/use_text.ts';
import { rename_scene } from './scene_commands.ts';

type SceneNameInputProps = { scene_id: string; screen_name: string; is_selected: boolean; is_new: boolean };

/** The name under a scene's picture. It is written in while it has the focus. */
export function SceneNameInput({ scene_id, screen_name, is_selected, is_new }: SceneNameInputProps) {
  const text = useText();
  const input = useRef<HTMLInputElement>(null);
  const waits_for_name = useRef(is_new);
  const [typed, set_typed] = useState<string>();
  const second_click = useSecondClick(is_selected, () => {
    report_click('屏幕-修改名称');
    input.current?.focus();
  });

  useEffect(() => {
    if (!is_selected) input.current?.blur();
    else if (waits_for_name.current) input.current?.focus();
    if (is_selected) waits_for_name.current = false;
  }, [is_selected]);

  return (
    <input
      ref={input}
      className="scene-name"
      aria-label={text('screen_panel/rename')}
      maxLength={MAX_NAME_LENGTH}
      value={typed ?? screen_name}
      onChange={({ target }) => set_typed(target.value)}
      onFocus={({ target }) => {
        set_typed(screen_name);
        target.select();
      }}
      onBlur={({ target }) => {
        rename_scene(scene_id, target.value);
        set_typed(undefined);
      }}
      onKeyDown={(event) => {
        event.stopPropagation();
        if (event.key === 'Enter' && !event.nativeEvent.isComposing) event.currentTarget.blur();
      }}
      {...second_click}
      onMouseDown={(event) => {
        second_click.onMouseDown();
        // The first clicks choose the scene.
        if (document.activeElement !== event.currentTarget) event.preventDefault();
      }}
    />
  );
}
