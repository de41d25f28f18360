// Live previews and spoken requests are transcribed one at a time.

let lastJob: Promise<unknown> = Promise.resolve();

/** A job's failure reaches its own caller, and holds up no later job. */
export function enqueueTranscribe<T>(job: () => Promise<T>): Promise<T> {
  const result = lastJob.then(job);
  lastJob = result.catch(() => {});
  return result;
}
