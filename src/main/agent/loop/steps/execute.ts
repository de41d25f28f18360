// Calls one tool: in the run's own tab, under its time-out, and without letting an exception through.
import type { Stats } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { asAgent } from '../../../core/input/echo-gate.ts';
import { withoutOwnKeys } from '../../../core/account/own-keys.ts';
import { withoutSecrets } from '../../../core/files/secret-text.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { pinTab, shouldPin, withBoundTab } from '../../model/aim/tab-binding.ts';
import { placesOf } from '../../safety/places.ts';
import { noteStepStart } from '../../store/work-tally.ts';
import { readsConnector } from '../../tools/guards.ts';
import { fail, failed } from '../../tools/failure.ts';
import { findTool } from '../../tools/registry.ts';
import { noteKnown } from '../../tools/sharing/known-files.ts';
import type { ToolContext, ToolResult } from '../../tools/tool.ts';
import { pageLink } from '../links.ts';
import type { RunSession } from '../session.ts';
import { observesOnly } from '../standing.ts';
import { type Batch, stateFor } from './batch.ts';
import { attemptOf } from './guards.ts';
import { withToolTimeout } from './step-clock.ts';
import { toolContext } from './tool-context.ts';

const log = logger('agent');

const CURRENT_TAB_MS = 3000;
const MIN_PREFETCHED = 2;

export interface ExecutedStep {
  call: ToolCall;
  /** Counted from 1. */
  number: number;
  /** The reading of the page or window that the step was aimed by. */
  stateBefore: string | null;
  result: ToolResult;
  ms: number;
}

function withTexts(result: ToolResult, change: (text: string) => string): ToolResult {
  const { text, state, error } = result;
  return {
    ...result,
    text: change(text),
    ...(state && { state: { ...state, text: change(state.text) } }),
    ...(error && { error: { ...error, message: change(error.message) } }),
  };
}

/** Async, so that a tool which throws before its first `await` rejects like any other. */
export async function callTool({ tool, args }: ToolCall, context: ToolContext): Promise<ToolResult> {
  const result = await asAgent(() => findTool(tool)?.run(args, context));
  if (!result) return failed(fail('NO_SUCH_TOOL', `there is no tool called "${tool}".`));
  return withTexts(result, (text) =>
    withoutOwnKeys(readsComputer({ tool, args }) ? withoutSecrets(text) : text),
  );
}

/** A page, a mail or a chat is shown as it is: what stands there was written to be read. */
function readsComputer({ tool, args }: ToolCall): boolean {
  const { app, sends, showsChat } = factsOf(tool) ?? {};
  const readsMessages = typeof sends === 'object' || Array.isArray(showsChat);
  return !readsMessages && (app === 'none' || placesOf(tool, args).length > 0);
}

/** Reads of connected services do not depend on one another, so those of one batch start together. */
export function prefetchReads(
  run: RunSession,
  calls: readonly ToolCall[],
): Map<ToolCall, Promise<ToolResult>> {
  const reads = calls.filter((call) => readsConnector(call.tool, call.args) && attemptOf(run, call) === 0);
  if (reads.length < MIN_PREFETCHED || run.task.signal.aborted) return new Map();
  return new Map(
    reads.map((call) => {
      const pending = callTool(call, toolContext(run));
      // Its failure is dealt with when its step is reached, and that may be never.
      pending.catch(() => {});
      return [call, pending];
    }),
  );
}

async function pinCurrentTab(run: RunSession): Promise<void> {
  const answer = await pageLink.current?.browserCommand('tabs.current', {}, CURRENT_TAB_MS).catch(() => null);
  pinTab(run.tab, (answer?.ok && asNumber(asRecord(answer.result).tabId)) || null);
}

/** The files that a step names, as they are before it reads them. */
async function filesNow({ tool, args }: ToolCall): Promise<[string, Stats][]> {
  const paths = placesOf(tool, args).map(resolvePath);
  const found = await Promise.all(paths.map((path) => stat(path).catch(() => null)));
  return paths.flatMap((path, at) => (found[at]?.isFile() ? [[path, found[at]]] : []));
}

const STOPPED_ON_THE_WAY =
  'FAILED [STOPPED]: the user stopped this while it was under way. It may be done all the same: look before you do it again.';

export async function execute({ run, access, prefetched }: Batch, call: ToolCall): Promise<ExecutedStep> {
  const { tool, args } = call;
  const number = run.steps.length + 1;
  noteStepStart(run.task.id, number, tool, args);
  if (shouldPin(tool, args, run.tab)) await pinCurrentTab(run);

  const step = { call, number, stateBefore: stateFor(run, tool) };
  const bound = { tool, args: withBoundTab(tool, args, run.tab) };
  const signal = run.task.stepSignal();
  const startedAt = Date.now();
  const read = observesOnly(tool, args) ? await filesNow(call) : [];
  try {
    const result = await access.during(() =>
      withToolTimeout(
        tool,
        (clock) =>
          prefetched.get(call) ??
          callTool(bound, {
            ...toolContext(run, { clock, call, signal }),
            holdsMachine: access.holdsMachine,
          }),
      ),
    );
    if (result.ok) for (const [path, stamp] of read) noteKnown(path, run.task.id, stamp);
    return { ...step, result, ms: Date.now() - startedAt };
  } catch (exception) {
    const text = signal.aborted
      ? STOPPED_ON_THE_WAY
      : `FAILED [THREW]: the tool threw an exception — ${errorMessage(exception)}`;
    if (!signal.aborted) log.warn(`${tool} threw:`, exception);
    return { ...step, result: { ok: false, text }, ms: Date.now() - startedAt };
  }
}
