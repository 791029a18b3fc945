/** What the author has chosen for publishing. It is kept in `project_state`, so that it outlasts the dialog. */
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { escape_xml, unescape_xml } from '#app/utils/texts.ts';
import { action_set_project_state, type ProjectState } from '#document/project_state.ts';
import { fetch_publish_collaborators, fetch_work_detail } from '../publishing_api.ts';

export const MAX_NAME_LENGTH = 20;

const project = () => app_store.get_state().project_state;

export const published_name = ({ release_work_name, work_name }: ProjectState) =>
  (release_work_name || work_name).slice(0, MAX_NAME_LENGTH);

export function choose(choice: Partial<ProjectState>) {
  const release_choices = [
    ...new Set([...project().release_choices, ...(Object.keys(choice) as (keyof ProjectState)[])]),
  ];
  app_store.dispatch(action_set_project_state({ ...choice, release_choices, updated_time: Date.now() }));
}

const STAND_INS = { work_introduction: 'default_introduction', operation_description: 'default_operation' } as const;
type TextField = keyof typeof STAND_INS;

/** What is published of a text that the author has left empty. */
const stand_in = (field: TextField) => get_intl().formatMessage({ id: `release_dialog/${STAND_INS[field]}` });

export const text_to_publish = (texts: Pick<ProjectState, TextField>, field: TextField) =>
  escape_xml(texts[field]) || stand_in(field);

const published_text = (texts: Pick<ProjectState, TextField>, field: TextField) =>
  texts[field] === stand_in(field) ? '' : unescape_xml(texts[field]);

/** Shows what is published, but for what the author has changed since. */
export async function load_published_choices(work_id: string) {
  const detail = await fetch_work_detail(work_id);
  if (work_id !== project().work_id || !detail.published_time) return;
  const published: Partial<ProjectState> = {
    release_work_name: project().release_work_name || detail.name,
    cover_url: detail.cover_url,
    cover_is_gif: false,
    if_default_cover: detail.if_default_cover,
    work_labels: detail.work_labels,
    fork_enable: project().is_coll_work ? 0 : detail.fork_enable,
    work_introduction: published_text(detail, 'work_introduction'),
    operation_description: published_text(detail, 'operation_description'),
    updated_time: detail.published_time * 1000,
  };
  for (const field of project().release_choices) delete published[field];
  app_store.dispatch(action_set_project_state(published));
}

/** A contribution that was chosen but not yet published stays. */
export async function load_co_editors(work_id: string) {
  if (!project().is_coll_work) return;
  const co_editors = await fetch_publish_collaborators(work_id);
  if (work_id !== project().work_id) return;
  const chosen = new Map(project().publish_coll_list.map(({ id, label }) => [id, label]));
  const publish_coll_list = co_editors.map((one) => ({ ...one, label: chosen.get(one.id) ?? one.label }));
  app_store.dispatch(action_set_project_state({ publish_coll_list }));
}
