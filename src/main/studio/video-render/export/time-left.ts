// What the status says while frames are drawn.

/** An estimate from the first few frames would only mislead. */
const FRAMES_TO_JUDGE_BY = 5;

/** Whole seconds, or minutes and seconds from a minute on. */
function duration(ms: number): string {
  const seconds = Math.max(1, Math.round(ms / 1000));
  return seconds < 60 ? `${seconds} s` : `${Math.floor(seconds / 60)} min ${seconds % 60} s`;
}

export function drawingMessage(frame: number, count: number, elapsedMs: number): string {
  const leftMs = (elapsedMs / frame) * (count - frame);
  const estimate = frame > FRAMES_TO_JUDGE_BY && leftMs > 0 ? `, about ${duration(leftMs)} left` : '';
  return `Drawing frame ${frame} of ${count}${estimate}`;
}
