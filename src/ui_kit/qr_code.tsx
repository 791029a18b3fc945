import { toString as draw_qr_code } from 'qrcode';
import { useEffect, useState } from 'react';

type QrCodeProps = {
  text: string;
  size: number;
  /** A text too long for this version gets a denser code. */
  version: number;
  level: 'L' | 'M' | 'Q' | 'H';
};

/** Not in the kit's index, which would put the encoder into the first chunk. */
export function QrCode({ text, size, version, level }: QrCodeProps) {
  const [image, set_image] = useState<string>();
  useEffect(() => {
    const options = { type: 'svg', errorCorrectionLevel: level, margin: 4 } as const;
    void draw_qr_code(text, { ...options, version })
      .catch(() => draw_qr_code(text, options))
      .then((svg) => set_image(`data:image/svg+xml,${encodeURIComponent(svg)}`));
  }, [text, version, level]);
  return <img src={image} width={size} height={size} alt={text} />;
}
