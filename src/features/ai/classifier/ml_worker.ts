import { type TrainingRequest, train_passes } from './training_passes.ts';

self.onmessage = ({ data }: MessageEvent<TrainingRequest>) => self.postMessage(train_passes(data));
