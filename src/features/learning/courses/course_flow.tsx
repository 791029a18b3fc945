import { app_events } from '#app/events/app_events.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { open_project } from '#files/load/open_project.ts';
import { video_player } from '../player/video_player.ts';
import { set_tutorial_state } from '../tutorial_state.ts';
import { CourseTitle } from './course_title.tsx';
import {
  FinishedFlag,
  FirstCreatedFlag,
  list_primary_courses,
  mark_course_first_created,
  type PrimaryCourse,
  post_course_watch_record,
} from './primary_course_api.ts';

const CONFIRM_PERCENT = 0.9;

let stop_listening = () => {};

const running_course = () => app_store.get_state().tutorial_state.current_course_info;
const report = (what: string, { primary_course_id }: PrimaryCourse) =>
  report_click(`教程-${what}-课程${primary_course_id}`);

/** Follows the course's work, until the function that it gives is called. */
function listen(course: PrimaryCourse) {
  function on_save(entry?: string) {
    if (entry === 'auto') return;
    app_events.off('save_success', on_save);
    report('成功保存', course);
    if (entry === 'save_btn' && course.first_created !== FirstCreatedFlag.NO) {
      app_store.dispatch(show_dialog({ dialog_type: 'basic_tutorial_save_tips' }));
    }
    if (course.first_created === FirstCreatedFlag.YES) {
      mark_course_first_created(course.primary_course_id).catch(console.error);
    }
  }
  const on_publish = () => report('成功发布', course);
  app_events.on('save_success', on_save);
  app_events.once('publish_success', on_publish);
  // The course is over when another project has opened, or when its work is about to be released.
  app_events.once('load_tpx_success', exit_course);
  const unsubscribe = app_store.subscribe(() => {
    if (app_store.get_state().dialog_state.display.release) void exit_course();
  });
  return () => {
    unsubscribe();
    app_events.off('load_tpx_success', exit_course);
    app_events.off('save_success', on_save);
    app_events.off('publish_success', on_publish);
  };
}

/** The list is fetched after the record is posted, so that it shows the new progress. */
async function back_to_list() {
  const course = running_course();
  if (!course) return;
  report('返回列表次数', course);
  await exit_course();
  app_store.dispatch(show_dialog({ dialog_type: 'basic_tutorial' }));
}

function play_video({ title, video_url, has_finished, progress }: PrimaryCourse) {
  video_player.load({
    title: <CourseTitle title={title} on_back={back_to_list} />,
    videoSrc: video_url,
    confirmPercent: CONFIRM_PERCENT,
    onPlayerInit(video) {
      if (has_finished !== FinishedFlag.YES && progress) video.currentTime = progress;
    },
    onConfirmMaskShow: () => report_click('教程-挽回弹窗出现次数'),
    onConfirmCancel: () => report_click('教程-挽回弹窗-继续学习'),
    onClose() {
      report_click('教程-挽回弹窗-坚持退出');
      void exit_course();
    },
  });
}

/** Opens the course's project, and then its video. */
export async function start_course(course: PrimaryCourse) {
  if (!(await open_project({ url: course.tpx_url }))) return;
  app_store.dispatch(
    action_set_project_state({ work_introduction: course.intro, operation_description: course.opr_intro }),
  );
  app_store.dispatch(set_tutorial_state({ current_course_info: course }));
  stop_listening = listen(course);
  play_video(course);
}

/** Tells whether there is such a course. */
export async function open_course_by_id(course_id: string) {
  const [course] = await list_primary_courses(course_id);
  if (course) await start_course(course);
  return Boolean(course);
}

/** Ends the running course, and stores how far it was watched. */
async function exit_course() {
  const course = running_course();
  if (!course) return;
  stop_listening();
  app_store.dispatch(set_tutorial_state({ current_course_info: undefined }));
  const watched = video_player.getPlayer()?.currentTime ?? 0;
  // At once: by the time the server answers, the player may hold the next course.
  video_player.close();
  if (watched > (course.progress ?? Infinity) && app_store.get_state().userinfo_state.is_login) {
    await post_course_watch_record(course.primary_course_id, watched).catch(console.error);
  }
}
