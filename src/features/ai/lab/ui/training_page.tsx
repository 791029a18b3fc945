import './training_page.css';
import { report_click } from '#app/reports/analytics.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { lab_text } from '../../ai_text.ts';
import { Footer } from './controls.tsx';
import { useLab } from './lab_context.ts';
import { AILabNetworkDiagram } from './network_diagram.tsx';
import { ResultView } from './result_view.tsx';
import { AILabTestPanel } from './test_panel.tsx';
import { TrainingControls } from './training_controls.tsx';

export function AILabTrainingPage({ on_edit_data, on_finish }: { on_edit_data(): void; on_finish(): void }) {
  const { model, training } = useLab();
  const is_trained = training.training_status === 'stopped';
  function finish() {
    report_click('AI2-完成训练');
    on_finish();
  }
  return (
    <>
      <TrainingControls on_edit_data={on_edit_data} />
      <div className="ai-lab-previews">
        <section className="ai-lab-input ai-lab-card">
          <h3>{lab_text('input_title')}</h3>
          <ul>
            {model.features.map((name) => (
              <li key={name}>{name}</li>
            ))}
          </ul>
        </section>
        <AILabNetworkDiagram />
        <ResultView />
        {is_trained && <AILabTestPanel />}
      </div>
      <Footer tip="training_tips">
        <ZuiButton disable={!is_trained} onClick={finish}>
          {lab_text('complete')}
        </ZuiButton>
      </Footer>
    </>
  );
}
