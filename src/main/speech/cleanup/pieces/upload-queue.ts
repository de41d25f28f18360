// Keeps the uploads of all dictations together to a few at a time, in the order they were asked for.

const MAX_UPLOADS_IN_FLIGHT = 3;

let inFlight = 0;
const waiting: (() => void)[] = [];

/** @public Nothing calls it yet */
export function uploadsInFlightNow(): number {
  return inFlight;
}

export function uploadsAreWaiting(): boolean {
  return waiting.length > 0;
}

export async function withUploadSlot<T>(upload: () => Promise<T>): Promise<T> {
  if (inFlight < MAX_UPLOADS_IN_FLIGHT) inFlight++;
  else await new Promise<void>((granted) => waiting.push(granted));
  try {
    return await upload();
  } finally {
    // The slot passes straight to the oldest waiter, so that no newcomer can take it first.
    const next = waiting.shift();
    if (next) next();
    else inFlight--;
  }
}
