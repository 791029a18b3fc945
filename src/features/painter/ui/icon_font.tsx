import '#ui_kit/icons/paint_editor_icons.ts';
import type { ComponentProps } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { painter_text } from '../painter_text.ts';

export const symbolPaths = (id: string) =>
  [...document.querySelectorAll(`symbol#${id} path`)].map((path) => path.getAttribute('d') ?? '');

/** As large as the text around it. Of an icon's two paths, the first is the lighter tone. */
export function IconFont({ type }: { type: string }) {
  const [secondary, primary] = symbolPaths(type);
  const viewBox = primary && document.querySelector(`symbol#${type}`)?.getAttribute('viewBox');
  return (
    <svg className="painter-icon" viewBox={viewBox ?? undefined} aria-hidden="true">
      {primary ? (
        <>
          <path d={secondary} opacity={0.4} />
          <path d={primary} />
        </>
      ) : (
        <use href={`#${type}`} />
      )}
    </svg>
  );
}

type IconButtonProps = ComponentProps<'button'> & {
  iconType: string;
  /** The id of its name, which shows as a tooltip. */
  label?: string;
  report?: string;
};

export function IconButton({ iconType, label, report, className, ...button }: IconButtonProps) {
  const name = label && painter_text(label);
  return (
    <button
      type="button"
      className={class_names('painter-button', className)}
      aria-label={name}
      data-aria-label={name}
      data-report-click={report}
      {...button}
    >
      <IconFont type={iconType} />
    </button>
  );
}
