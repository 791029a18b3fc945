import './artboard.css';
import { type MouseEvent, type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import { project } from '../document/paint_project.ts';
import { getState, usePainter } from '../store/painter_store.ts';
import { tools } from '../tools/toolset.ts';
import { listenToCanvas, pointOf } from './canvas_input.ts';
import { ColorDisk } from './color_disk.tsx';
import { ColorPicker } from './color_picker.tsx';
import { ContextMenu, type MenuPlace } from './context_menu.tsx';
import { PreviewButton, UndoRedoButtons, ZoomGrabButtons } from './corner_buttons.tsx';
import { listenToHotkeys } from './hotkey_handler.ts';
import { Toolbar } from './toolbar.tsx';

type ArtboardProps = { isScene: boolean; openMaterialDialog: () => void; screenshot: () => Promise<string> };

/** The canvas, and the controls that float over it. */
export function Artboard({ isScene, openMaterialDialog, screenshot }: ArtboardProps) {
  const surface = useRef<HTMLDivElement>(null);
  const colorPick = usePainter((state) => state.palette.colorPick);
  const [menu, setMenu] = useState<MenuPlace>();
  useLayoutEffect(() => {
    if (!surface.current) return;
    const listening = new AbortController();
    surface.current.append(...project.canvases, tools.type.element);
    listenToCanvas(surface.current, listening.signal);
    listenToHotkeys(listening.signal);
    return () => listening.abort();
  }, []);

  const openMenu = (event: MouseEvent) => {
    event.preventDefault();
    const { currentTool, selectedPointText, isGrabbing } = getState().paper;
    if (isGrabbing || !(currentTool === 'select' || (currentTool === 'type' && !selectedPointText))) return;
    const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
    const point = pointOf(event.currentTarget, event);
    setMenu({ x: event.clientX - left, y: event.clientY - top, width, height, point });
  };
  /** A finger that has opened the menu by resting may still drag, further than it trembles. */
  const closeMenuByDrag = (event: PointerEvent) => {
    const way = menu ? pointOf(event.currentTarget, event).getDistance(menu.point) * project.view.zoom : 0;
    if (event.pointerType === 'touch' && way > 8) setMenu(undefined);
  };

  return (
    <div id="artboard" className="painter-artboard">
      <div
        id="rootCanvas"
        ref={surface}
        role="application"
        tabIndex={-1}
        onContextMenu={openMenu}
        onPointerMove={closeMenuByDrag}
      />
      <Toolbar isScene={isScene} openMaterialDialog={openMaterialDialog} />
      <ColorDisk />
      <UndoRedoButtons />
      <div className="painter-corner painter-view-buttons">
        {!isScene && <PreviewButton screenshot={screenshot} />}
        <ZoomGrabButtons />
      </div>
      {menu && <ContextMenu place={menu} close={() => setMenu(undefined)} />}
      {colorPick && <ColorPicker finish={colorPick.finish} />}
    </div>
  );
}
