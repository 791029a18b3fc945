// Runs in the frame of `svg_sandbox.ts`, which can do nothing but draw.
async function draw({ url, side, quick, is_load_free }) {
  try {
    const start = performance.now();
    const image = new Image();
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = reject;
      image.src = url;
    });
    const load_time = is_load_free ? 0 : performance.now() - start;
    const { naturalWidth: width, naturalHeight: height } = image;
    const scale = side / Math.max(width, height, 1);
    const canvas = new OffscreenCanvas(Math.ceil(width * scale) || 1, Math.ceil(height * scale) || 1);
    // Drawn at once, and in this process: the graphics card belongs to the page, too.
    const context = canvas.getContext('2d', { willReadFrequently: true });
    const draw = () => {
      const start = performance.now();
      context.clearRect(0, 0, canvas.width, canvas.height);
      context.drawImage(image, 0, 0, canvas.width, canvas.height);
      context.getImageData(0, 0, 1, 1);
      return performance.now() - start;
    };
    // On a busy computer the first time may have been chance. Without a limit, the bitmap is wanted in any case.
    let time = load_time + draw();
    if (quick > 0 && time > quick) time = Math.min(time, load_time + draw());
    const bitmap = time > quick ? await canvas.convertToBlob({ type: 'image/webp', quality: 0.9 }) : undefined;
    return { width, height, time, bitmap };
  } catch {
    return 'broken';
  }
}

addEventListener('message', ({ ports: [port] }) => {
  const answer = (data) => (Array.isArray(data) ? Promise.all(data.map(draw)) : draw(data));
  port.onmessage = async ({ data }) => port.postMessage(data === 'time' ? Date.now() : await answer(data));
});
