import './placeholder_image.css';
import image from '#ui_kit/mascot/velmora_think.svg';

/** Stands where a list has nothing to show. `hint` says what to do next. */
export const PlaceholderImage = ({ text, hint }: { text: string; hint?: string }) => (
  <div className="placeholder-image">
    <img src={image} alt="" />
    <p>{text}</p>
    {hint && <small>{hint}</small>}
  </div>
);
