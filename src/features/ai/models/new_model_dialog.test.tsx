// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { CommonInputDialogComponent } from '#ui_kit/dialogs/common_input_dialog.tsx';
import { enter_text } from '#ui_kit/inputs/use_typed_text.ts';
import { ml_model_manager } from './ml_model_manager.ts';
import { show_create_new_model_dialog } from './new_model_dialog.ts';

vi.mock('#blocks/toolbox/toolbox_builder.ts');
vi.mock('#ui_kit/use_text.ts', () => ({ useText: () => (id: string) => id, sign_names: {} }));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a name that a co-editor takes while it is typed is refused', async () => {
  const take = vi.fn();
  show_create_new_model_dialog(take);
  const root = createRoot(document.body);
  const dialog = (
    <Provider store={app_store.get_store()}>
      <CommonInputDialogComponent type="common_input" />
    </Provider>
  );
  await act(async () => root.render(dialog));
  const confirm = async (name: string) => {
    const input = document.querySelector('input') as HTMLInputElement;
    await act(async () => enter_text(input, name));
    if (name === 'Runner') ml_model_manager.add_model(name);
    await act(async () => void input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })));
  };
  await confirm('Runner');
  expect(take).not.toHaveBeenCalled();
  expect(document.querySelector('[role=alert]')?.textContent).toBe('ml_model_dialog/existed_name_error');
  await confirm('Jumper');
  expect(take).toHaveBeenCalledOnce();
  await act(async () => root.unmount());
});
