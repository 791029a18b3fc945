// @vitest-environment page

import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { afterEach, expect, test, vi } from 'vitest';
import { SignedOut } from '#app/ask_to_sign_in.ts';
import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { action_delete_material } from './backpack_actions.ts';
import { list_backpack_groups, list_backpack_materials } from './backpack_api.ts';
import { backpack_flows } from './backpack_flows.ts';
import { action_set_selected_group_id, type BackpackMaterial, LoadStatus } from './backpack_state.ts';
import { get_legal_name } from './legal_name.ts';
import { useBackpackLoading } from './use_backpack_loading.ts';

vi.mock('./backpack_api.ts', () => ({
  BACKPACK_PAGE_SIZE: 2,
  list_backpack_groups: vi.fn(async () => [{ id: 'group', name: 'Group' }]),
  list_backpack_materials: vi.fn(),
  delete_backpack_material: async () => {},
}));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.useFakeTimers();
backpack_flows();

/** A list that never fills its view. */
const List = () => <div {...useBackpackLoading()} />;
const root = createRoot(document.createElement('div'));
const open = () =>
  act(async () =>
    root.render(
      <Provider store={app_store.get_store()}>
        <List />
      </Provider>,
    ),
  );
afterEach(() => act(async () => root.render(null)));

async function pass(seconds: number) {
  for (let step = 0; step < seconds * 10; step++) await act(() => vi.advanceTimersByTimeAsync(100));
}

test('a page that fails is asked for again after a growing pause', async () => {
  const list = vi.mocked(list_backpack_materials).mockReset().mockRejectedValue(new Error('down'));
  await open();
  await pass(10);
  expect(list).toHaveBeenCalledTimes(4);
});

test('without its groups the backpack loads nothing', async () => {
  vi.mocked(list_backpack_groups).mockRejectedValueOnce(new Error('down'));
  const list = vi.mocked(list_backpack_materials).mockReset();
  await open();
  await pass(2);
  expect(app_store.get_state().backpack_state.load_status).toBe(LoadStatus.LOADED);
  expect(list).not.toHaveBeenCalled();
});

test('whoever signs in on opening the backpack sees what is in it', async () => {
  vi.mocked(list_backpack_groups).mockRejectedValueOnce(new SignedOut());
  vi.mocked(list_backpack_materials).mockReset().mockResolvedValue({ items: [] });
  await open();
  expect(app_store.get_state().dialog_state.display.sign_in).toBe(true);
  app_events.emit('sign_in_success');
  await act(async () => app_store.dispatch(close_dialog({ dialog_type: 'sign_in' })));
  expect(app_store.get_state().backpack_state.groups).toMatchObject([{ id: 'group' }]);
});

const four_materials = () => ['a', 'b', 'c', 'd'].map((id) => ({ id }) as BackpackMaterial);

test('a group that is opened again begins with its first page, though an earlier answer comes before that', async () => {
  const stored = four_materials();
  const after = (seconds: number) => async (_group: string, offset: number) => {
    await sleep(1000 * seconds);
    return { items: stored.slice(offset, offset + 2) };
  };
  const list = vi.mocked(list_backpack_materials).mockReset().mockImplementationOnce(after(0));
  list.mockImplementationOnce(after(1)).mockImplementation(after(2));
  await open();
  await pass(0.5);
  await act(async () => app_store.dispatch(action_set_selected_group_id('another')));
  await pass(10);
  expect(app_store.get_state().backpack_state.materials).toEqual(stored);
});

test('no material is skipped when one is deleted and the next page fails', async () => {
  const stored = four_materials();
  const page = async (_group: string, offset: number) => ({ items: stored.slice(offset, offset + 2) });
  const list = vi
    .mocked(list_backpack_materials)
    .mockReset()
    .mockImplementationOnce(page)
    .mockRejectedValue(new Error('down'));
  await open();
  await pass(0.5);
  stored.shift();
  await act(async () => app_store.dispatch(action_delete_material({ material_id: 'a' })));
  await pass(2);
  list.mockImplementation(page);
  await pass(10);
  expect(app_store.get_state().backpack_state.materials).toEqual(stored);
});

test.each([
  ['Cats', { name: 'Cats-2', is_modified: false }],
  [' 猫 (2)! ', { name: '猫 (2)', is_modified: true }],
  ['  ', 'backpack/move_to_group/empty_group_name'],
  ['#!', 'backpack/notice/illegal_input'],
])('the name "%s" gives %o', (typed, expected) => {
  expect(get_legal_name(typed, ['Cats', 'Cats-1'])).toEqual(expected);
});
