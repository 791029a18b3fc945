/*
 * Renders a video's title behind a back button; what going back means is left to the caller's
 * `on_back`.
 */
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

export function CourseTitle({ title, on_back }: { title: string; on_back(): void }) {
  const text = useText();
  return (
    <>
      <button type="button" aria-label={text('tutorial/video/back')} onClick={on_back}>
        <Icon id="#iconicon_16_return1" color="#A3AEBF" size={18} />
      </button>
      {title}
    </>
  );
}
