import { randomBytes } from 'node:crypto';
import type { Service } from './service.ts';

const SIZE = 1024 * 1024;

const WHITE_SQUARE = Buffer.from(
  '/9j/4AAQSkZJRgABAgAAAQABAAD/2wBDAAgEBAQEBAUFBQUFBQYGBgYGBgYGBgYGBgYHBwcICAgHBwcGBgcHCAgICAkJCQgICAgJCQoKCgwM' +
    'CwsODg4RERT/xABLAAEBAAAAAAAAAAAAAAAAAAAABwEBAAAAAAAAAAAAAAAAAAAAABABAAAAAAAAAAAAAAAAAAAAABEBAAAAAAAAAAAAAAAA' +
    'AAAAAP/AABEIAAgACAMBIgACEQADEQD/2gAMAwEAAhEDEQA/AL+AD//Z',
  'base64',
);

/** The image by which the editor measures its network: a JPEG of 1 MiB, filled up with what no proxy can compress. */
export const speed_test: Service = ({ app }) => {
  app.get('/application/detect/detect_new.jpg', (c) =>
    c.body(Buffer.concat([WHITE_SQUARE, randomBytes(SIZE - WHITE_SQUARE.length)]), 200, {
      'content-type': 'image/jpeg',
      'cache-control': 'no-store',
    }),
  );
};
