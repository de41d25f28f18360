// What is heard in a planned video, word by word: for its subtitles, and for whoever edits the file later.
import { asNumber } from '../../../shared/basics/records.ts';
import { splitWords, upperFirst } from '../../../shared/text/strings.ts';
import { SENTENCE_END, type TimedWord } from '../../../shared/video/footage/caption-lines.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { Timeline, TimelineScene } from '../../../shared/video/timeline.ts';

/** Seconds into a scene until its voice begins, when it has not faded in before. */
const LONGEST_WAIT = 0.25;

/** When a scene's voice starts: once it has faded in, but soon. */
export function voiceStartSec(
  { start, crossIn }: Pick<TimelineScene, 'start' | 'crossIn'>,
  fps: number,
): number {
  return (start + Math.min(crossIn, Math.round(fps * LONGEST_WAIT))) / fps;
}

/** Of a line that is read only its length is known. Each word takes its share by its letters. */
function readWords(line: string, startMs: number, lengthMs: number): TimedWord[] {
  let letters = 0;
  const timeAt = () => startMs + (lengthMs * letters) / (line.length + 1);
  return splitWords(line).map((text) => {
    const s = timeAt();
    letters += text.length + 1;
    return { text, s, e: timeAt() };
  });
}

/** What is said in a clip from one moment to another, as its scene plays it. */
function clipWords(words: readonly TimedWord[], fromMs: number, toMs: number, startMs: number): TimedWord[] {
  return words
    .filter(({ s, e }) => (s + e) / 2 >= fromMs && (s + e) / 2 < toMs)
    .map(({ text, s, e }) => ({
      text,
      s: startMs + Math.max(s, fromMs) - fromMs,
      e: startMs + Math.min(e, toMs) - fromMs,
    }));
}

/** Times are in milliseconds of the video. */
export function spokenWords(
  { storyboard, assets }: VideoProject,
  { fps, scenes }: Timeline,
  voiceover: boolean,
): TimedWord[] {
  const frameMs = 1000 / fps;
  let last = '';
  const words = scenes.flatMap((laid): TimedWord[] => {
    const { slots = {}, vo = '' } = storyboard.scenes.find(({ id }) => id === laid.id) ?? {};
    if (voiceover && laid.vo) return readWords(vo, 1000 * voiceStartSec(laid, fps), 1000 * laid.vo.durSec);
    const clip = laid.t === 'clip' && slots.volume !== 0 && assets.find(({ id }) => id === slots.video);
    if (!clip) return [];
    const fromMs = 1000 * asNumber(slots.from);
    const toMs = Math.min(1000 * asNumber(slots.to, Infinity), fromMs + laid.dur * frameMs);
    const [first, ...others] = clipWords(clip.words ?? [], fromMs, toMs, laid.start * frameMs);
    if (!first) return [];
    // It may begin within a sentence, or go on with one.
    const isNew = !last || SENTENCE_END.test(last);
    last = others.at(-1)?.text ?? first.text;
    return [isNew ? { ...first, text: upperFirst(first.text) } : first, ...others];
  });
  return words.toSorted((one, other) => one.s - other.s);
}
