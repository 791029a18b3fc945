// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { IntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import texts from '#locales/en_US/tavlon.json';
import { CommonInputDialogComponent } from '#ui_kit/dialogs/common_input_dialog.tsx';
import { ask_parameter_name } from './procedure_dialogs.ts';

vi.mock('#blocks/toolbox/toolbox_builder.ts');
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a name that a friend takes after it was typed is refused', async () => {
  const names: string[] = [];
  const answer = vi.fn();
  void ask_parameter_name(() => names).then(answer);
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () =>
    root.render(
      <Provider store={app_store.get_store()}>
        <IntlProvider locale="en" messages={texts}>
          <CommonInputDialogComponent type="common_input" />
        </IntlProvider>
      </Provider>,
    ),
  );
  const input = document.querySelector('input') ?? expect.fail('no input');
  const type = (name: string) =>
    act(async () => {
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, name);
      input.dispatchEvent(new Event('input', { bubbles: true }));
    });
  const press_enter = () =>
    act(async () => input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })));
  await type('height');
  names.push('height');
  await press_enter();
  expect(document.querySelector('[role=alert]')?.textContent).toBe(texts['name_util/parameter_already_exists']);
  await type('speed');
  await press_enter();
  expect(answer.mock.calls).toEqual([['speed']]);
  await act(async () => root.unmount());
});
