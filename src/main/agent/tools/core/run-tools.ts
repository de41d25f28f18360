// The agent's own bookkeeping: its notes, results that were cut short, the time, waiting, and the other tools.
import { noting, quoting } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { joined, said } from '../../../../shared/language/said.ts';
import { machineTimeZone } from '../../../core/machine/time-zone.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { DOES_NOTHING, ONLY_READS, unverified } from '../../reasoning/goal/coverage.ts';
import { num, str } from '../arguments.ts';
import { failed } from '../failure.ts';
import { clip, formatDuration, saidDuration } from '../observation.ts';
import { pause } from '../pause.ts';
import { describeTools } from '../prompt/catalogue.ts';
import { namesOf } from '../prompt/tool-index.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext } from '../tool.ts';

const MAX_WAIT_MS = 45 * MINUTE_MS;
const DEFAULT_WAIT_SECONDS = 5;
const NOTE_ECHO_CHARS = 200;

const CLOCK: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit' };
const FULL_DATE: Intl.DateTimeFormatOptions = {
  weekday: 'long',
  day: 'numeric',
  month: 'long',
  year: 'numeric',
};

const runningFor = (context: ToolContext) => formatDuration(context.elapsedMs() / SECOND_MS);

const describe: Tool = {
  name: 'tools.describe',
  summary: serverPrompt('tool.tools.describe', 1),
  args: '{ "names": ["sheet.edit", "files.find"] }',
  step: 'check how this is done',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: async (args, { described }) => describeTools(namesOf(args), described),
};

const recall: Tool = {
  name: 'run.recall',
  summary: serverPrompt('tool.run.recall', 1),
  args: '{ "id": "obs_17" }',
  step: 'look at what it knows already',
  answers: 'content',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'no-screen-in-background',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args, context) {
    const id = str(args.id).trim();
    if (!id) return failed('no id given');
    const text = context.recall(id);
    if (text !== null) return { ok: true, text };
    return failed(
      `nothing is held under "${id}". Ids are only minted for results that were long enough to be clipped, and they do not survive a resume. Look at the thing again.`,
    );
  },
};

const note: Tool = {
  name: 'note.write',
  summary: serverPrompt('tool.note.write', 1),
  args: '{ "text": "article 3: https://example.com/blog/third-article" }',
  step: noting('note: {name}'),
  words: 'written',
  counts: 'filesWritten',
  actionClass: 'write',
  verifier: unverified("it only adds to this run's own notes, which show nothing about the task"),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args, context) {
    const text = str(args.text).trim();
    if (!text) return failed('nothing to note');
    context.note(text);
    return {
      ok: true,
      text: `noted for yourself, not among the person's notes: ${clip(text, NOTE_ECHO_CHARS)}`,
    };
  },
};

const now: Tool = {
  name: 'time.now',
  summary: serverPrompt('tool.time.now', 1),
  args: '{}',
  step: 'check the time',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(_args, context) {
    const time = new Date().toLocaleString('en-GB', { ...FULL_DATE, ...CLOCK, second: '2-digit' });
    const zone = machineTimeZone();
    const where = zone && ` (${zone}, the user's own time zone)`;
    return { ok: true, text: `${time}${where}\nthis task started ${runningFor(context)} ago` };
  },
};

const wait: Tool = {
  name: 'wait',
  summary: serverPrompt('tool.wait', 1),
  args: '{ "seconds": 720, "why": "Claude is writing the articles" }',
  step: quoting('wait: {name}', 'wait', 'why'),
  counts: null,
  actionClass: 'read',
  verifier: DOES_NOTHING,
  lane: 'quiet',
  timeoutMs: null,
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args, context) {
    const ms = clamp(num(args.seconds, DEFAULT_WAIT_SECONDS) * SECOND_MS, SECOND_MS, MAX_WAIT_MS);
    const why = str(args.why).trim() || said('waiting');
    context.waitUntil(Date.now() + ms, joined([why, saidDuration(ms / SECOND_MS)], ' — '));
    await pause(ms, context.signal);
    context.waitUntil(null);
    if (context.signal.aborted) return failed('the user cancelled the run');
    const time = new Date().toLocaleTimeString('en-GB', CLOCK);
    return {
      ok: true,
      text: `waited ${formatDuration(ms / SECOND_MS)}. It is now ${time}, and this task has been running for ${runningFor(context)}.`,
    };
  },
};

export const runTools: readonly Tool[] = [describe, recall, note, now, wait];
