import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { COURSES } from './course_list.ts';
import { start_test_services } from './testing.ts';

const AT = '/tavlon/course/primary-course';

test('each user has records of their own, and progress never goes back', async () => {
  await using services = await start_test_services();
  const [ann, ben] = [services.add_user(), services.add_user()];
  const watch = (course_id: number, progress: number) =>
    ann.request('POST', `${AT}/user/watch/record`, { course_id, progress });
  const first_of = async (user: typeof ann) =>
    (await (await user.request('GET', `${AT}/list?course_id=1`)).json()).items;

  for (const progress of [30, 10]) await watch(1, progress);
  expect(await first_of(ann)).toMatchObject([{ progress: 30, has_finished: 2, first_created: 1 }]);
  await ann.request('PUT', `${AT}/first-created?course_id=1`);
  expect(await first_of(ann)).toMatchObject([{ progress: 30, first_created: 2 }]);
  await watch(1, 9999);
  expect(await first_of(ann)).toMatchObject([{ progress_percent: 100, has_finished: 1, first_created: 2 }]);
  expect(await first_of(ben)).toMatchObject([{ progress: 0, has_finished: 2, first_created: 1 }]);
  expect((await watch(99, 1)).status).toBe(404);
});

/** From the movie header of an MP4 file. */
function seconds_of(file: string) {
  const bytes = readFileSync(file);
  const header = bytes.indexOf('mvhd');
  return bytes.readUInt32BE(header + 20) / bytes.readUInt32BE(header + 16);
}

test.each(COURSES)('the videos of $file are as long as the list says', ({ file, seconds }) => {
  for (const language of ['en', 'zh']) {
    expect(Math.abs(seconds_of(`resources/offline/tavlon/courses/${file}_${language}.mp4`) - seconds)).toBeLessThan(2);
  }
});
