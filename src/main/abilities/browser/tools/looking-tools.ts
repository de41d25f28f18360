// Looking at a page: its controls, a picture of it, another part of it, or what it will show in a moment.
import { quoting } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asString, asTrimmed, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS, unlessAborted } from '../../../../shared/basics/time.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { num, str, tabOf } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { placeToSave } from '../../desktop/screen/capture-paths.ts';
import { saveCapture } from '../../desktop/screen/save-capture.ts';
import { renderPageState } from '../pages/page-state-text.ts';
import { BROWSES, aimOf, browser, withAnswer } from './page-command.ts';

const SCREENSHOT_MS = 30_000;
const WAIT_SECONDS = { usual: 20, most: 150 };
/** The helper's own answer that the wait is over must get here first. */
const WAIT_SLACK_MS = 5000;

const state: Tool = {
  name: 'page.state',
  summary: serverPrompt('tool.page.state', 1),
  args: '{} or { "tabId": 481 } to describe a tab you opened in the background',
  step: 'look at the page',
  counts: null,
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet-browser',
  tabScoped: true,
  timeoutMs: 20_000,
  paths: 'none',
  ...BROWSES,
  run: (args) =>
    withAnswer('page.state', tabOf(args), undefined, (answer) => {
      const text = renderPageState(answer);
      return { ok: true, text, state: { surface: 'page', text } };
    }),
};

async function keepPicture(dataUrl: string, args: UnknownRecord, runId?: string): Promise<ToolResult> {
  const saved = await saveCapture(dataUrl, args.save, { runId, kind: 'page', label: str(args.label) });
  if (!saved.ok) return failed(saved.text);
  return {
    ok: true,
    text: `picture of the page SAVED as a file: ${saved.path} (${Math.round(saved.file.bytes / 1024)} KB). Attach it with page.attach, or send it with telegram.me { "action": "send", "file": that path }.`,
    images: [{ dataUrl, detail: 'low' }],
    file: saved.file,
  };
}

function showPicture(dataUrl: string, pageState: unknown): ToolResult {
  const shown: Omit<ToolResult, 'text'> = { ok: true, images: [{ dataUrl, detail: 'high' }] };
  if (!isRecord(pageState)) {
    return {
      ...shown,
      text: 'screenshot of the active tab (the numbered list could not be read for it — call page.state if you need refs):',
    };
  }
  const text = renderPageState(pageState);
  return {
    ...shown,
    text: `screenshot of the active tab, with each ref drawn on the thing it points at. The numbers below are the numbers on the picture:\n${text}`,
    state: { surface: 'page', text },
  };
}

const screenshot: Tool = {
  name: 'page.screenshot',
  summary: serverPrompt('tool.page.screenshot', 2),
  args: `{} or { "tabId": 481 } or { "save": true } to keep a clean picture of the page in the job's folder`,
  step: 'look at the page',
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'browser',
  tabScoped: true,
  timeoutMs: SCREENSHOT_MS,
  paths: placeToSave,
  ...BROWSES,
  run(args, { runId }) {
    const clean = args.save === true || asTrimmed(args.save) !== '';
    return withAnswer(
      'page.screenshot',
      { ...tabOf(args), ...(clean && { clean }) },
      SCREENSHOT_MS,
      (answer) => {
        const dataUrl = asString(answer.dataUrl);
        if (!dataUrl) return failed('the browser returned no image');
        return clean ? keepPicture(dataUrl, args, runId) : showPicture(dataUrl, answer.state);
      },
    );
  },
};

const scroll: Tool = {
  name: 'page.scroll',
  summary: serverPrompt('tool.page.scroll', 1),
  args: '{ "direction": "down" } or { "ref": 7 }',
  step: 'scroll the page',
  inTab: 'changes',
  actionClass: 'read',
  verifier: unverified('it says how far the page is scrolled, and only reading it shows what came into view'),
  lane: 'browser',
  tabScoped: true,
  paths: 'none',
  ...BROWSES,
  run: (args) =>
    browser('page.scroll', { ...aimOf(args, 'direction'), ...(args.by != null && { by: num(args.by, 0) }) }),
};

const waitFor: Tool = {
  name: 'page.waitFor',
  summary: serverPrompt('tool.page.waitfor', 1),
  args: '{ "text": "successfully submitted", "seconds": 60 }',
  step: quoting('wait for "{name}"', 'wait', 'text'),
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet-browser',
  tabScoped: true,
  timeoutMs: WAIT_SECONDS.most * SECOND_MS + 2 * WAIT_SLACK_MS,
  paths: 'none',
  ...BROWSES,
  run(args, { signal }) {
    const timeoutMs = clamp(num(args.seconds, WAIT_SECONDS.usual), 0, WAIT_SECONDS.most) * SECOND_MS;
    const params = { ...aimOf(args, 'text', 'selector'), timeoutMs };
    const limitMs = timeoutMs + WAIT_SLACK_MS;
    const waiting =
      str(args.gone) === 'true'
        ? withAnswer('page.waitFor', { ...params, gone: true }, limitMs, ({ gone }) =>
            gone
              ? { ok: true, text: `${params.selector ?? params.text} is gone` }
              : failed(
                  'this browser extension cannot wait for something to disappear yet. page.read every few seconds until the page stops changing instead.',
                ),
          )
        : browser('page.waitFor', params, limitMs);
    return unlessAborted(waiting, signal, failed('cancelled'));
  },
};

export const lookingTools = [state, screenshot, scroll, waitFor];
