import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';
import { CollRole, type CollUser, type OnlineUser } from '#coll';

export const CoverType = { Default: 1, Customized: 2 } as const;
export type CoverType = (typeof CoverType)[keyof typeof CoverType];

/** The open work beside its document: its cloud identity, its texts and cover for publishing, its co-editors. */
export type ProjectState = {
  work_name: string;
  /** Absent for a work that was never saved to the cloud. */
  work_id?: string;
  base_sample_project_id: string;
  /** URL of the preview image. */
  preview: string;
  /** Last cloud save; all times here are milliseconds. */
  timestamp: number;
  release_work_name: string;
  cover_url: string;
  cover_is_gif: boolean;
  work_labels: string[];
  /** 1 when others may make their own version of the published work. */
  fork_enable: number;
  work_introduction: string;
  /** 0 until the work is published. */
  published_status: number;
  operation_description: string;
  /** Last change of what is published with the work. */
  updated_time: number;
  /** The fields of this record that the author has changed since the work was published. */
  release_choices: (keyof ProjectState)[];
  is_coll_work: boolean;
  is_coll_work_connected: boolean;
  /** The open project is on its way to become the co-editors' document. */
  is_coll_doc_uploading: boolean;
  /** Another document of the work is about to take the place of the open one: what comes into that now is lost. */
  is_coll_doc_outdated: boolean;
  role: CollRole;
  coll_users: CollUser[];
  online_users: OnlineUser[];
  max_number_of_people: number;
  publish_coll_list: PublishCollaborator[];
  tpxc_url: string;
  if_default_cover: CoverType;
  /** Last save to a local file. */
  offline_timestamp: number;
};

/** A co-editor named when publishing, with what they did. */
export type PublishCollaborator = { id: number; avatar_url: string; nickname: string; label?: number };

/** What goes with a release, as it is before the first one. */
export const unpublished = {
  release_work_name: '',
  cover_url: '',
  cover_is_gif: false,
  if_default_cover: CoverType.Default,
  publish_coll_list: [],
  work_labels: [],
  fork_enable: 0,
  work_introduction: '',
  operation_description: '',
  updated_time: 0,
  release_choices: [],
} satisfies Partial<ProjectState>;

const new_work: ProjectState = {
  ...unpublished,
  work_name: '',
  base_sample_project_id: '',
  preview: '',
  timestamp: 0,
  published_status: 0,
  is_coll_work: false,
  is_coll_work_connected: false,
  is_coll_doc_uploading: false,
  is_coll_doc_outdated: false,
  role: CollRole.Author,
  coll_users: [],
  online_users: [],
  max_number_of_people: 10,
  tpxc_url: '',
  offline_timestamp: 0,
};

/** Merges any fields into `project_state`. */
export const action_set_project_state = create_action<Partial<ProjectState>>('project/set_project_state');

export const project_state = create_reducer(new_work, (on) => {
  on(action_set_project_state, assign_state);
});
