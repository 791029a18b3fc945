// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { type ClientConfig, load_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_ui_config } from '#app/store/common_state.ts';
import { useFeaturedEvents } from './use_featured_events.ts';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const Events = () => useFeaturedEvents().list.length;

test.each([{ act_list: null, act_window: null }, { act_list: [], act_window: {} }, { error_code: '1' }])(
  'an answer without events leaves the lists as they are: %j',
  async (answer) => {
    await load_client_config({} as ClientConfig);
    const before = app_store.get_state().header_state.operation_data;
    app_store.dispatch(set_ui_config({ operation_entry: true }));
    vi.stubGlobal('fetch', async () => Response.json(answer));
    const root = createRoot(document.createElement('div'));
    await act(async () =>
      root.render(
        <Provider store={app_store.get_store()}>
          <Events />
        </Provider>,
      ),
    );
    await vi.waitFor(() => expect(app_store.get_state().header_state.operation_data).not.toBe(before));
    expect(app_store.get_state().header_state.operation_data).toEqual(before);
    await act(async () => root.unmount());
  },
);
