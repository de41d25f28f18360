// What dictation, the history and the run loop call to leave an anonymous improvement event. None of it throws.
import { platform } from '../../../../platform/current.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import {
  minorVersion,
  osOf,
  type CommonFacts,
} from '../../../../shared/telemetry/improvement/common-facts.ts';
import {
  correctionEvent,
  type CorrectionFacts,
  type LibraryLookup,
} from '../../../../shared/telemetry/improvement/correction-event.ts';
import {
  dictationEvent,
  firedRules,
  type DictationFacts,
  type FiredRule,
} from '../../../../shared/telemetry/improvement/dictation-event.ts';
import { runEvents, type RunFacts } from '../../../../shared/telemetry/improvement/run-events.ts';
import { queueImprovement } from './queue.ts';

const MAX_RECENT = 50;
const MAX_TERM_CHARS = 48;

/** Finds a text among the terms of the public vocabulary libraries, and never among the user's own. */
export const libraryLookup = new Slot<LibraryLookup>('libraryLookup');

/** The rules that changed the dictation which is being finished. */
let pendingRules: FiredRule[] = [];
/** By transcript id: what a later correction needs to know of its dictation. */
const recent = new Map<string, Pick<CorrectionFacts, 'fired' | 'process' | 'language'>>();

const libraryTerm: LibraryLookup = (text) =>
  text && text.length <= MAX_TERM_CHARS ? libraryLookup.current?.(text) : undefined;

function commonFacts(): CommonFacts {
  const { os, version } = platform().app;
  return { nowMs: Date.now(), os: osOf(os), ver: minorVersion(version) };
}

/** Takes change texts of the form "heard -> Term". */
export function noteLibraryRulesFired(changes: readonly string[]): void {
  pendingRules = firedRules(changes);
}

export function noteImprovedDictation(transcriptId: string, facts: Omit<DictationFacts, 'fired'>): void {
  const fired = pendingRules;
  pendingRules = [];
  recent.set(transcriptId, { fired, process: facts.process, language: facts.language });
  for (const oldest of [...recent.keys()].slice(0, -MAX_RECENT)) recent.delete(oldest);
  queueImprovement(() => [dictationEvent({ ...facts, fired: fired.map(({ id }) => id) }, commonFacts())]);
}

export function noteImprovedCorrection(
  transcriptId: string,
  before: string,
  after: string,
  surface?: string | null,
): void {
  queueImprovement(() => [
    correctionEvent({ ...recent.get(transcriptId), before, after, surface, libraryTerm }, commonFacts()),
  ]);
}

export function noteImprovedRun(facts: RunFacts): void {
  queueImprovement(() => {
    const { run, generations } = runEvents(facts, commonFacts());
    return [run, ...generations];
  });
}
