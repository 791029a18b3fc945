import './footer.css';
import { leafItems, textsIn } from '../document/item_kinds.ts';
import { isVectorItem } from '../geometry/path_operations.ts';
import { painter_text } from '../painter_text.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { type BrushShape, MIN_TIP_WIDTH, setPaperMattingThreshold, setPaperTip } from '../store/paper_slice.ts';
import { opacifySelectedItems, recordRestyling } from '../tools/selection_commands.ts';
import { FontSelect } from './font_select.tsx';
import { IconButton } from './icon_font.tsx';
import { SelectedItemActions } from './selected_item_actions.tsx';
import { RangeSlider } from './slider.tsx';
import { commonValue, StrokeSlider } from './stroke_slider.tsx';

/** The property bar: only what fits the current tool and selection. */
export function EditMenus() {
  const tool = usePainter((state) => state.paper.currentTool);
  return (
    <div className="painter-properties">
      {(tool === 'draw' || tool === 'erase') && <TipPanel key={tool} tool={tool} />}
      {tool === 'matting' && <MattingThresholdSlider />}
      {(tool === 'select' || tool === 'type') && <ItemPanels />}
    </div>
  );
}

const TIP_PANELS = {
  draw: {
    width: 'brushWidth',
    circle: { iconType: 'icon-circleBrush', label: 'circleBrush' },
    rect: { iconType: 'icon-rectBrush', label: 'rectBrush', report: '画板-像素笔选择' },
  },
  erase: {
    width: 'eraserWidth',
    circle: { iconType: 'icon-erase-circle', label: 'circleErase' },
    rect: { iconType: 'icon-erase-rect', label: 'rectErase', report: '画板-像素橡皮擦选择' },
  },
};

function TipPanel({ tool }: { tool: keyof typeof TIP_PANELS }) {
  const { shape, width } = usePainter((state) => state.paper.tips[tool]);
  const zoom = usePainter((state) => state.paper.viewZoom);
  const color = usePainter((state) => state.palette.currentFillColor);
  const panel = TIP_PANELS[tool];
  const option = (name: BrushShape) => (
    <IconButton
      {...panel[name]}
      aria-pressed={shape === name}
      onClick={() => dispatch(setPaperTip({ tool, shape: name }))}
    />
  );
  return (
    <>
      <div className="painter-actions">
        {option('circle')}
        {option('rect')}
      </div>
      <RangeSlider
        label={painter_text(panel.width)}
        value={width}
        minValue={MIN_TIP_WIDTH[shape]}
        maxValue={200}
        onChange={(value) => dispatch(setPaperTip({ tool, width: value }))}
        tips={
          <i
            className="painter-tip"
            data-tool={tool}
            data-shape={shape}
            style={{ color, fontSize: (width * zoom) / 100 }}
          />
        }
      />
    </>
  );
}

function MattingThresholdSlider() {
  const threshold = usePainter((state) => state.paper.mattingThreshold);
  return (
    <div id="mattingThreshold">
      <RangeSlider
        label={painter_text('mattingThreshold')}
        value={threshold}
        minValue={1}
        maxValue={100}
        onChange={(value) => dispatch(setPaperMattingThreshold(value))}
      />
    </div>
  );
}

function ItemPanels() {
  const selection = usePainter((state) => state.paper.selectedItems);
  const typedText = usePainter((state) => state.paper.selectedPointText);
  // The panels read the items themselves, so they follow every change of the drawing.
  usePainter((state) => state.paper.mainLayerState);
  const leaves = leafItems(selection?.items ?? (typedText ? [typedText] : []));
  if (!leaves.length) return null;
  const texts = textsIn(leaves);
  return (
    <>
      <SelectedItemActions selection={selection} />
      <div data-report-click="画板-透明度点击">
        <RangeSlider
          label={painter_text('opacity')}
          unit="%"
          value={commonValue(leaves.map(({ opacity }) => Math.round(opacity * 100))) ?? painter_text('multi')}
          minValue={0}
          maxValue={100}
          onChange={(value) => opacifySelectedItems(value / 100)}
          onAfterChange={recordRestyling}
        />
      </div>
      {leaves.every(isVectorItem) && <StrokeSlider items={leaves} />}
      {texts.length === leaves.length && <FontSelect texts={texts} />}
    </>
  );
}
