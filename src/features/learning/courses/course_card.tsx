/*
 * Draws one course as a button that changes with the pointer. At rest it shows the preview image,
 * the tags and either a progress bar or the finished stamp. Under the pointer it shows the
 * animated image, the introduction and a label that says start, continue or again. Both faces use
 * the same `percent`.
 */
import { useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import finished_stamp from './finished_stamp.svg';
import { FinishedFlag, type PrimaryCourse } from './primary_course_api.ts';

export function CourseCard({ course, on_click }: { course: PrimaryCourse; on_click(): void }) {
  const text = useText();
  const [is_hovered, set_hovered] = useState(false);
  const is_finished = course.has_finished === FinishedFlag.YES;
  // The finished flag outranks the stored percentage, so a finished course with 80 stored still
  // reads 100. A course without a percentage counts as 0, which selects the "start" label.
  const percent = is_finished ? 100 : (course.progress_percent ?? 0);
  function enter() {
    set_hovered(true);
    // Reported again each time the pointer enters, not once per card.
    report_click(`教程-hover数据-课程${course.primary_course_id}`);
  }
  return (
    <button
      type="button"
      className="course-card"
      onClick={on_click}
      onMouseEnter={enter}
      onMouseLeave={() => set_hovered(false)}
    >
      <span className="course-card-image">
        <img src={course.preview} alt="" />
        {is_hovered && <img src={course.gif} alt="" />}
        {is_finished && !is_hovered && (
          <img className="course-card-stamp" src={finished_stamp} alt={text('tutorial/course/learned', { percent })} />
        )}
        {is_hovered && (
          <span className="course-card-play">
            <Icon id="#iconicon-play" size={16} />
            <b>{text(`tutorial/course/${is_finished ? 'again' : percent ? 'continue' : 'start'}`)}</b>
            {text('tutorial/course/learned', { percent })}
          </span>
        )}
        {!is_finished && !is_hovered && <span className="course-card-progress" style={{ width: `${percent}%` }} />}
      </span>
      <b>{course.title}</b>
      <span className="course-card-details">
        {is_hovered
          ? course.course_intro
          : [course.key1, course.key2].map((tag) => tag && <small key={tag}>{tag}</small>)}
      </span>
    </button>
  );
}
