/*
 * Talks to the primary course endpoints: it lists courses, stores how far one was watched and
 * marks its first save. All calls share `request`, which adds the base address and sends
 * credentials.
 */
import { get_client_config } from '#app/config/client_config.ts';
import { http_request } from '#app/http/http_client.ts';
import { localise } from '../localised_text.ts';

/**
 * Both flag values are truthy, so a flag has to be compared with YES or NO and never tested by
 * itself.
 */
export const FinishedFlag = { YES: 1, NO: 2 } as const;
export const FirstCreatedFlag = { YES: 1, NO: 2 } as const;

export type PrimaryCourse = {
  primary_course_id: number;
  title: string;
  video_url: string;
  tpx_url: string;
  /** The introduction and the instructions that the work gets. */
  intro: string;
  opr_intro: string;
  /** Two tags. */
  key1: string;
  key2: string;
  preview: string;
  /** An animated image. */
  gif: string;
  course_intro: string;
  progress_percent?: number;
  /** In seconds. */
  progress?: number | null;
  has_finished: number;
  /** YES until the course's work has been saved once. */
  first_created: number;
};

const request = <T>(method: string, path: string, more: { params?: object; data?: object }) =>
  http_request<T>({
    method,
    url: `${get_client_config().creation_api}/tavlon/course/primary-course/${path}`,
    withCredentials: true,
    ...more,
  });

/**
 * Every string field goes through `localise`, addresses as well as titles; numbers and null pass
 * unchanged.
 */
const in_language = (course: PrimaryCourse) =>
  Object.fromEntries(
    Object.entries(course).map(([key, value]) => [key, typeof value === 'string' ? localise(value) : value]),
  ) as PrimaryCourse;

/**
 * Gives an array even when the reply or its `items` is missing, so callers can map or destructure
 * it without a check.
 */
export async function list_primary_courses(course_id?: string) {
  const list = await request<{ items?: PrimaryCourse[] }>('GET', 'list', { params: { course_id } });
  return list?.items?.map(in_language) ?? [];
}

/**
 * `progress` is a position in seconds, not a percentage.
 */
export const post_course_watch_record = (course_id: number, progress: number) =>
  request('POST', 'user/watch/record', { data: { course_id, progress } });

export const mark_course_first_created = (course_id: number) =>
  request('PUT', 'first-created', { params: { course_id } });
