import { export_save } from '#files/save/export_save.ts';
import { LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Stands in the place of an editor that cannot be drawn any more. The project is still there, and can be saved. */
export function PageFailure() {
  const text = useText();
  return (
    <div className="page-failure">
      <p>页面异常，请尝试刷新</p>
      <LegacyButton type="primary" width={160} height={36} on_click={() => void export_save(true)}>
        {text('header/save_to_local')}
      </LegacyButton>
    </div>
  );
}
