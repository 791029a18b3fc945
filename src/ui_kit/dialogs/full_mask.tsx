import './full_mask.css';

/** Takes every press in the window, unseen. */
export const FullMask = () => <div id="mask" />;
