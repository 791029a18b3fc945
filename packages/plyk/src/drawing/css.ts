// The engine's style sheet. The editor also writes it into images of blocks, which know no variables of the page, so
// everything that blocks need stands here in plain values.
import { shared_colours } from './theme.ts';

/** Chinese fonts set apostrophes and dots as wide as a character, which tears French words apart. */
const marks_font = `
@font-face { font-family: 'Latin Marks'; unicode-range: U+2019, U+2026;
  src: local('Noto Sans'), local('Arial'), local('Liberation Sans'), local('DejaVu Sans'); }`;

const FONT_FAMILY = "'Latin Marks', 'Noto Sans CJK SC', 'Noto Sans SC', 'Noto Sans SC Variable', system-ui, sans-serif";
export const BLOCK_FONT = `500 16px ${FONT_FAMILY}`;
export const NOTE_FONT = `14px ${FONT_FAMILY}`;

export const LIFTED_SHADOW = 'drop-shadow(0 6px 6px rgb(58 42 32 / 0.28))';

export const blocks_css = `${marks_font}
.blocklyText { font: ${BLOCK_FONT}; fill: #fff; white-space: pre; user-select: none; pointer-events: none; }
.blocklyOptionIcon text { font-family: ${FONT_FAMILY}; }
.blocklyOptionIcon svg { overflow: visible; }
.blocklySlotText { fill: ${shared_colours.slot_text}; }
.blocklyDropdownArrow { stroke-width: 2; stroke-linecap: round; stroke-linejoin: round; pointer-events: none; }
.blocklyBlockTranslucent { opacity: 0.4; }
.blocklyBlockHidden { display: none; }
.blocklyNoteText { font: ${NOTE_FONT}; fill: ${shared_colours.slot_text}; white-space: pre; }
`;

const workspace_css = `
.injectionDiv { position: relative; display: flex; width: 100%; height: 100%; overflow: clip; user-select: none;
  -webkit-user-select: none; touch-action: none; }
.blocklySvg { order: 2; flex: 1; min-width: 0; display: block; position: relative; z-index: 0; overflow: hidden;
  outline: none; }
.blocklyMainBackground { stroke: none; }
.blocklyWorkspace { will-change: transform; }
.blocklyGridGround { fill: var(--surface, #fff); }
.blocklyFlyout .blocklyWorkspace { will-change: auto; }
.disable-workspace { opacity: 0.6; }
.blocklyBlock { cursor: grab; }
.blocklyFieldRect { cursor: text; }
.blocklyColourRect { stroke: #fff; stroke-width: 1.5px; }
.blocklyEditing > .blocklyColourRect { stroke: ${shared_colours.landing}; stroke-width: 3px; }
.blocklyFieldRect:has(~ .blocklyDropdownArrow), .blocklyMutationButton, .blocklyColourRect { cursor: pointer; }
.blocklyEditing > .blocklyFieldRect { stroke: ${shared_colours.landing}; stroke-width: 2; }
.blocklyPressed > .blocklyPath { fill: var(--pressed); }
.blocklySelected:not([filter]) > .blocklyPath { stroke: ${shared_colours.slot_text}; stroke-width: 2; }
.blocklyBlock.blocklyEditing > .blocklyPath { stroke: ${shared_colours.landing}; stroke-width: 3; }
.blocklyError > .blocklyPath { filter: url(#blocklyErrorFilter); }
.blocklyError { animation: blockly_shake 300ms ease-in-out; }
@keyframes blockly_shake {
  20%, 70% { translate: -3px 0; }
  45%, 95% { translate: 3px 0; }
}
.blocklyBlockDragSurface { position: absolute; left: 0; top: 0; width: 1px; height: 1px; overflow: visible;
  will-change: transform; z-index: 30; pointer-events: none; }
.blocklyDragging, .blocklyDragging * { cursor: grabbing !important; }
.blocklyLifted { filter: ${LIFTED_SHADOW}; animation: blockly_lift 120ms ease-out; }
@keyframes blockly_lift { from { filter: drop-shadow(0 0 0 rgb(58 42 32 / 0)); } }
.blocklyLanding { pointer-events: none; }
.blocklyLandingOutline { opacity: 0.28; }
.blocklyLandingRing { fill: none; stroke: ${shared_colours.landing}; stroke-width: 4; }
.blocklyScrollbar { position: absolute; z-index: 10; opacity: 0; transition: opacity 200ms; }
.injectionDiv:hover > .blocklyScrollbar, .blocklyScrollbar.blocklyHeld { opacity: 1; }
.blocklyScrollbar > * { position: relative; width: 100%; height: 100%; }
.blocklyScrollbar > ::after { content: ''; position: absolute; inset: 4px; border-radius: 4px;
  background: rgb(122 118 134 / 0.35); transition: background 120ms; }
.blocklyScrollbar:hover > ::after, .blocklyScrollbar.blocklyHeld > ::after { background: rgb(122 118 134 / 0.6); }
@media (hover: none) { .blocklyScrollbar { opacity: 1; } }
.blocklyNote { cursor: grab; }
.blocklyBlockNote { cursor: text; }
.blocklyNoteFold { cursor: pointer; }
.blocklyNoteFold path, .blocklyNoteLines { fill: none; stroke: rgb(51 49 59 / 0.5); stroke-width: 2; stroke-linecap: round; }
.blocklyNoteFold:hover path { stroke: ${shared_colours.slot_text}; }
.blocklyNoteInput { display: block; box-sizing: border-box; padding: 8px 12px; border: 0; border-radius: 0 0 8px 8px;
  outline: none; resize: none; font: ${NOTE_FONT}; line-height: 20px; color: ${shared_colours.slot_text}; }
.blocklyWidgetDiv { position: fixed; z-index: 1000; }
.blocklyWidgetDiv:empty { display: none; }
.blocklyContextMenu { min-width: 96px; max-height: calc(100vh - 16px); overflow: auto; padding: 5px 0; margin: 0;
  border-radius: 6px; background: var(--surface, #fff); color: var(--ink, #33313b);
  box-shadow: var(--shadow-float, 0 8px 24px rgb(33 35 38 / 0.14), 0 1px 3px rgb(33 35 38 / 0.1));
  font: 14px/20px ${FONT_FAMILY}; outline: none; }
.blocklyMenuItem { display: flex; align-items: center; box-sizing: border-box; height: 36px; padding: 0 20px;
  white-space: nowrap; cursor: pointer; }
.blocklyMenuItem[data-colour]::before { content: ''; width: 16px; height: 16px; margin-right: 10px; border-radius: 4px;
  background: var(--colour); }
.blocklyMenuItem:hover, .blocklyMenuItem:focus { background: var(--tint, #f4f3f7); outline: none; }
.blocklyMenuItem[aria-disabled='true'] { opacity: 0.3; cursor: not-allowed; background: none; }
.blocklyMenuItem[aria-current] { background: var(--tint, #f4f3f7); font-weight: 700;
  box-shadow: inset 4px 0 var(--accent, #ff7b2e); }
.blocklyMenuGroup { padding: 8px 20px 4px; color: var(--ink-quiet, #8c7f77); font-size: 12px; cursor: default; }
.blocklyMenuLine { height: 1px; margin: 5px 0; background: var(--hairline, #e9e7ee); }
.blocklyTooltipDiv { position: fixed; z-index: 1001; max-width: 280px; padding: 8px 12px; border-radius: 6px;
  background: var(--tip, #33313b); color: #fff; font: 14px/20px ${FONT_FAMILY}; white-space: pre-line;
  pointer-events: none; }
.blocklyHtmlInput { display: block; box-sizing: border-box; padding: 0 0 0.14em; border: 0; border-radius: 100px;
  outline: 0; box-shadow: 0 0 0 3px ${shared_colours.landing}; background: #fff; color: ${shared_colours.slot_text}; text-align: center;
  font: ${BLOCK_FONT}; }
.blocklyInputHint { position: absolute; bottom: calc(100% + 10px); left: 50%; translate: -50%; padding: 4px 12px;
  border-radius: 6px; background: var(--surface, #fff); color: var(--error, #d63a25); white-space: nowrap;
  font: 700 14px/20px ${FONT_FAMILY}; box-shadow: var(--shadow-float, 0 8px 24px rgb(33 35 38 / 0.14)); }
.blocklyColourInput { width: 1px; height: 1px; padding: 0; border: 0; opacity: 0; }
@media (any-pointer: coarse) { .blocklyMutationButton > circle { stroke: transparent; stroke-width: 12; } }
@media (prefers-reduced-motion: reduce) {
  .blocklyError, .blocklyLifted { animation: none; }
}
`;

const toolbox_css = `
.blocklyToolboxDiv { position: relative; z-index: 16; order: 0; flex: none; display: flex; flex-direction: column;
  box-sizing: border-box; width: 112px; height: 100%; padding: 8px 0; background: var(--surface, #fff);
  border: solid var(--hairline, #ebe5e1); border-width: 0 1px; }
.blocklyTreeRoot { flex: 0 1 auto; min-height: 0; overflow: hidden auto; touch-action: pan-y; scrollbar-width: none; }
.blocklyTreeRow { display: flex; align-items: center; gap: 8px; box-sizing: border-box; height: 40px; padding: 0 4px 0 12px;
  font: 12px/16px ${FONT_FAMILY}; color: var(--ink-soft, #59514c); cursor: pointer; }
.blocklyTreeRow:hover { background: var(--tint, #fff1e9); }
.blocklyTreeRow:focus-visible { outline: 2px solid var(--focus, #338bff); outline-offset: -2px; }
.blocklyTreeSelected { background: var(--tint-strong, #ffe9dc); color: var(--ink, #262321); font-weight: 700; }
.blocklyTreeIcon { flex: none; display: flex; width: 20px; height: 20px; }
.blocklyTreeIcon > * { width: 100%; height: 100%; }
.blocklyTreeLabel { min-width: 0; overflow: hidden; text-overflow: ellipsis; }
.blocklyFlyoutFrame { position: relative; z-index: 15; order: 1; flex: none; width: 0; height: 100%; }
.blocklyFlyoutDocked:has(> .blocklyFlyout:not(.blocklyFlyoutHidden)) { width: var(--flyout-width); }
.blocklyFlyout { position: relative; width: var(--flyout-width); height: 100%;
  box-shadow: var(--flyout-shadow, 8px 0 24px rgb(33 35 38 / 0.1)); }
.blocklyFlyoutHidden { display: none; }
.blocklyFlyoutDrawing { display: block; width: 100%; height: 100%; overflow: visible; outline: none; }
.blocklyFlyoutPanels, .blocklyFlyoutPanels > * { position: absolute; left: 0; top: 0; width: max-content; }
.blocklyFlyoutDocked > .blocklyFlyout { box-shadow: 1px 0 0 var(--hairline, #ebe5e1); }
.blocklyFlyout .blocklyHover { filter: drop-shadow(0 2px 2px rgb(58 42 32 / 0.24)); }
.blocklyFlyoutBackground { fill: var(--surface, #fff); }
.blocklySvg[enable-animation='true'] ~ .blocklyFlyoutFrame > .blocklyFlyout:not(.blocklyFlyoutAtOnce) {
  animation: blockly_open 200ms cubic-bezier(0.2, 0, 0.2, 1); }
@keyframes blockly_open { from { transform: translateX(-24px); opacity: 0; } }
.blocklyFlyoutLabel { font: 14px ${FONT_FAMILY}; fill: var(--ink-soft, #59514c); }
.blocklyFlyoutLabel > text { dominant-baseline: central; white-space: pre; user-select: none; }
.blocklyFlyoutText { fill: var(--ink, #262321); }
.blocklyFlyoutButton { cursor: pointer; }
.blocklyFlyoutButton:focus-visible { outline: 2px solid var(--focus, #338bff); border-radius: 4px; }
.blocklyFlyoutButton:hover { fill: var(--accent-text, #e66013); }
.blocklyFlyoutLine { fill: none; stroke: var(--hairline, #ebe5e1); }
@media (prefers-reduced-motion: reduce) { .blocklyFlyout { animation: none !important; } }
`;

export const css_text = blocks_css + workspace_css + toolbox_css;

/** Puts the style sheet into the page, once. */
export function install_css() {
  const id = 'blockly_css';
  if (!document.getElementById(id)) {
    const style = document.createElement('style');
    style.id = id;
    style.textContent = css_text;
    document.head.prepend(style);
  }
}
