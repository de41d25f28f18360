// What a step that succeeded has shown: files, readings of the page or window, and evidence for the goal.
import { basename } from 'node:path';
import type { ReadBack } from '../../../../shared/agent/proof.ts';
import type { ProofLevel } from '../../../../shared/agent/run.ts';
import { isMcpTool } from '../../../../shared/agent/safety/mcp-reach.ts';
import { factsOf, type FileChange } from '../../../../shared/agent/tool-facts.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { asTrimmed } from '../../../../shared/basics/records.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isPrivate } from '../../../core/files/guard.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { noteMade } from '../../store/made-files.ts';
import { reportedTab } from '../../model/aim/tab-binding.ts';
import { describeTarget, targetKey } from '../../model/aim/targets.ts';
import { coverageOf, isObservation } from '../../reasoning/goal/coverage.ts';
import {
  addArtifact,
  addEvidence,
  advanceArtifact,
  dropArtifact,
  type NewEvidence,
} from '../../reasoning/goal/goal.ts';
import { playingOnPage, saysPlaying } from '../../reasoning/goal/signals.ts';
import { mcpProof, strongest } from '../../reasoning/goal/step-proof.ts';
import { settle } from '../../reasoning/goal/verdict.ts';
import { describeStep } from '../../reasoning/reply/step-label.ts';
import { placesOf } from '../../safety/places.ts';
import { findTool } from '../../tools/registry.ts';
import { headline } from '../channels.ts';
import type { RunSession } from '../session.ts';
import { observesOnly } from '../standing.ts';
import { type Batch, sendingSteps, surfaceActedOn } from './batch.ts';
import type { ExecutedStep } from './execute.ts';
import { noteNamedFiles } from './look-for-files.ts';
import { provedByFile } from './saved-file.ts';

const TAB_LABEL_CHARS = 28;
/** Where a player says what it plays. Not every system tells that of itself. */
const SHOWS_PAGE = wordSet('page.read page.state background.read');

/** The acting tools after which the page or window is read again. */
const RESTATE_AFTER = wordSet(`
  page.click page.type page.navigate page.back page.scroll tabs.open tabs.activate screen.click screen.fill`);

const playbackStarted = new Emitter<[runId: string]>();

/** A step of that run has found that something is playing. */
export const onPlaybackStarted = playbackStarted.on;

function noteFiles(run: RunSession, { call, result, number }: ExecutedStep): void {
  const { file, moreFiles = [] } = result;
  const { writes, launches, changes: changesOf } = factsOf(call.tool) ?? {};
  const changes = changesOf?.(call.args) ?? [];
  // A file that was only edited stays the person's: the run may not change it again without asking. A copy is its own, unless
  // it took the place of another file, as it can also do in a command.
  const isCopy = !launches && call.args.replace !== true;
  const isOwn = ({ action, from, edits }: FileChange) =>
    action === 'write' && !edits && (writes || (from && isCopy && !isPrivate(from)));
  const written = new Set(changes.filter(isOwn).map(({ path }) => path));
  for (const path of written) {
    run.wrote.set(path.toLowerCase(), path);
    if (isFolder(path)) continue;
    run.made.add(basename(path));
    noteMade(run.task.id, path);
  }
  let isMade = true;
  for (const { action, path, to } of changes) {
    if (action === 'write') continue;
    dropArtifact(run.goal, path);
    const wasMade = run.made.delete(basename(path));
    // What was there before the run is no work of its own, wherever it puts it.
    if (to !== undefined && to === file?.path) isMade = wasMade;
  }
  if (!file) return noteNamedFiles(run, call);
  for (const { name, path, bytes } of [file, ...moreFiles]) {
    advanceArtifact(
      run.goal,
      addArtifact(run.goal, { filename: name, path, bytes, at: number }).id,
      'VERIFIED',
    );
    if (isMade) {
      run.made.add(name);
      if (!written.has(path)) noteMade(run.task.id, path);
    }
    const claim = `${name} is on this machine at ${path}`;
    const { from } = changes.find((change) => change.path === path) ?? {};
    addEvidence(run.goal, {
      claim,
      source: 'filesystem',
      proves: provedByFile(run, path),
      needle: name,
      detail: `${bytes} bytes`,
      at: number,
      ...(from && { copyOf: basename(from) }),
    });
  }
}

/** What a look has found is proof, and so is a tool that found what it did, whether or not it words that itself. */
export function readBackOf({ call, result }: Pick<ExecutedStep, 'call' | 'result'>): ReadBack | null {
  const coverage = coverageOf(call.tool);
  if (result.readBack && (coverage.kind === 'verified' || isObservation(call.tool))) return result.readBack;
  if (coverage.kind !== 'verified') return null;
  if (result.unconfirmed !== false || result.file || observesOnly(call.tool, call.args)) return null;
  return { claim: `${describeStep(call)} — ${coverage.verifier}`, proves: coverage.proves };
}

function noteReadBacks(run: RunSession, done: ExecutedStep): void {
  const {
    call: { tool, args },
    result,
    number,
  } = done;
  const add = (evidence: Omit<NewEvidence, 'source' | 'at'>) =>
    addEvidence(run.goal, { ...evidence, source: 'tool', at: number });
  const { text, value } = result;
  if (tool === 'media.status' && saysPlaying(text)) {
    add({ claim: 'Windows reports something is playing', proves: 'playing', detail: headline(text) });
    playbackStarted.emit(run.task.id);
  }
  const playing = SHOWS_PAGE.has(tool) && playingOnPage(text);
  if (playing) add({ claim: 'the page says that it is playing', proves: 'playing', detail: playing });
  const readBack = readBackOf(done);
  if (readBack) add(readBack);
  const files = readBack?.proves === 'sent' ? placesOf(tool, args).map((path) => basename(path)) : [];
  if (files.length > 0)
    add({ claim: `${files.join(', ')} went with it`, proves: 'attached', needle: files.join(' ') });
  const serversWord = isMcpTool(tool) && mcpProof(tool, true, text, findTool(tool)?.summary);
  if (serversWord) add(serversWord);
  if (!value) return;
  add({
    claim: `"${value.control}" reads ${value.value}`,
    proves: 'value',
    needle: `${value.control}=${value.value}`,
    detail: 'read back through UI Automation after it was set',
  });
}

function tabLabel(address: string): string {
  if (!address) return 'a new tab';
  return URL.parse(address)?.host.replace(/^www\./, '') || cutWithEllipsis(address, TAB_LABEL_CHARS);
}

function noteState(batch: Batch, { call, result, number, stateBefore }: ExecutedStep): void {
  const { tool, args } = call;
  const { state } = result;
  const { run, pendingLook } = batch;
  if (state) run.seen[state.surface] = state.text;
  // The run's own tab is gone, and the one that is read next shows nothing of what was done there.
  if (tool === 'tabs.close' && run.tab.id === null && pendingLook?.after === null)
    Object.assign(pendingLook, { before: null, steps: [] });

  if (RESTATE_AFTER.has(tool) && !result.openedTab) {
    const look = (batch.pendingLook ??= {
      surface: surfaceActedOn(tool) ?? 'page',
      // Another tab may look just like the one before it.
      before: tool === 'tabs.activate' ? null : stateBefore,
      after: null,
      steps: [],
    });
    look.after = null;
    const key = targetKey(tool, args, stateBefore);
    look.steps.push({
      tool,
      number,
      submits: result.submitted === true || sendingSteps.has(call),
      action: key ? `${tool} ${describeTarget(args, stateBefore)}` : tool,
      key,
    });
  } else if (state && state.surface === batch.pendingLook?.surface) {
    batch.pendingLook.after = state.text;
  }
}

export function takeEvidence(batch: Batch, done: ExecutedStep): void {
  const openedTab = done.call.tool === 'tabs.open' && reportedTab(done.result.text);
  if (openedTab) batch.openedTab = { id: openedTab, label: tabLabel(asTrimmed(done.call.args.url)) };
  noteState(batch, done);
  noteFiles(batch.run, done);
  noteReadBacks(batch.run, done);
}

/** Steps are replaced and never changed, because views that were published still hold them. */
export function raiseProof({ steps }: RunSession, number: number, level: ProofLevel): void {
  const step = steps[number - 1];
  if (step?.proof) steps[number - 1] = { ...step, proof: strongest(step.proof, level) };
}

export function settleConditions({ run, lines }: Batch): void {
  for (const { text, metBy, doubted } of settle(run.goal)) {
    const proofs = run.goal.evidence.filter(({ id }) => metBy.includes(id));
    const copied = proofs.flatMap(({ copyOf }) => copyOf ?? []);
    // A translation that begins as a copy is there, and still to be made.
    const remark = copied.length > 0 ? ` So far it says the same as ${copied.join(', ')}.` : '';
    const standing = proofs.some(({ isUnderWay }) => isUnderWay) ? 'UNDER WAY' : 'PROVEN';
    if (!doubted) lines.push(`${standing}: ${text}.${remark}`);
    for (const { at } of proofs) raiseProof(run, at, 'proved');
  }
}
