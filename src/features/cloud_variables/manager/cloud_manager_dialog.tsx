/*
 * Renders the dialog in which an author picks one of their works and sees its cloud data beside
 * the account's capacity. On opening it clears the shared dashboard state, lists the open work,
 * asks for the account summary and starts paging through the works. Scrolling near the end of the
 * list asks for a further page, and clicking a work selects it. What is shown comes from
 * `cloud_manager_state`; the component dispatches actions and does not wait for their answers.
 */
import './cloud_manager_dialog.css';
import { useEffect, useRef } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { is_near_bottom, scroll_into_parent_view } from '#app/utils/elements.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CapacitySection } from './capacity_section.tsx';
import * as actions from './cloud_manager_state.ts';
import { get_dashboard_works } from './cloud_storage_dashboard_api.ts';
import { page_through } from './page_through.ts';
import { SelectedWork } from './selected_work.tsx';

const PAGE_SIZE = 12;
const { dispatch } = app_store;

/** The open work stands first, also while it has no cloud data. */
function list_open_work() {
  const { work_id: id, work_name: name } = app_store.get_state().project_state;
  // A work without an id has no cloud entry to show, so nothing is listed or selected on its
  // behalf.
  if (!id) return;
  // Must come before the two requests below: `action_update_project` drops answers for a work that
  // is not listed. The zero and the empty preview hold the place until those answers come.
  dispatch(actions.action_set_project_list({ id, name, preview: '', n_variables: 0 }));
  dispatch(actions.fetch_project_info(id));
  // A failed screenshot is only logged, and the entry then keeps the preview it has.
  get_stage_facade()
    .screenshot(undefined, { scale: 0.3 })
    .then((preview) => dispatch(actions.action_update_project({ id, preview })), console.warn);
}

/** Shows an author how the cloud data of their works fills their capacity. */
export function CloudManagerDialogComponent({ type: dialog_type }: { type: string }) {
  const { cloud_projects, cloud_projects_num, selected_project_id } = useAppSelector(
    (state) => state.cloud_manager_state,
  );
  const text = useText();
  // Holds the pager of the current opening, so that the scroll handler shares its page counter. It
  // starts as a function that does nothing, for use before the effect has run.
  const fetch_next_page = useRef(() => {});
  useEffect(() => {
    // Not on closing: answers may still come after that.
    dispatch(actions.action_clear_dashboard());
    // Follows the clearing above, which would otherwise wipe the entry and the selection made
    // here.
    list_open_work();
    dispatch(actions.fetch_summary_info());
    let is_closed = false;
    // A new pager starts again at page 1, in step with the list that was just cleared.
    fetch_next_page.current = page_through(
      (page) => get_dashboard_works(page, PAGE_SIZE),
      (works) => {
        // A page that arrives after closing is dropped. Otherwise it could still be written to the
        // shared state, even after a reopened dialog had cleared it.
        if (!is_closed) for (const work of works) dispatch(actions.action_set_project_list(work));
      },
    );
    fetch_next_page.current();
    return () => {
      is_closed = true;
    };
  }, []);

  return (
    <DialogFrame
      class_name="cloud-manager"
      is_window
      title={text('cloud_manager/cloudserver')}
      close_btn
      on_request_close={() => dispatch(close_dialog({ dialog_type }))}
    >
      <div className="cloud-manager-columns">
        <div className="cloud-account">
          <CapacitySection />
          <h3>{text('cloud_manager/cloud_projects', { projects_num: cloud_projects_num })}</h3>
          <div
            className="cloud-projects"
            onScroll={({ currentTarget }) => is_near_bottom(currentTarget) && fetch_next_page.current()}
          >
            {Object.values(cloud_projects).map(({ id, name, preview, n_variables }) => (
              <button
                key={id}
                type="button"
                aria-pressed={String(id) === selected_project_id}
                data-report-click="云服务-选择作品"
                onClick={({ currentTarget }) => {
                  scroll_into_parent_view(currentTarget);
                  // Entry ids may be numbers, while the selected id is a string and is compared
                  // strictly: 42 must go in as '42' to match later.
                  dispatch(actions.fetch_project_info(String(id)));
                }}
              >
                <span className="cloud-preview">{preview && <img src={preview} alt="" />}</span>
                <span className="cloud-project-name">{name}</span>
                {n_variables}
              </button>
            ))}
          </div>
        </div>
        <SelectedWork />
      </div>
    </DialogFrame>
  );
}
