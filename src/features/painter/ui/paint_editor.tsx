import './paint_editor.css';
import { type DragEvent, useCallback, useEffect, useRef, useState } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { useDraft } from '#ui_kit/drafts.ts';
import { keep_tab_inside, useOwnFocus } from '#ui_kit/keep_focus.ts';
import { importDroppedFiles, importMaterialData } from '../flows/import_images.ts';
import { closePainterData, hasUnsavedWork, openPainterData } from '../flows/session.ts';
import type { PainterData } from '../painter_data.ts';
import { type MaterialData, PainterEntrance, PainterProjectType } from '../painter_state.ts';
import { painter_text } from '../painter_text.ts';
import { Artboard } from './artboard.tsx';
import { EditMenus } from './edit_menus.tsx';
import { ExportButton } from './export_button.tsx';
import { FrameDrawer } from './frame_drawer.tsx';
import { IconButton, IconFont } from './icon_font.tsx';
import { Loading, Toast } from './notices.tsx';

type PaintEditorProps = {
  /** A new object starts over. */
  data: PainterData;
  entrance: PainterEntrance;
  /** Each new object adds its images. */
  materialData?: MaterialData;
  onClose: () => void;
  /** The host takes the result, or its failure, and closes the painter when all is well. */
  onExport: (result: Promise<PainterData>) => Promise<void>;
  openMaterialDialog: () => void;
  /** The stage without the edited sprite; the empty text when it cannot be had. */
  screenshot: () => Promise<string>;
};

export function PaintEditor({ data, entrance, materialData, onClose, onExport, ...host }: PaintEditorProps) {
  const panel = useRef<HTMLDivElement>(null);
  const [isSiderVisible, setIsSiderVisible] = useState(entrance !== PainterEntrance.add_sprite);
  const [isDragging, setIsDragging] = useState(false);
  useOwnFocus(panel, true);
  const holdsWork = useCallback(() => hasUnsavedWork(data), [data]);
  useDraft('drawing', holdsWork);
  useEffect(() => {
    openPainterData(data, entrance);
    return closePainterData;
  }, [data, entrance]);
  useEffect(() => {
    if (!materialData?.urls.length) return;
    if (materialData.frame_type === 'multi') setIsSiderVisible(true);
    importMaterialData(materialData);
  }, [materialData]);

  const onDrag = (event: DragEvent) => {
    event.preventDefault();
    event.stopPropagation();
    event.dataTransfer.dropEffect = 'copy';
    setIsDragging(event.type === 'dragover');
    if (event.type === 'drop') importDroppedFiles([...event.dataTransfer.files]);
  };

  return (
    <div id="PaintEditorWrapper" className="painter">
      <div
        ref={panel}
        role="dialog"
        aria-modal
        aria-label={data.name || painter_text('painter/export/new_role')}
        tabIndex={-1}
        className={class_names('painter-panel', isDragging && 'painter-drop-target')}
        onKeyDown={keep_tab_inside}
        onDragOver={onDrag}
        onDragLeave={onDrag}
        onDrop={onDrag}
      >
        {isSiderVisible ? (
          <FrameDrawer onClose={() => setIsSiderVisible(false)} />
        ) : (
          <button
            type="button"
            className="painter-frames-tab"
            aria-label={painter_text('painter/export/style_frame')}
            aria-expanded={false}
            onClick={() => setIsSiderVisible(true)}
          >
            <IconFont type="icon-sprite" />
            <IconFont type="icon-next" />
          </button>
        )}
        <Artboard isScene={data.type === PainterProjectType.scene} {...host} />
        <footer className="painter-footer">
          <EditMenus />
          <ExportButton data={data} onExport={onExport} />
        </footer>
        <IconButton
          className="painter-close"
          iconType="icon-close-thin"
          aria-label={painter_text('painter/close')}
          report="画板-关闭"
          onClick={onClose}
        />
        <Loading />
      </div>
      <Toast />
    </div>
  );
}
