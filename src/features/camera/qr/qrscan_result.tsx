/*
 * Renders the text of the latest scan, or a heading that nothing was recognised when that text is
 * empty. A link appears only if `scanned_link` finds a web address in it. Both the link and the
 * button clear the flag that `display_recognition_result` waits for, so the program goes on.
 */
import './qrscan_result.css';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { action_set_show_qrscan_result } from '#document/theatre/theatre_actions.ts';
import { useText } from '#ui_kit/use_text.ts';
import { scanned_link } from './scanned_link.ts';

/** Covers the stage with what the scanner has read. */
export function QrscanResultComponent() {
  const result = useAppSelector((state) => state.camera_state.qrscan_result);
  const dispatch = useDispatch();
  const text = useText();
  const link = scanned_link(result);
  const hide = () => dispatch(action_set_show_qrscan_result(false));
  return (
    <div className="qrscan-result">
      <section>
        <h2>{text(result ? 'qrscan/scan_result_title' : 'qrscan/no_results_were_identified')}</h2>
        {result && <p>{result}</p>}
        {link && (
          <a href={link} target="_blank" rel="noopener noreferrer" onClick={hide}>
            {text('qrscan/visit_the_website')}
          </a>
        )}
      </section>
      <button type="button" onClick={hide}>
        {text('qrscan/click_continue')}
        <small>
          {text('qrscan/not_provided_by_velmora')}, {text('qrscan/please_use_with_caution')}
        </small>
      </button>
    </div>
  );
}
