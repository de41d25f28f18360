// What the status says while frames are drawn.
import { said, type Said } from '../../../../shared/language/said.ts';

/** An estimate from the first few frames would only mislead. */
const FRAMES_TO_JUDGE_BY = 5;

function timeLeft(ms: number): Said {
  const seconds = Math.max(1, Math.round(ms / 1000));
  if (seconds < 60) return said('about {seconds} s left', { seconds });
  return said('about {minutes} min {seconds} s left', {
    minutes: Math.floor(seconds / 60),
    seconds: seconds % 60,
  });
}

export function drawingMessage(frame: number, count: number, elapsedMs: number): Said {
  const values = { frame, total: count };
  const leftMs = (elapsedMs / frame) * (count - frame);
  return frame > FRAMES_TO_JUDGE_BY && leftMs > 0
    ? said('Drawing frame {frame} of {total}, {left}', { ...values, left: timeLeft(leftMs) })
    : said('Drawing frame {frame} of {total}', values);
}
