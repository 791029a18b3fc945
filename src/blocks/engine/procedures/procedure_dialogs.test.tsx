// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { CommonInputDialogComponent } from '#ui_kit/dialogs/common_input_dialog.tsx';
import { enter_text } from '#ui_kit/inputs/use_typed_text.ts';
import { ask_parameter_name } from './procedure_dialogs.ts';

vi.mock('#blocks/toolbox/toolbox_builder.ts');
vi.mock('#ui_kit/use_text.ts', () => ({ useText: () => (id: string) => id, sign_names: {} }));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a parameter is refused when a friend has added it since it was typed, or has deleted the function', async () => {
  let names: string[] | undefined = [];
  const answer = vi.fn();
  void ask_parameter_name(() => names).then(answer);
  const root = createRoot(document.body);
  const dialog = (
    <Provider store={app_store.get_store()}>
      <CommonInputDialogComponent type="common_input" />
    </Provider>
  );
  await act(async () => root.render(dialog));
  const input = document.querySelector('input') ?? expect.fail('no input');
  await act(async () => enter_text(input, 'height'));
  for (const [now, error] of [
    [['height'], 'name_util/parameter_already_exists'],
    [undefined, 'coll/deleted/title'],
    [['speed'], ''],
  ] as const) {
    names = now && [...now];
    await act(async () => void input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })));
    expect(document.querySelector('[role=alert]')?.textContent).toBe(error);
  }
  expect(answer.mock.calls).toEqual([['height']]);
  await act(async () => root.unmount());
});
