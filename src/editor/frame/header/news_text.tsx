import { useText } from '#ui_kit/use_text.ts';

type NewsTextProps = {
  /** Message id. */
  id: string;
  is_new: boolean;
  on_look?: () => void;
};

/** The name of an entry, with a dot as long as there is something new behind it. */
export function NewsText({ id, is_new, on_look }: NewsTextProps) {
  const text = useText();
  return (
    <span className="news-text" onPointerEnter={is_new ? on_look : undefined}>
      {text(id)}
      {is_new && <span className="news-dot" />}
    </span>
  );
}
