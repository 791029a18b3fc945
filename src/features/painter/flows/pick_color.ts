import { dispatch } from '../store/painter_store.ts';
import { setPaletteColorPick } from '../store/palette_slice.ts';

/** Starts the eyedropper. Gives the colour that is clicked on the canvas, or the empty text. */
export const pickCanvasColor = () =>
  new Promise<string>((resolve) => {
    const finish = (color: string) => {
      dispatch(setPaletteColorPick(undefined));
      resolve(color);
    };
    dispatch(setPaletteColorPick({ finish }));
  });
