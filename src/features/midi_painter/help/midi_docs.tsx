import './help.css';
import { useEffect, useRef, useState } from 'react';
import { get_language } from '#app/i18n/i18n_core.ts';
import { midi_url } from '#features/midi/playback/resources.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { DialogFrame } from '#ui_kit/dialogs/dialog_frame.tsx';
import { getMessage } from '../messages.ts';
import { chapters, EXAMPLES_HEADING, type Topic } from './chapters.ts';

type MidiDocsDialogProps = { from_examples: boolean; add_example: (name: string) => void; on_close: () => void };

const docs_text = (id: string) => getMessage(`midi/docs/${id}`);
const video_url = (name: string) => midi_url(`docs/videos/${name}.mp4`);

const topics = chapters.flatMap((chapter, index) =>
  chapter.map((topic, at) => ({ ...topic, chapter: index + 1, is_title: at === 0 })),
);
const title_of = ({ heading, chapter, is_title }: (typeof topics)[number]) =>
  is_title ? `${chapter}. ${docs_text(heading)}` : docs_text(heading);

function Paragraphs({ text = [], chapter }: Pick<Topic, 'text'> & { chapter: number }) {
  return text.map((paragraph) => (
    <p key={paragraph} className={paragraph.startsWith('-') ? 'item' : undefined}>
      {paragraph.match(/\d+\*?/g)?.map((piece) => {
        const words = docs_text(`content/part${chapter}/${Number.parseInt(piece, 10)}`);
        return piece.endsWith('*') ? <em key={piece}>{words}</em> : words;
      })}
    </p>
  ));
}

/** Only the Simplified Chinese introduction is made of pieces. */
function Introduction({ text }: Pick<Topic, 'text'>) {
  if (get_language() !== 'zh')
    return [1, 2, 3].map((id) => <p key={id}>{docs_text(`content_with_no_style/part1/${id}`)}</p>);
  return (
    <div className="run-in">
      MIDI<small>（Musical Instrument Digital Interface）</small>
      <Paragraphs text={text} chapter={1} />
    </div>
  );
}

const sections_of = (content: Element | null) => [...(content?.querySelectorAll('section') ?? [])];

/** The painter's manual, with the example pieces at its end. */
export function MidiDocsDialog({ from_examples, add_example, on_close }: MidiDocsDialogProps) {
  const content = useRef<HTMLDivElement>(null);
  const [current, set_current] = useState(0);
  useEffect(() => {
    const examples = sections_of(content.current)[topics.findIndex(({ heading }) => heading === EXAMPLES_HEADING)];
    // The dialog is still growing, and `scrollIntoView` would go by its size on the screen.
    if (from_examples && examples) content.current?.scrollTo(0, examples.offsetTop);
  }, [from_examples]);

  function follow_scroll() {
    const top = content.current?.scrollTop ?? 0;
    set_current(sections_of(content.current).findLastIndex(({ offsetTop }) => offsetTop <= top + 40));
  }
  function pause_others(playing: EventTarget) {
    for (const video of content.current?.querySelectorAll<HTMLVideoElement>('video[controls]') ?? []) {
      if (video !== playing) video.pause();
    }
  }
  return (
    <DialogFrame class_name="midi-docs" close_btn on_request_close={on_close}>
      <h2>{docs_text('dialog_title')}</h2>
      <nav>
        {topics.map((topic, index) => (
          <button
            key={topic.heading}
            type="button"
            className={class_names(topic.is_title && 'title', index === current && 'active')}
            onClick={() => sections_of(content.current)[index]?.scrollIntoView({ behavior: 'smooth' })}
          >
            {title_of(topic)}
          </button>
        ))}
      </nav>
      <div ref={content} className="content" onScroll={follow_scroll}>
        {topics.map((topic, index) => {
          const { heading, is_title, clip, example } = topic;
          const Heading = is_title ? 'h3' : 'h4';
          return (
            <section key={heading} aria-label={docs_text(heading)}>
              <Heading>{title_of(topic)}</Heading>
              {index === 0 ? (
                <Introduction text={topic.text} />
              ) : (
                <Paragraphs text={topic.text} chapter={topic.chapter} />
              )}
              {clip && <video src={video_url(clip)} width={420} height={280} autoPlay loop muted />}
              {example && (
                <>
                  {/* biome-ignore lint/a11y/useMediaCaption: music without words */}
                  <video
                    src={video_url(`demo_${example}`)}
                    width={470}
                    height={300}
                    controls
                    onPlay={({ target }) => pause_others(target)}
                  />
                  <ZuiButton dataReport="midi音乐-示例MIDI添加到当前" onClick={() => add_example(example)}>
                    + {docs_text('add_example_to_midi')}
                  </ZuiButton>
                </>
              )}
            </section>
          );
        })}
      </div>
    </DialogFrame>
  );
}
