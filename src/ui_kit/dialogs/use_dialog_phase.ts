import { useLayoutEffect, useRef, useState } from 'react';

type DialogPhase = 'never shown' | 'opening' | 'open' | 'closing' | 'hidden';
export type DialogAnswer = 'ok' | 'cancel';

type PhaseProps = {
  show: boolean;
  closeAnimation?: boolean;
  onOk?: () => void;
  onCancel?: () => void;
  onOpen?: () => void;
  onClose?: () => void;
};

/** How a dialog comes and goes: by its `show`, by an answer, and by being removed. */
export function useDialogPhase(props: PhaseProps) {
  const { show } = props;
  const [phase, set_phase] = useState<DialogPhase>(show ? 'opening' : 'never shown');
  // What events and the removal need to know before the next drawing.
  const latest = useRef({ props, phase, was_shown: show, answer: undefined as DialogAnswer | undefined });

  const enter = (next: DialogPhase) => {
    latest.current.phase = next;
    set_phase(next);
  };
  const finish_closing = () => {
    const { props, answer } = latest.current;
    enter('hidden');
    if (answer === 'ok') props.onOk?.();
    if (answer === 'cancel') props.onCancel?.();
    props.onClose?.();
  };
  const close = (answer?: DialogAnswer) => {
    if (latest.current.phase !== 'opening' && latest.current.phase !== 'open') return;
    latest.current.answer = answer;
    if (latest.current.props.closeAnimation === false) finish_closing();
    else enter('closing');
  };
  const finish_animation = () => {
    if (latest.current.phase === 'closing') finish_closing();
    else if (latest.current.phase === 'opening') {
      enter('open');
      latest.current.props.onOpen?.();
    }
  };

  useLayoutEffect(() => {
    const { was_shown } = latest.current;
    Object.assign(latest.current, { props, was_shown: show });
    if (show && !was_shown) enter('opening');
    if (!show && was_shown) close();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only on removal; what it reaches stays the same
  useLayoutEffect(
    () => () => {
      if (latest.current.props.closeAnimation === false) close();
    },
    [],
  );
  return { phase, close, finish_animation };
}
