import { type CycleRequest, create_cycle_handler } from './training_cycles.ts';

const run_cycle = create_cycle_handler();

self.onmessage = ({ data }: MessageEvent<CycleRequest>) => self.postMessage(run_cycle(data));
