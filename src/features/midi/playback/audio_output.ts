let output: { context: AudioContext; destination: AudioNode } | undefined;

/** Made on first use. A limiter keeps wide chords from clipping. */
export function get_output() {
  if (!output) {
    const context = new AudioContext();
    const limiter = new DynamicsCompressorNode(context, { threshold: -4, knee: 0, ratio: 20, attack: 0.002 });
    // Takes back what the limiter adds to everything.
    limiter.connect(new GainNode(context, { gain: 0.75 })).connect(context.destination);
    output = { context, destination: limiter };
  }
  return output;
}

/** A page may make sound only after the user has touched it. */
export function activate_audio_context() {
  const { context } = get_output();
  if (context.state === 'suspended') void context.resume();
}
