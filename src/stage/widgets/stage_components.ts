import type { StageCore } from '../core/stage_core.ts';
import { ActorDialogManager } from './actor_dialog_manager.ts';
import { ActorEditor } from './actor_editor.ts';
import { BorderBox } from './border_box.ts';
import { CooperationBoxContainer } from './cooperation_box_container.ts';
import { DataWidgetContainer } from './data_widget_container.ts';
import { FennLoadingBanner } from './fenn_loading_banner.ts';
import { SelectionDialog } from './selection_dialog.ts';
import { StageDialog } from './stage_dialog.ts';
import { StageGrid } from './stage_grid.ts';

/** Everything on the stage that is no scene and no actor, in drawing order. */
export class StageComponents {
  private readonly grid: StageGrid;
  private readonly border_box: BorderBox;
  private readonly cooperation_container: CooperationBoxContainer;
  private readonly draggable_container: DataWidgetContainer;
  private readonly editor: ActorEditor;
  private readonly actor_dialog_manager: ActorDialogManager;
  private readonly stage_dialog: StageDialog;
  private readonly selection_dialog: SelectionDialog;
  private readonly fenn_loader: FennLoadingBanner;

  constructor({ app, data }: StageCore) {
    this.grid = new StageGrid(app);
    this.border_box = new BorderBox(app, data);
    this.cooperation_container = new CooperationBoxContainer(app, data, {
      icon: 'team-icon-roadblock1',
      color: '#FF7B2E',
    });
    this.draggable_container = new DataWidgetContainer(app);
    this.editor = new ActorEditor(app, data);
    this.actor_dialog_manager = new ActorDialogManager(app, data);
    this.stage_dialog = new StageDialog(app, data);
    this.selection_dialog = new SelectionDialog(app);
    this.fenn_loader = new FennLoadingBanner(app);
  }

  get_grid() {
    return this.grid;
  }

  get_border_box() {
    return this.border_box;
  }

  get_cooperation_container() {
    return this.cooperation_container;
  }

  get_draggable_container() {
    return this.draggable_container;
  }

  get_editor() {
    return this.editor;
  }

  get_actor_dialog_manager() {
    return this.actor_dialog_manager;
  }

  get_stage_dialog() {
    return this.stage_dialog;
  }

  get_selection_dialog() {
    return this.selection_dialog;
  }

  get_fenn_loader() {
    return this.fenn_loader;
  }
}
