/** Runs on the audio thread and sends every block of its input to the page. */
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: typeof AudioWorkletProcessor): void;

class Capture extends AudioWorkletProcessor {
  process([input]: Float32Array[][]) {
    if (input?.[0]) this.port.postMessage(input[0]);
    return true;
  }
}

registerProcessor('capture', Capture);
