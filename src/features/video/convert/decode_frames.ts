import {
  type EncodedPacket,
  EncodedPacketSink,
  type InputVideoTrack,
  VideoSample,
  type VideoSampleInit,
} from 'mediabunny';

/** Packets that the decoder is given ahead. */
const MAX_WAITING = 4;

/**
 * All frames of a track in their order, for the taker to close. A clip that was cut out of a longer one may begin with
 * frames that need others from before the cut. Like a player, this goes on with the next frames that can be decoded;
 * the library's own sinks fail, or end without a frame.
 */
export async function* decode_frames(track: InputVideoTrack) {
  const config = await track.getDecoderConfig();
  if (!config) throw new Error('The clip cannot be decoded.');
  const place = { rotation: await track.getRotation(), flip: await track.getFlip() };
  const sink = new EncodedPacketSink(track);
  let start = await sink.getFirstKeyPacket();
  while (start) {
    const failed_at: EncodedPacket | undefined = yield* decode_from(start, sink, config, place);
    start = failed_at ? await sink.getNextKeyPacket(failed_at) : null;
  }
}

/** Gives the packet with which the decoder has failed, if it has. */
async function* decode_from(
  start: EncodedPacket,
  sink: EncodedPacketSink,
  config: VideoDecoderConfig,
  place: VideoSampleInit,
) {
  const decoded: VideoSample[] = [];
  let go_on = () => {};
  const decoder = new VideoDecoder({
    output(frame) {
      decoded.push(new VideoSample(frame, place));
      go_on();
    },
    error: () => go_on(),
  });
  decoder.ondequeue = () => go_on();
  decoder.configure(config);
  /** Hands out frames meanwhile: a decoder may wait until its frames are closed. */
  async function* take_while(is_busy: () => boolean) {
    while (decoded.length || is_busy()) {
      yield* decoded.splice(0);
      if (decoded.length === 0 && is_busy()) {
        await new Promise<void>((resolve) => {
          go_on = resolve;
        });
      }
    }
  }
  let last = start;
  try {
    for await (const packet of sink.packets(start)) {
      // It shows before the key frame, and needs what came before that.
      if (packet.timestamp < start.timestamp) continue;
      last = packet;
      decoder.decode(packet.toEncodedVideoChunk());
      yield* take_while(() => decoder.decodeQueueSize > MAX_WAITING && decoder.state === 'configured');
    }
    let is_flushing = true;
    const flushed = decoder.flush().finally(() => {
      is_flushing = false;
      go_on();
    });
    flushed.catch(() => {}); // told below, once its frames are taken
    yield* take_while(() => is_flushing);
    await flushed;
  } catch (error) {
    console.warn('Some frames of a clip are left out', error);
    yield* decoded.splice(0);
    return last;
  }
  decoder.close();
  return undefined;
}
