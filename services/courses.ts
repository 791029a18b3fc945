import { z } from 'zod';
import { find_user_id } from './accounts/sessions.ts';
import { COURSES } from './course_list.ts';
import { type Database, migrate } from './database.ts';
import { json, query, refusal } from './input.ts';
import { in_languages } from './materials/catalogue.ts';
import type { Service } from './service.ts';

const AT = '/tavlon/course/primary-course';
const [YES, NO] = [1, 2];
/** The last seconds of a video only say goodbye. */
const FINISHED_PART = 0.9;

type CourseRecord = { progress: number; has_saved: number };

function known_course(id: number) {
  const course = COURSES.find((one) => one.id === id);
  if (!course) throw refusal(404, 'E_NO_COURSE');
  return course;
}

export const has_seen_a_course = (db: Database, user_id: number) =>
  Boolean(db.get('select 1 from course_records where user_id = ?', user_id));

/** The video courses that are shipped with the page, and how far each user has come. */
export const courses: Service = ({ app, db, url, signed_in }) => {
  migrate(db, 'courses', [
    `create table course_records(
       user_id integer not null references users(id),
       course_id integer not null,
       progress real not null default 0,
       has_saved integer not null default 0,
       primary key(user_id, course_id)
     )`,
  ]);

  function list_item({ id, file, seconds, ...texts }: (typeof COURSES)[number], user_id = 0) {
    const record = db.get('select * from course_records where user_id = ? and course_id = ?', [user_id, id]);
    const { progress = 0, has_saved = 0 } = (record ?? {}) as Partial<CourseRecord>;
    const path = `${url}/offline/tavlon/courses/${file}`;
    return {
      ...texts,
      primary_course_id: id,
      video_url: in_languages(`${path}_zh.mp4`, `${path}_zh.mp4`, `${path}_en.mp4`),
      tpx_url: in_languages(`${path}_zh.tpx4`, `${path}_tw.tpx4`, `${path}_en.tpx4`),
      preview: `${path}.webp`,
      gif: `${path}_moving.webp`,
      progress,
      progress_percent: Math.round((progress / seconds) * 100),
      has_finished: progress >= seconds * FINISHED_PART ? YES : NO,
      first_created: has_saved ? NO : YES,
    };
  }

  app.get(`${AT}/list`, query({ course_id: z.string().optional() }), (c) => {
    const { course_id } = c.req.valid('query');
    const user_id = find_user_id(db, c.req.header('cookie'));
    const found = COURSES.filter(({ id }) => !course_id || String(id) === course_id);
    return c.json({ items: found.map((course) => list_item(course, user_id)) });
  });

  app.post(`${AT}/user/watch/record`, signed_in, json({ course_id: z.number(), progress: z.number().min(0) }), (c) => {
    const { course_id, progress } = c.req.valid('json');
    db.run(
      `insert into course_records(user_id, course_id, progress) values(?, ?, ?)
       on conflict do update set progress = max(progress, excluded.progress)`,
      [c.var.user_id, course_id, Math.min(progress, known_course(course_id).seconds)],
    );
    return c.json({});
  });

  app.put(`${AT}/first-created`, signed_in, query({ course_id: z.coerce.number() }), (c) => {
    db.run(
      'insert into course_records(user_id, course_id, has_saved) values(?, ?, 1) on conflict do update set has_saved = 1',
      [c.var.user_id, known_course(c.req.valid('query').course_id).id],
    );
    return c.json({});
  });
};
