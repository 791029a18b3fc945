/** An image without its pixels: a canvas and the graphics card decode it again for themselves. */
export async function load_undecoded(src: string) {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = reject;
    image.src = src;
  });
  return image;
}
