declare global {
  /** What `install_fake_camera` offers inside the page. */
  var fake_camera: {
    /** Draws each frame, on 640 × 480. */
    paint(context: CanvasRenderingContext2D): void;
    /** The camera starts when this has settled, like after the browser's question. */
    permission: Promise<void>;
    requests: number;
    tracks: MediaStreamTrack[];
  };
}

/** Runs in the page before its scripts. The camera sees green on its left, and red on its right. */
export function install_fake_camera() {
  globalThis.fake_camera = {
    paint(context) {
      context.fillStyle = '#0f0';
      context.fillRect(0, 0, 320, 480);
      context.fillStyle = '#f00';
      context.fillRect(320, 0, 320, 480);
    },
    permission: Promise.resolve(),
    requests: 0,
    tracks: [],
  };
  navigator.mediaDevices.getUserMedia = async () => {
    fake_camera.requests++;
    await fake_camera.permission;
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
    const context = canvas.getContext('2d') as CanvasRenderingContext2D;
    setInterval(() => fake_camera.paint(context), 33);
    const stream = canvas.captureStream();
    fake_camera.tracks.push(...stream.getTracks());
    return stream;
  };
}
