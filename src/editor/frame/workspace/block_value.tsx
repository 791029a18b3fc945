import { useEffect, useState } from 'react';
import { get_intl } from '#app/i18n/intl.ts';
import { Plyk } from '#plyk';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { value_text } from './value_text.ts';

type Answer = { text: string; left: number; top: number };

/** Between the bubble's top and the block's. */
const HEIGHT = 55;

function answer_of({ block_id, result }: { block_id: string; result: unknown }): Answer | undefined {
  const root = Plyk.mainWorkspace?.get_block_by_id(block_id)?.get_root_block();
  const workspace = document.getElementById('workspace');
  if (!root || !workspace) return undefined;
  const [block, area] = [root.svg_group.getBoundingClientRect(), workspace.getBoundingClientRect()];
  const circular = get_intl().formatMessage({ id: 'circular_list' });
  const { LOGIC_BOOLEAN_TRUE: yes = 'true', LOGIC_BOOLEAN_FALSE: no = 'false' } = Plyk.Msg;
  return {
    text: value_text(result, { yes, no, circular }),
    left: block.left + block.width / 2 - area.left,
    top: block.top - area.top - HEIGHT,
  };
}

/** Shows over a block that was clicked what it answers, for as long as that trial lasts. */
export function BlockValue() {
  const [answer, set_answer] = useState<Answer>();
  useEffect(() => {
    const { block_run_result } = get_vorn().get_event_bus().runtime_data;
    return block_run_result.immediate.sub((event) => set_answer(answer_of(event)));
  }, []);
  useEffect(() => {
    const { stop } = get_vorn().get_event_bus().runtime_manager;
    return stop.immediate.sub(() => set_answer(undefined));
  }, []);
  return (
    <output
      id="block-value"
      className="block-value"
      hidden={!answer}
      data-run-control
      style={{ left: answer?.left, top: answer?.top }}
    >
      <span id="value-text">{answer?.text}</span>
    </output>
  );
}
