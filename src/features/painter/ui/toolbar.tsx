import { useRef, useState } from 'react';
import { usePressOutside } from '#ui_kit/use_press_outside.ts';
import { project } from '../document/paint_project.ts';
import { IMPORT_TYPES, importImageFile } from '../flows/import_images.ts';
import { painter_text } from '../painter_text.ts';
import { dispatch, getState, usePainter } from '../store/painter_store.ts';
import { setTavlonHistoryColor } from '../store/palette_slice.ts';
import type { ToolName } from '../store/paper_slice.ts';
import { addItems } from '../tools/selection_commands.ts';
import { switchTool, tools } from '../tools/toolset.ts';
import { IconButton, IconFont, symbolPaths } from './icon_font.tsx';
import { createShape, GRAPH_SHAPE_IDS } from './shape_presets.ts';

function takeCurrentColor() {
  const color = getState().palette.currentFillColor;
  dispatch(setTavlonHistoryColor(color));
  return color;
}

function addShape(id: string) {
  addItems([createShape(id, symbolPaths(`graph-${id}`).join(''), project.view.center, takeCurrentColor())]);
}

function addText() {
  takeCurrentColor();
  tools.type.edit(tools.type.createPointText(project.view.center, painter_text('velmora')));
  tools.type.element.select();
}

export function Toolbar({ isScene, openMaterialDialog }: { isScene: boolean; openMaterialDialog: () => void }) {
  const current = usePainter(({ paper }) => (paper.isGrabbing ? undefined : paper.currentTool));
  const [hasShapePanel, setHasShapePanel] = useState(false);
  /** The shape button is lit until the user turns to the canvas; its panel stays. */
  const [isChoosingShape, setIsChoosingShape] = useState(false);
  const bar = usePressOutside(isChoosingShape, () => setIsChoosingShape(false));
  const fileInput = useRef<HTMLInputElement>(null);

  const toolButton = (tool: ToolName, icon: string, label: string, report?: string) => (
    <IconButton
      iconType={icon}
      label={label}
      report={report}
      aria-pressed={current === tool && !isChoosingShape}
      onClick={() => {
        setIsChoosingShape(false);
        if (tool !== 'select') setHasShapePanel(false);
        switchTool(tool);
        if (tool === 'type' && current !== tool) addText();
      }}
    />
  );
  const toggleShapes = () => {
    switchTool('select');
    setHasShapePanel(!(isChoosingShape && hasShapePanel));
    setIsChoosingShape(true);
  };

  return (
    <div ref={bar} className="painter-toolbar">
      {toolButton('select', 'icon-select', 'select')}
      <IconButton iconType="icon-graph" label="graph" aria-pressed={isChoosingShape} onClick={toggleShapes} />
      {hasShapePanel && current === 'select' && <GraphPopover />}
      {toolButton('draw', 'icon-brush', 'brush', '画板-画笔')}
      {toolButton('erase', 'icon-eraser', 'eraser', '画板-橡皮')}
      {toolButton('type', 'icon-text', 'text', '画板-文字')}
      <IconButton
        iconType="icon-image"
        label="import"
        report="画板-图片上传"
        onClick={() => {
          switchTool('select');
          fileInput.current?.click();
        }}
      />
      <IconButton
        iconType="icon-material"
        label="materialLibrary"
        report="画板-素材库按钮"
        onClick={openMaterialDialog}
      />
      {!isScene && toolButton('sight', 'icon-sight', 'center', '画板-中心点')}
      <input
        ref={fileInput}
        type="file"
        hidden
        accept={IMPORT_TYPES.join(', ')}
        onChange={({ currentTarget: input }) => {
          if (input.files?.[0]) importImageFile(input.files[0]);
          input.value = '';
        }}
      />
    </div>
  );
}

const GraphPopover = () => (
  <div className="painter-popover painter-shapes">
    {GRAPH_SHAPE_IDS.map((id, index) => (
      <button
        key={id}
        type="button"
        className="painter-button"
        aria-label={`${painter_text('graph')} ${index + 1}`}
        data-report-click={`画板-图形-${id}`}
        onClick={() => addShape(id)}
      >
        <IconFont type={`graph-${id}`} />
      </button>
    ))}
  </div>
);
