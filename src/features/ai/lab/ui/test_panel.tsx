import { useRef, useState } from 'react';
import { percent_text } from '#app/utils/texts.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { class_color } from '../../charts/class_colors.ts';
import { keep_number_signs, typed_number } from '../../data/number_text.ts';
import { predict } from '../../lab_models/prediction.ts';
import { show_lab_notice } from '../notices.ts';
import { useLab } from './lab_context.ts';

/** Lets the user ask the trained model about values of their own. */
export function AILabTestPanel() {
  const { model } = useLab();
  const [input, set_input] = useState(() => model.features.map(() => '0'));
  const [probabilities, set_probabilities] = useState<readonly number[]>();
  const [is_open, set_is_open] = useState(true);
  const last_value = useRef('');

  function test() {
    const values = input.map(typed_number);
    if (!values.every((value) => value !== undefined)) return show_lab_notice('feature_is_needed_to_predict');
    set_probabilities(predict(model, values) ?? []);
  }
  const ranked =
    probabilities &&
    model.classifications
      .map((name, index) => ({ name, color: class_color(index), probability: probabilities[index] || 0 }))
      .sort((a, b) => b.probability - a.probability);

  return (
    <section className="ai-lab-test ai-lab-card" aria-label={lab_text('test')}>
      <h3>
        <button type="button" aria-expanded={is_open} onClick={() => set_is_open(!is_open)}>
          {lab_text('test')}
          <Icon id={is_open ? '#iconxiala' : '#iconshangla'} size={14} />
        </button>
      </h3>
      <div hidden={!is_open}>
        <div className="ai-lab-test-inputs">
          {model.features.map((name, index) => (
            <label key={name}>
              <span>{name}</span>
              <TypedInput
                className="ai-lab-field"
                inputMode="decimal"
                value={input[index]}
                onFocus={({ currentTarget }) => {
                  last_value.current = currentTarget.value;
                  currentTarget.select();
                }}
                onChange={({ currentTarget }) => set_input(input.with(index, keep_number_signs(currentTarget.value)))}
                onKeyDown={({ key }) => key === 'Enter' && test()}
                onBlur={({ currentTarget: { value } }) =>
                  set_input(input.with(index, String(typed_number(value) ?? last_value.current)))
                }
              />
            </label>
          ))}
        </div>
        <ZuiButton size="sm" width="100%" dataReport="AI2-测试" onClick={test}>
          {lab_text('test')}
        </ZuiButton>
        {ranked && (
          <table>
            <caption>
              {lab_text('result')} <b>{ranked[0]?.name}</b>
            </caption>
            <thead>
              <tr>
                <th>{lab_text('classification')}</th>
                <th>{lab_text('probability')}</th>
              </tr>
            </thead>
            <tbody>
              {ranked.map(({ name, color, probability }) => (
                <tr
                  key={name}
                  style={{
                    backgroundImage: `linear-gradient(${color}33 0 0)`,
                    backgroundSize: `${100 * probability}%`,
                  }}
                >
                  <td>{name}</td>
                  <td>{percent_text(probability, 1, 2)}%</td>
                </tr>
              ))}
            </tbody>
          </table>
        )}
      </div>
    </section>
  );
}
