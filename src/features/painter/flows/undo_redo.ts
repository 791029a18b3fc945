import { report_click } from '#app/reports/analytics.ts';
import { project } from '../document/paint_project.ts';
import { getState } from '../store/painter_store.ts';
import { currentHistory, settleTools, undoUnfinished } from '../tools/toolset.ts';

export async function stepHistory(direction: 'undo' | 'redo') {
  report_click(direction === 'undo' ? '画板-撤销' : '画板-重做');
  if (getState().paper.isGrabbing) return;
  if (currentHistory() === project.mainLayer) {
    if (direction === 'undo' && undoUnfinished()) return;
    // Work in progress becomes a step first, so that it is what goes. If there is none, only the tool goes.
    const { snapshot } = project.mainLayer;
    if (settleTools() && snapshot === project.mainLayer.snapshot) return;
    if (project.mainLayer.afterReplacement) await project.mainLayer.afterReplacement;
  }
  const history = currentHistory();
  history[direction]();
  // A tool's own step changes the drawing only once the tool is left.
  project.announce(history === project.mainLayer ? 'MAIN_LAYER_UPDATE' : 'MAIN_LAYER_CHANGE');
}
