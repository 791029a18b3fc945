import { StageCore } from './core/stage_core.ts';
import { StageComponents } from './widgets/stage_components.ts';

/** The stage with its widgets. */
export class TavlonStage extends StageCore {
  readonly components = new StageComponents(this);
}
