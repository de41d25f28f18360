// Saves the drawn frames of graphics as pictures, so that the main process stays free.
import { serveWorker } from '../../../core/workers/serve.ts';
import { saveFrame } from './save-frame.ts';

const api = { saveFrame };

export type OverlayFramesApi = typeof api;

serveWorker(api);
