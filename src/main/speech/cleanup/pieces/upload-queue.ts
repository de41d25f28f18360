// Keeps the uploads of all dictations together to a few at a time, in the order they were asked for.
import { JobQueue } from '../../../../shared/basics/job-queue.ts';

const MAX_UPLOADS_IN_FLIGHT = 3;

const uploads = new JobQueue(MAX_UPLOADS_IN_FLIGHT);

/** @public Tests wait for the uploads with it */
export function uploadsInFlightNow(): number {
  return uploads.running;
}

export function uploadsAreWaiting(): boolean {
  return uploads.hasWaiting;
}

export function withUploadSlot<T>(upload: () => Promise<T>): Promise<T> {
  return uploads.run(upload);
}
