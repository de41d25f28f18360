// The tool that shows the agent a video's key moments, and keeps them as pictures where they are wanted.
import { existsSync } from 'node:fs';
import { mkdir, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { shortEnough } from '../../../abilities/files/free-name.ts';
import { platform } from '../../../../platform/current.ts';
import { onFile } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { jobFolder } from '../../../abilities/desktop/screen/capture-paths.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../../agent/tools/tool.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { parseClock } from '../transcript/clock.ts';
import { UnreadableMedia } from '../recordings/reading-page.ts';
import { frameStamp, type KeyFrame, pickKeyFrames } from './key-frames.ts';
import { grabStills, skimMotion, type Still } from './look-at-video.ts';

const VIDEO_FILE = /\.(?:mp4|mov|m4v|webm|mkv|avi)$/i;
const DEFAULT_FRAMES = 8;
const MAX_FRAMES = 16;
const SAMPLES_A_FRAME = 8;
const MAX_SAMPLES = 160;

type Reason = KeyFrame['why'] | 'asked';
const REASONS: Partial<Record<Reason, string>> = { peak: 'a move', before: 'the position before it' };

interface Choice {
  moments: { ms: number; why: Reason }[];
  /** Known when the whole video was looked through. */
  durationMs?: number;
}

async function chooseMoments(file: string, args: UnknownRecord, { progress }: ToolContext): Promise<Choice> {
  const asked = [args.at ?? []].flat().slice(0, MAX_FRAMES);
  if (asked.length > 0) {
    const times = asked.map(parseClock);
    const unread = times.indexOf(undefined);
    if (unread !== -1)
      throw new Error(`"at" has times like 12.5 or "0:12.5", and not ${JSON.stringify(asked[unread])}`);
    return { moments: times.map((ms = 0) => ({ ms, why: 'asked' })) };
  }
  const count = clamp(Math.round(num(args.count, 0)) || DEFAULT_FRAMES, 2, MAX_FRAMES);
  progress(said('Finding the moves in the video'));
  const { times, motion, durationMs } = await skimMotion(
    file,
    Math.min(MAX_SAMPLES, count * SAMPLES_A_FRAME),
  );
  return { moments: pickKeyFrames(times, motion, count, durationMs), durationMs };
}

/** Gives the path of each picture. */
async function savePictures(file: string, stills: readonly Still[], runId: string | undefined) {
  const documents = platform().app.paths.documents;
  const folder = path.join(jobFolder(runId, documents), `${shortEnough(path.parse(file).name)} frames`);
  await mkdir(folder, { recursive: true });
  return Promise.all(
    stills.map(async ({ ms, dataUrl }, at) => {
      const name = `frame ${String(at + 1).padStart(2, '0')} at ${frameStamp(ms).replace(':', 'm')}s.jpg`;
      const bytes = Buffer.from(dataUrl.slice(dataUrl.indexOf(',') + 1), 'base64');
      await writeFile(path.join(folder, name), bytes);
      return { path: path.join(folder, name), name, bytes: bytes.length };
    }),
  );
}

async function showFrames(file: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const { moments, durationMs } = await chooseMoments(file, args, context);
  context.progress(said('Looking at {n} frames', { n: moments.length }));
  const times = moments.map(({ ms }) => ms);
  const stills = await grabStills(file, times);
  const saved = args.save === true ? await savePictures(file, stills, context.runId) : [];
  const lines = moments.map(({ ms, why }, at) => {
    const kept = saved[at] ? ` → ${saved[at].path}` : '';
    return `picture ${at + 1}: ${frameStamp(ms)} (${REASONS[why] ?? why})${kept}`;
  });
  const length = durationMs === undefined ? '' : ` (${frameStamp(durationMs)} long)`;
  const chosen =
    durationMs === undefined ? '' : ' — chosen where the movement peaks and the position just before it';
  return {
    ok: true,
    text: [
      `${stills.length} key frames of "${path.basename(file)}"${length}, in order${chosen}:`,
      ...lines,
      'Say which picture and time each point is about.',
      saved.length > 0
        ? 'The saved frames can go into a lesson PDF with doc.write.'
        : 'None was saved. With "save": true they are files, which doc.write can put into a lesson PDF.',
    ].join('\n'),
    images: stills.map(({ ms, dataUrl }, at) => ({
      dataUrl,
      detail: 'high',
      name: `picture ${at + 1}, at ${frameStamp(ms)}`,
    })),
    ...(saved.length > 0 && { file: saved.at(-1) }),
  };
}

async function run(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const given = [args.path, args.video, args.file].map((value) => str(value).trim()).find(Boolean) ?? '';
  const file = resolvePath(given);
  if (!VIDEO_FILE.test(file))
    return failed(String.raw`which video? pass { "path": "C:\\…\\clip.mp4" } (mp4, mov, webm, mkv)`);
  if (!existsSync(file)) return failed(`there is no file at ${file}`);
  return showFrames(file, args, context).catch((error: unknown) => {
    const isAvi = /\.avi$/i.test(file) && error instanceof UnreadableMedia;
    const reason = isAvi ? 'Dorvane cannot play AVI files. Saved again as MP4, it can' : errorMessage(error);
    return failed(`the video could not be read — ${reason}`);
  });
}

export const framesTool: Tool = {
  name: 'video.frames',
  summary: serverPrompt('tool.video.frames', 1),
  args: String.raw`{ "path": "C:\\…\\sparring.mp4", "count"?: 8, "at"?: [12, 14.5], "save"?: true }`,
  step: onFile('look at "{name}"', 'look at a file'),
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  timeoutMs: 120 * SECOND_MS,
  paths: ['path', 'video', 'file'],
  ...KEEPS_TO_ITSELF,
  run,
};
