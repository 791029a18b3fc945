/*
 * Lists the primary courses as cards and starts the one that is clicked. The list is fetched when
 * the dialog mounts, and a choice closes the dialog before the question about unsaved work leads
 * on to `start_course`.
 */
import './courses.css';
import { useEffect, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CourseCard } from './course_card.tsx';
import { start_course } from './course_flow.tsx';
import { list_primary_courses, type PrimaryCourse } from './primary_course_api.ts';

export function TutorialListDialogComponent({ type: dialog_type }: { type: string }) {
  const text = useText();
  const [courses, set_courses] = useState<PrimaryCourse[]>([]);
  // The empty dependency list makes this run per mount, so reopening the dialog fetches fresh
  // progress. If the request fails, the error is logged and the list stays empty.
  useEffect(() => {
    report_click('教程-弹窗显示次数');
    list_primary_courses().then(set_courses, console.error);
  }, []);
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));

  function choose(course: PrimaryCourse) {
    report_click(`教程-点击-课程${course.primary_course_id}`);
    // While a save is running the click is reported but has no other effect, and the dialog stays
    // open for another try.
    if (is_save_running()) return;
    close();
    after_unsaved_question(() => start_course(course));
  }
  return (
    <DialogFrame is_window title={text('tutorial/list_title')} close_btn on_request_close={close}>
      <div className="course-list-cards">
        {courses.map((course) => (
          <CourseCard key={course.primary_course_id} course={course} on_click={() => choose(course)} />
        ))}
      </div>
    </DialogFrame>
  );
}
