import './loading_cover.css';
import { useText } from '#ui_kit/use_text.ts';
import { ThemedSpinner } from './themed_spinner.tsx';

/** Covers the page while a large part of the editor loads. A wait of less than a second shows nothing. */
export function LoadingCover() {
  const text = useText();
  return (
    <div className="loading-cover">
      <p role="status">
        <ThemedSpinner size={40} theme_color={['0', 's2']} />
        {text('material_dialog/content/loading')}
      </p>
    </div>
  );
}
