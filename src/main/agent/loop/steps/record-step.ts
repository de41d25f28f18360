// Writes a step down wherever it belongs: the card, the log, the history, the model's observation, and the run's
// memory of what it has tried.
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { platform } from '../../../../platform/current.ts';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { calledBy, type RunStep } from '../../../../shared/agent/run.ts';
import { firstLine, shortenText } from '../../../../shared/text/cut.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { logger } from '../../../core/log/logger.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { learnTab } from '../../model/aim/tab-binding.ts';
import { stepLooksUnexpected } from '../../model/thinking.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { clipObservation, observationIdFor, toRecord } from '../../reasoning/history/records.ts';
import {
  differenceHash,
  noteAnswer,
  notePress,
  noteScreen,
  noteStep,
} from '../../reasoning/limits/circle-watch.ts';
import { signatureOf } from '../../reasoning/limits/signature.ts';
import { fingerprint, withoutNumbers } from '../../reasoning/outcome/outcome.ts';
import { classifyAction } from '../../safety/action-class.ts';
import { stepPhrase } from '../../reasoning/reply/step-label.ts';
import { observeStep } from '../../safety/editing/edit-guard.ts';
import { noteStepEnd } from '../../store/work-tally.ts';
import { readsConnector } from '../../tools/guards.ts';
import { num } from '../../tools/arguments.ts';
import { noteCited } from '../../tools/cited-sources.ts';
import { failureCode } from '../../tools/failure.ts';
import type { ToolResult } from '../../tools/tool.ts';
import { publish } from '../channels.ts';
import type { RunSession } from '../session.ts';
import { stepObservers, type StepRefusal } from '../slots.ts';
import { observesOnly } from '../standing.ts';
import type { Batch } from './batch.ts';
import type { ExecutedStep } from './execute.ts';
import { attemptOf } from './guards.ts';

const log = logger('agent');

const ERROR_CHARS = 220;
const IMAGE_HASH_DIGITS = 16;
const SCREEN_HASH_SIZE = { width: 9, height: 8 };
/** Their pictures show what is there at that moment, and those of all others a file. */
const SHOWS_SCREEN = wordSet('page.screenshot screen.capture');
/** The model tells the person's words and the program's by how they begin, so no line of a result may begin so. */
const OUR_OPENINGS = /^(?=[^\S\n]*(?:OBSERVATION\b|THE USER JUST SAID))/gm;
const FAILURE_PREFIX = /^FAILED\s*(?:\[[A-Z_]+\])?:\s*/;

export function recordRefusal({ run, lines, outcomes }: Batch, call: ToolCall, refusal: StepRefusal): void {
  const { tool } = call;
  const { code, text, error, words = stepPhrase(call) } = refusal;
  lines.push(`${tool} -> ${text}`);
  if (!error) return;
  const attempt = attemptOf(run, call);
  outcomes.push({ call, ok: false });
  run.steps.push({
    tool,
    ...calledBy(words),
    ok: false,
    ms: 0,
    error,
    errorCode: code,
    ...(attempt > 0 && { attempt }),
  });
  noteStepEnd(run.task.id, run.steps.length, tool, false);
  log.info(`step ${run.steps.length}: ${tool} -> FAILED (${code})`);
  publish(run);
}

/** Empty for a picture that cannot be read. */
async function screenHash(dataUrl: string): Promise<string> {
  const bytes = Buffer.from(dataUrl.slice(dataUrl.indexOf(',') + 1), 'base64');
  const picture = await platform()
    .images.decode(bytes)
    .catch(() => null);
  if (!picture) return '';
  const rgba = picture.resize(SCREEN_HASH_SIZE).toRgba();
  const BGRA_OFFSETS = [2, 0, -2, 0];
  return differenceHash(rgba.map((_value, at) => rgba[at + (BGRA_OFFSETS[at % 4] ?? 0)] ?? 0));
}

function resultFingerprint({ text, images = [] }: ToolResult): string {
  const hashes = images.map(({ dataUrl }) => shortHash(dataUrl, IMAGE_HASH_DIGITS));
  return hashes.length > 0 ? `${fingerprint(text)}\n[images ${hashes.join(',')}]` : fingerprint(text);
}

async function remember(
  { stepMemory }: RunSession,
  { call: { tool, args }, result }: ExecutedStep,
): Promise<void> {
  const { circle, editGuard, attempts } = stepMemory;
  observeStep(editGuard, tool, args, result.ok, result.text);
  const [x, y] = [num(args.x, NaN), num(args.y, NaN)];
  const isClick = tool === 'cursor.click' && !Number.isNaN(x + y);
  noteStep(circle, tool, isClick ? { x, y, changed: result.changedScreen === true } : undefined);
  if (tool === 'screen.capture') {
    for (const { dataUrl } of result.images ?? []) noteScreen(circle, await screenHash(dataUrl));
  }
  const signature = signatureOf(tool, args);
  const words = shortHash(fingerprint(withoutNumbers(result.text)));
  noteAnswer(circle, signature, shortHash(resultFingerprint(result)), { tool, ok: result.ok, words });
  if (factsOf(tool)?.pressed) notePress(circle, signature);
  if (result.ok) attempts.delete(signature);
}

function countTime({ times }: Batch, { call, ms }: ExecutedStep): void {
  times.toolMs += ms;
  if (call.tool === 'wait') times.waitMs += ms;
  if (!SHOWS_SCREEN.has(call.tool)) return;
  times.screenshotMs += ms;
  times.screenshots++;
}

function shownStep({ call, result, ms }: ExecutedStep, attempt: number): RunStep {
  const step: RunStep = {
    tool: call.tool,
    ...calledBy(stepPhrase(call)),
    ok: result.ok,
    ms,
    ...(attempt > 1 && { attempt }),
  };
  if (result.ok) return isObservation(call.tool) ? step : { ...step, proof: 'accepted' };
  const reason = result.error?.message ?? firstLine(result.text.trim()).replace(FAILURE_PREFIX, '');
  return {
    ...step,
    error: shortenText(reason, ERROR_CHARS),
    errorCode: result.error?.code ?? failureCode(result.text),
  };
}

/** A long result reaches the model clipped, and stays whole on the shelf for `run.recall`. */
function report(
  { run, lines, images }: Batch,
  { call: { tool, args }, number, result, ms }: ExecutedStep,
): void {
  const { ok, text, shows } = result;
  const entry = toRecord({
    step: number,
    action: tool,
    args,
    text,
    ok,
    ms,
    shows,
    keepDetail: !SHOWS_SCREEN.has(tool),
  });
  run.history.push(entry);
  const id = entry.observationId ?? observationIdFor(number);
  const clipped = clipObservation(tool, text, id, args.maxChars);
  if ((entry.observationId && entry.detail) || clipped !== text) run.shelf.set(id, text);
  lines.push(`${tool} -> ${clipped.replace(OUR_OPENINGS, '> ')}`);
  const pictures = result.images ?? [];
  images.push(
    ...pictures.map((image, at) => ({
      ...(pictures.length > 1 && { name: `picture ${at + 1} of ${tool}` }),
      ...image,
      lasts: !SHOWS_SCREEN.has(tool),
    })),
  );
}

/** The run's own notes are nothing of the user's, and a service's tool may only have read. */
function changesSomething(call: ToolCall): boolean {
  const { tool, args } = call;
  return tool !== 'note.write' && !observesOnly(tool, args) && classifyAction(call) !== 'read';
}

export async function recordStep(batch: Batch, done: ExecutedStep): Promise<void> {
  const { run } = batch;
  const { call, number, result, ms } = done;
  const step = shownStep(done, attemptOf(run, call));

  for (const observe of stepObservers.filled()) observe(run, call, result);
  // What is read in a service is the user's mail, chats and records.
  const isContent = readsConnector(call.tool, call.args);
  batch.unexpected ||= result.ok && !isContent && stepLooksUnexpected(call.tool, result.text);
  batch.outcomes.push({ call, ok: result.ok });
  countTime(batch, done);
  learnTab(call.tool, call.args, result, run.tab);
  await remember(run, done);
  noteCited(run.cited, result.cited);

  run.steps.push(step);
  run.changed ||= result.ok && changesSomething(call);
  noteStepEnd(run.task.id, number, call.tool, result.ok, result.text);
  const failure = step.errorCode ? `FAILED (${step.errorCode})` : 'FAILED';
  log.info(`step ${number}: ${call.tool} -> ${result.ok ? 'ok' : failure} in ${ms} ms`);
  report(batch, done);
}
