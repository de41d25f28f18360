// The tool that gives the agent the words of a recording on this computer.
import { onFile } from '../../../../shared/agent/step-words.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../../agent/tools/tool.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { missingText } from '../hearing/missing.ts';
import { stamp } from '../transcript/clock.ts';
import { type MediaTranscript, transcribeVideo } from './transcribe-video.ts';

/** Listening to 90 minutes takes as long as the service needs for it. */
export const LISTENING_LIMIT_MS = 25 * MINUTE_MS;
const MAX_CHARS = 16_000;

/** Cut between two lines, with the time of the first that is left out. */
function cutLines(text: string, room: number): { shown: string; cutAt?: string } {
  if (text.length <= room) return { shown: text };
  const end = text.lastIndexOf('\n', room);
  const shown = text.slice(0, end > 0 ? end : room);
  const next = text.slice(shown.length).trimStart();
  return { shown, cutAt: /^\[([\d:.]+)/.exec(next)?.[1] ?? /\[([\d:.]+)–[^\n]*$/.exec(shown)?.[1] };
}

/** What the model must know stands at the top, because a long answer is cut again at its end. */
function describe({ path, durationMs, segments, text, missing }: MediaTranscript): string {
  const facts = [path, `${stamp(durationMs)} long, ${segments.length} segments`, missingText(missing)];
  const head = facts.filter(Boolean).join('\n');
  const { shown, cutAt } = cutLines(text, MAX_CHARS - head.length - 100);
  const cut = cutAt ? `\nToo long for one answer: it is cut at ${cutAt}, and what follows is not shown.` : '';
  return `${head}${cut}\n\n${shown}`;
}

async function transcribe(args: UnknownRecord, signal: AbortSignal): Promise<ToolResult> {
  const given = str(args.path).trim();
  if (!given) return failed('which file? pass its path');
  const startedAt = Date.now();
  try {
    const transcript = await transcribeVideo(resolvePath(given), signal);
    if (signal.aborted) return failed('stopped.');
    if (transcript.segments.length > 0)
      return { ok: true, durationMs: Date.now() - startedAt, text: describe(transcript) };
    return failed(
      `${transcript.path} is ${stamp(transcript.durationMs)} long but nothing was said in it — it may be music or silence. HINT: files.image on a screenshot of it, or say what you expected to hear.`,
    );
  } catch (error) {
    return failed(errorMessage(error));
  }
}

export const transcribeTool: Tool = {
  name: 'video.transcribe',
  summary: serverPrompt('tool.video.transcribe', 3),
  args: '{ "path": "~/Downloads/clip.mp4" }',
  step: onFile('listen to "{name}"', 'listen to a file'),
  answers: 'content',
  words: 'read',
  counts: 'pagesRead',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'no-screen-in-background',
  timeoutMs: LISTENING_LIMIT_MS,
  paths: ['path'],
  ...KEEPS_TO_ITSELF,
  run: (args, { signal }) => transcribe(args, signal),
};
