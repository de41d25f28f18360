// What "make a video of that" refers to: the last report that the agent wrote, or its last answer.
import { win32 } from 'node:path';
import { cutText } from '../../../../shared/text/cut.ts';
import { followUpTarget } from '../../../agent/runs/desk/follow-up.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import type { VideoInput } from '../../video/sources/build-facts.ts';
import { asksForVideo } from '../routing/plain-request.ts';

const STORED_RUNS = 6;
const MIN_ANSWER_CHARS = 120;
const TITLE_CHARS = 80;

const REPORT = String.raw`\.(?:pdf|docx|md|txt|csv|xlsx|json)\b`;
const WINDOWS_REPORT = new RegExp(String.raw`[a-z]:\\[^\r\n:"*?<>|]*?${REPORT}`, 'gi');
/** A slash after a blank begins another path. */
const OTHER_REPORT = new RegExp(String.raw`(?<![\w:/.~])/(?:(?! /)[^\r\n"*?<>|])*?${REPORT}`, 'gi');

/** Where the material comes from, and how the user is told. */
export interface ChosenSource {
  input: VideoInput;
  line: string;
}

/** The last existing report that a text names. */
function reportPathIn(text: string): string | null {
  const paths = text.match(isWindows() ? WINDOWS_REPORT : OTHER_REPORT) ?? [];
  return paths.findLast((path) => statOrNull(path)?.isFile()) ?? null;
}

/** `mayRead` says whether the run may open a file. */
export function lastSource(mayRead: (path: string) => boolean): ChosenSource | null {
  const recent = followUpTarget();
  const stored = listRuns()
    .filter(({ ok, result }) => ok && result?.trim())
    .slice(0, STORED_RUNS);
  // "Make it blue" is about a video when the conversation is.
  const aboutVideo = recent?.earlier?.some(({ said }) => asksForVideo(said));
  const candidates = [...(recent && !recent.failed && !aboutVideo ? [recent] : []), ...stored];
  for (const { task, result } of candidates) {
    const answer = (result ?? '').trim();
    // A video of a video's own "It is ready" would say nothing.
    if (asksForVideo(task)) continue;
    const path = reportPathIn(answer);
    if (path && !mayRead(path)) continue;
    if (path) return { input: { kind: 'file', path }, line: `the report ${fileName(path)}` };
    if (answer.length > MIN_ANSWER_CHARS)
      return {
        input: { kind: 'text', text: answer, title: cutText(task, TITLE_CHARS) },
        line: 'the last answer',
      };
  }
  return null;
}

/** Knows the separators of both systems. */
export function fileName(path: string): string {
  return win32.basename(path);
}
