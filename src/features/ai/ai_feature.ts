/*
 * Registers the AI categories with the editor's blocks, toolbox, extensions and overlays, while
 * the larger code stays behind dynamic imports. install_ai fills the registries with data and with
 * functions that load the rest when they are called. Once start has run, ai_package holds the
 * loaded package, and the flyout panels and the lab's removal hook read it from there. The
 * overlays go another way: each has its own loader, is shown by a condition on the store and
 * closes by dispatching an action.
 */
import { createElement } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { flyout_panels } from '#blocks/toolbox/flyout_panels.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { built_block_xml } from '#blocks/toolbox/toolbox_manage_whitelist.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import type { ToolboxSwitch } from '#document/project_document.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { ai_categories, ai_help } from './ai_categories.ts';
import { action_ai_lab_close } from './ai_lab_state.ts';
import { action_clear_diagrams, action_clear_model_panel } from './ai_state.ts';
import ai from './block_images/ai.svg?inline';
import ai_head from './block_images/ai_head.svg?inline';
import game_ai from './block_images/game_ai.svg?inline';
import { auto_player_blocks } from './blocks/auto_player_blocks.ts';
import { classifier_blocks } from './blocks/classifier_blocks.ts';
import { LAB_BLOCK_TYPES, lab_blocks } from './blocks/lab_blocks.ts';

/**
 * Undefined until the import in start has succeeded, so readers have to check it. The typeof
 * import is a type and loads nothing by itself.
 */
let ai_package: typeof import('./ai_package.ts') | undefined;

async function start() {
  ai_package = await import('./ai_package.ts');
  ai_package.init_ai_module();
}

/** The store has a category's switch on only once the package has started. */
function usePanel(name: 'AiPanelComponent' | 'AiLabPanelComponent', shown_by: ToolboxSwitch) {
  // The hook runs before the condition, so React sees the same hooks on each render. Assigning
  // ai_package causes no render; the change of the switch in the store does.
  const is_on = useAppSelector((state) => state.toolbox_state[shown_by]);
  return is_on && ai_package ? createElement(ai_package[name]) : null;
}

const MatrixPanel = () => usePanel('AiPanelComponent', 'block_ai_classification');
const ModelPanel = () => usePanel('AiLabPanelComponent', 'ai_lab');

export function install_ai() {
  block_images.add({ BLOCK_AI_ICON: ai, BLOCK_GAME_AI_ICON: game_ai, BLOCK_AI_HEAD_ICON: ai_head });
  categories.add(ai_categories);
  added_converters.add({ ai: async () => (await import('./ai_converters.ts')).ai_converters });
  flyout_help_texts.add(ai_help);
  // The blocks are there without the package: previews show them, and so does a project when the package fails to load.
  block_definitions.add({ ...lab_blocks, ...auto_player_blocks, ...classifier_blocks });
  // Any of the three switches leads to the same start, because one package serves them all.
  extensions.add({ ai: { switches: ['ai_lab', 'block_ai_game', 'block_ai_classification'], start } });
  lab_extension_items.add({
    ai_lab: {
      image: '#iconAI20',
      report_name: 'AI2.0',
      is_new: true,
      preview_xml: () => LAB_BLOCK_TYPES.map(built_block_xml).join(''),
      // Without the package there is nothing that could ask, so the removal goes ahead at once.
      // With it, ask_to_clear_ai_lab is handed the removal.
      before_removal: (remove) => (ai_package ? ai_package.ask_to_clear_ai_lab(remove) : remove()),
    },
    block_ai_game: { image: '#icongameai', report_name: 'GameAI' },
  });
  flyout_panels.add({
    ai_widget: { category: 'ai', Panel: MatrixPanel },
    ai_lab_widget: { category: 'ai_lab', Panel: ModelPanel },
  });
  overlays.add({
    ai_lab: {
      place: 'page',
      covers_blocks: true,
      load: async () => (await import('./lab_models/lab_host.tsx')).AILabContainer,
      is_shown: (state) => state.ai_lab_state.visible,
      close: () => app_store.dispatch(action_ai_lab_close()),
    },
    classifier_diagrams: {
      place: 'stage',
      load: async () => (await import('./classifier/training_diagrams.tsx')).ClassifyAIDiagram,
      is_shown: (state) => state.ai_state.diagrams.length > 0,
      close: () => app_store.dispatch(action_clear_diagrams()),
    },
    auto_player_panel: {
      place: 'stage',
      load: async () => (await import('./auto_player/model_panel.tsx')).GameAIDiagram,
      // Closing the panel by its flag keeps the progress in the store, so both are tested. The
      // close below drops the progress itself.
      is_shown: ({ ai_state }) => ai_state.model_panel !== undefined && !ai_state.is_panel_closed,
      close: () => app_store.dispatch(action_clear_model_panel()),
    },
  });
}
