// After steps that changed the page or the window: reads it once more, and turns the difference into evidence.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { sleep, unlessAborted } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { withBoundTab } from '../../model/aim/tab-binding.ts';
import {
  addEvidence,
  advanceArtifact,
  forgetRefs,
  placeEntity,
  unplaceEntity,
} from '../../reasoning/goal/goal.ts';
import { looksLikeSend } from '../../reasoning/goal/signals.ts';
import { noteAnswer } from '../../reasoning/limits/circle-watch.ts';
import { fingerprint, sameObservation, withoutNumbers } from '../../reasoning/outcome/outcome.ts';
import { perceive, type Perception } from '../../reasoning/perception/perceive.ts';
import { type Transition, verifyTransition } from '../../reasoning/perception/transition.ts';
import { shortHash } from '../../../core/store/digest.ts';
import { publish } from '../channels.ts';
import type { RunSession } from '../session.ts';
import type { ActingStep, Batch, StateSurface } from './batch.ts';
import { raiseProof } from './evidence.ts';
import { callTool } from './execute.ts';
import { toolContext } from './tool-context.ts';

const SECOND_LOOK_MS = 600;

/** Null when it could not be read. */
async function readState(
  { run, access }: Batch,
  surface: StateSurface,
): Promise<{ text: string; state: string } | null> {
  const tool = `${surface}.state`;
  const { status } = run.view;
  publish(run, { phase: 'verifying', status: said('Checking what changed') });
  if ((await access.take({ tool, args: {} }, run.tab.id)) !== 'ok') return null;
  const result = await callTool({ tool, args: withBoundTab(tool, {}, run.tab) }, toolContext(run)).catch(
    () => null,
  );
  publish(run, { status });
  return result?.ok ? { text: result.text, state: result.state?.text ?? result.text } : null;
}

const NEWS = /^new to read: (.*)\n?/m;

/** A reading without what changes with the page's words alone. */
function controlsOf(state: string): string {
  return state.replace(NEWS, '').replace(/^version: .*$/m, '');
}

/** Whether the conversation still holds what a reading showed. */
function isInView({ run, lines }: Batch, state: string): boolean {
  return [...lines, ...run.turns.map(({ text }) => text)].some((text) => text.includes(state));
}

/** The reading, without words that a step of the batch has read on the page already. */
function withoutKnownWords({ lines }: Batch, reading: string): string {
  const words = orElse((): unknown => JSON.parse(NEWS.exec(reading)?.[1] ?? ''), '');
  const read = collapseSpaces(lines.join('\n'));
  const isRead = toText(words)
    .replace(/…$/, '')
    .split(' / ')
    .every((line) => read.includes(line));
  return isRead ? reading.replace(NEWS, '') : reading;
}

/** A menu, a dialog or another tab may need a moment to show. Null when nothing could be read. */
async function readChange(
  batch: Batch,
  surface: StateSurface,
  before: string | null,
): Promise<string | null> {
  let reading = await readState(batch, surface);
  if (reading && before && verifyTransition(before, reading.state).verdict === 'NO_CHANGE') {
    await unlessAborted(sleep(SECOND_LOOK_MS), batch.run.task.signal, undefined);
    reading = (await readState(batch, surface)) ?? reading;
  }
  if (!reading) return null;
  const isShown =
    before !== null &&
    sameObservation(controlsOf(before), controlsOf(reading.state)) &&
    isInView(batch, before);
  const text = withoutKnownWords(batch, reading.text);
  const news = NEWS.exec(text)?.[0] ?? '';
  batch.lines.push(
    isShown
      ? `${surface}.state (read automatically) -> the same controls as before, with the same refs\n${news}`.trim()
      : `${surface}.state (read automatically, because the last step changed things) -> ${text}`,
  );
  return reading.state;
}

function keepEvidence({ goal, steps }: RunSession, { evidence }: Perception): void {
  for (const piece of evidence) {
    const { proves, needle = '' } = addEvidence(goal, { ...piece, at: steps.length });
    if (proves !== 'attached' && proves !== 'text') continue;
    const artifact = goal.artifacts.find(({ filename }) => needle.includes(filename.toLowerCase()));
    if (artifact) advanceArtifact(goal, artifact.id, 'ATTACHED');
  }
}

function placeEntities({ run: { goal }, lines }: Batch, { placed, lost, ambiguous }: Perception): void {
  for (const place of placed) placeEntity(goal, place.id, place);
  for (const identity of lost) {
    lines.push(
      `NOTE: "${identity}" is not on this screen any more. Find it again rather than guessing a number.`,
    );
  }
  for (const { id, identity, candidates } of ambiguous) {
    unplaceEntity(goal, id);
    const question = `NOTE: "${identity}" matches more than one thing on this screen. Say which by number:`;
    lines.push([question, ...candidates].join('\n  '));
  }
}

/** Only a step that acted alone can be credited with a change, or blamed for the lack of one. */
function noteEffect({ run, lines }: Batch, acted: readonly ActingStep[], { verdict }: Transition): void {
  const [step] = acted;
  if (step && acted.length === 1 && verdict !== 'NO_CHANGE') raiseProof(run, step.number, 'changed');
  if (!step || verdict === 'UNKNOWN') return;

  if (acted.length > 1) {
    const effect = verdict === 'NO_CHANGE' ? 'failed to change anything' : 'changed the screen';
    lines.push(
      `NOTE: those ${acted.length} actions ran together, so which of them ${effect} was not measured. Act one at a time if you need to know.`,
    );
    return;
  }
  const entry = run.history.findLast((past) => past.step === step.number);
  if (entry) entry.effect = verdict;
  const { dead } = run.stepMemory;
  if (step.key) dead.set(step.key, verdict === 'CHANGED' ? 0 : (dead.get(step.key) ?? 0) + 1);
}

export async function lookAgain(batch: Batch): Promise<void> {
  const { run, pendingLook } = batch;
  if (!pendingLook) return;
  const { surface, before, steps } = pendingLook;
  const after = pendingLook.after ?? (await readChange(batch, surface, before));
  const deciding =
    steps.find(({ submits, tool, action }) => submits || looksLikeSend(tool, action)) ?? steps.at(-1);
  if (after === null) return;
  run.seen[surface] = after;
  noteAnswer(run.stepMemory.circle, surface, shortHash(fingerprint(after)), {
    tool: `${surface}.state`,
    ok: true,
    words: shortHash(fingerprint(withoutNumbers(after))),
  });
  forgetRefs(run.goal);
  if (!deciding) return;

  const inTurn = steps.map(({ action }) => action).join(', then ');
  const action = steps.length > 1 ? `${steps.length} actions (${inTurn})` : inTurn;
  const seen = perceive({
    goal: run.goal,
    before,
    after,
    tool: deciding.tool,
    action,
    submits: deciding.submits,
  });
  if (seen.maySend) run.sentBy = { action, number: deciding.number, before: before ?? '', after };
  batch.lines.push(seen.verdict, ...seen.lines);
  keepEvidence(run, seen);
  placeEntities(batch, seen);
  if (seen.transition) noteEffect(batch, steps, seen.transition);
}
