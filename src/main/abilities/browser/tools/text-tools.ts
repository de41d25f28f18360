// Reading a page's words: its top, or all of it.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asNumber,
  asRecord,
  asString,
  asTrimmed,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { charsShown } from '../../../agent/reasoning/history/records.ts';
import { num, str, tabOf } from '../../../agent/tools/arguments.ts';
import { fail, failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import { pause } from '../../../agent/tools/pause.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { browserCommand } from '../bridge/commands.ts';
import { addressLines, morePagesLines } from '../pages/page-state-text.ts';
import { type ReadSample, settledShort } from '../pages/settled-short.ts';
import { BROWSES, NO_REASON, withAnswer } from './page-command.ts';

/** A page with less has probably not been built yet. */
const MIN_PAGE_CHARS = 200;
const READ_PATIENCE_MS = 15_000;
const READ_POLL_MS = 250;
const READ_CALL_TIMEOUT_MS = 8000;
const MAX_EXTRA_WAIT_MS = 10_000;
const READ_CHARS = { usual: 4000, most: 20_000, shown: 12_000 };

const SWEEP_STEPS = { usual: 40, most: 200 };
const SWEEP_CHARS = { usual: 60_000, most: 200_000, shown: 60_000 };
const SWEEP_MS = { perStep: 1500, besides: 20_000 };
const FEED_GROWTH_PX = 200;

const EMPTY_PAGE_HINT =
  'Do not open the same URL again — it will do the same thing. Either call page.read again with waitForSelector set to something the content sits inside, or call page.screenshot and read the rendered page with your eyes.';
const SHORT_PAGE = 'That is a short page. If something is missing from it:';
const TOP_ONLY =
  'This is the TOP of the page only. If what you need could be further down — a second list, a total, a later reply — do not answer from this text. Call page.sweep to read the whole page, or page.read again with a larger maxChars, or with "selector" to read from there.';
const MENUS_LEFT_OUT =
  'The text of the page is here to its end. What was not shown stands above its headline, such as menus.';

/** For the lines that say how much was read. */
const EXTENT_CHARS = 400;

const grouped = (number: number) => number.toLocaleString('en-US');

/** A text that was cut to a small `maxChars` says nothing about how much the page holds. */
function lengthOf({ text, chars, truncated }: UnknownRecord): number {
  return Math.max(asTrimmed(text).length, truncated ? asNumber(chars) : 0);
}

function emptyPage(page: UnknownRecord, durationMs: number): ToolResult {
  const url = asString(page.url);
  const rendered = `rendered only ${lengthOf(page)} characters of text after ${Math.round(durationMs / SECOND_MS)}s.`;
  return {
    ok: false,
    durationMs,
    error: fail('EMPTY_PAGE', `${url || 'The page'} ${rendered}`, EMPTY_PAGE_HINT),
    text: `FAILED: EMPTY_PAGE — ${url || 'the page'} ${rendered} This page almost certainly builds its content with JavaScript.\n${EMPTY_PAGE_HINT}`,
  };
}

function renderRead(page: UnknownRecord, durationMs: number, maxChars?: unknown): ToolResult {
  const [about, more] = [addressLines(page), morePagesLines(page)];
  const room = Math.min(READ_CHARS.shown, charsShown(maxChars)) - EXTENT_CHARS;
  const found = asString(page.text);
  const text = cutText(found, room - [...about, ...more].join('\n').length);
  const total = asNumber(page.chars, found.length);
  const hidden = page.truncated || text.length < found.length ? total - text.length : 0;
  const isWhole = text.length >= asNumber(page.mainChars, total);
  const extent =
    hidden > 0
      ? `read ${text.length} of ${total} characters in ${durationMs}ms — ${hidden} CHARACTERS WERE NOT SHOWN.\n${isWhole ? MENUS_LEFT_OUT : TOP_ONLY}`
      : `read all ${total} characters in ${durationMs}ms`;
  return { ok: true, durationMs, text: [...about, extent, ...more, '', text].join('\n') };
}

/** A page may well say no more than that an order is placed. */
function renderShort(page: UnknownRecord, durationMs: number): ToolResult {
  const read = renderRead(page, durationMs);
  return { ...read, text: `${read.text}\n\n${SHORT_PAGE}\n${EMPTY_PAGE_HINT}` };
}

const read: Tool = {
  name: 'page.read',
  summary: serverPrompt('tool.page.read', 1),
  args: '{ "maxChars": 4000, "waitForSelector": "main table", "waitMs": 1500 }',
  step: 'read the page',
  answers: 'content',
  words: 'read',
  counts: 'pagesRead',
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet-browser',
  tabScoped: true,
  timeoutMs: 25_000,
  paths: 'none',
  ...BROWSES,
  showsChat: true,
  async run(args, { signal }) {
    const waitForSelector = str(args.waitForSelector) || str(args.selector) || undefined;
    const maxChars = clamp(num(args.maxChars, READ_CHARS.usual), 1, READ_CHARS.most);
    const params = { ...tabOf(args), maxChars, waitForSelector };
    const startedAt = Date.now();
    const elapsed = () => Date.now() - startedAt;
    const samples: ReadSample[] = [];
    for (;;) {
      const { ok, result, error } = await browserCommand('page.read', params, READ_CALL_TIMEOUT_MS);
      if (!ok) return failed(error || NO_REASON);
      const page = asRecord(result);
      samples.push({ at: elapsed(), chars: lengthOf(page) });
      const isBuilt = lengthOf(page) >= MIN_PAGE_CHARS;
      if (isBuilt || elapsed() >= READ_PATIENCE_MS || (!waitForSelector && settledShort(samples))) {
        await pause(clamp(num(args.waitMs, 0), 0, MAX_EXTRA_WAIT_MS), signal);
        if (isBuilt) return renderRead(page, elapsed(), args.maxChars);
        return settledShort(samples) ? renderShort(page, elapsed()) : emptyPage(page, elapsed());
      }
      await pause(READ_POLL_MS, signal);
      if (signal.aborted) return failed('cancelled');
    }
  },
};

/** The run keeps the whole text, but the model gets only its first part. */
function renderSweep(page: UnknownRecord, maxChars: unknown): ToolResult {
  const text = asString(page.text);
  const [screens, expanded, grew] = [asNumber(page.screens), asNumber(page.expanded), asNumber(page.grew)];
  if (!text.trim()) {
    return failed(
      `EMPTY_PAGE — swept ${screens} screens of ${asString(page.url, 'the page')} and found no text (${asString(page.stopped, NO_REASON)}).\nHINT: the content is probably inside a scrolling container rather than the window. Use page.state to find it, or page.screenshot and read it with your eyes.`,
    );
  }
  const opened = expanded > 0 ? `, opened ${expanded} collapsed sections` : '';
  const shown = charsShown(maxChars) - EXTENT_CHARS;
  const part =
    text.length > shown ? ` — ONLY ABOUT THE FIRST ${grouped(shown)} ARE SHOWN HERE, the end is not` : '';
  const head = [
    ...addressLines(page),
    `read ${screens} screens, ${grouped(asNumber(page.chars, text.length))} characters${opened}${part}`,
    `stopped because: ${asString(page.stopped, '?')}`,
    ...morePagesLines(page),
  ];
  if (grew > FEED_GROWTH_PX) {
    head.push(
      `NOTE: the page grew ${grouped(grew)}px taller while it was being read — this is a feed that loads more as you scroll, so what follows is a prefix of it and NOT the whole thing.`,
    );
  }
  return { ok: true, text: clip([...head, '', text].join('\n'), SWEEP_CHARS.shown) };
}

const sweep: Tool = {
  name: 'page.sweep',
  summary: serverPrompt('tool.page.sweep', 1),
  args: '{ "maxSteps": 40, "maxChars": 60000, "expand": true }',
  step: 'look through the page',
  answers: 'content',
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet-browser',
  paths: 'none',
  ...BROWSES,
  showsChat: true,
  run(args, context) {
    const maxSteps = clamp(num(args.maxSteps, SWEEP_STEPS.usual), 1, SWEEP_STEPS.most);
    const maxChars = clamp(num(args.maxChars, SWEEP_CHARS.usual), 1, SWEEP_CHARS.most);
    const params = { ...tabOf(args), maxSteps, maxChars, expand: args.expand !== false };
    context.progress(said('Reading the whole page'));
    return withAnswer('page.sweep', params, maxSteps * SWEEP_MS.perStep + SWEEP_MS.besides, (page) =>
      renderSweep(page, args.maxChars),
    );
  },
};

export const textTools = [read, sweep];
