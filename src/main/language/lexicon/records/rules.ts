// Mishearing rules: recording one, and judging whether it may rewrite text.
import type { LexiconRule, LexiconState } from '../../../../shared/data/lexicon.ts';
import { isOrdinaryPhrase } from '../../text/words/common-words.ts';
import { normalizePhrase } from '../../text/words/normalize.ts';
import { entryById, vouchedByUser } from './entries.ts';
import { editLessonIsSafe, looksLikeMishearing } from './evidence.ts';
import { DEFAULT_OPTIONS, inferredBar } from './options.ts';
import { nowIso, recordId } from './stamps.ts';

export interface RuleOptions {
  source: LexiconRule['source'];
  entryId?: string;
  threshold: number;
  confirmNow?: boolean;
}

/** What may be inferred without the user: a close miss that is not itself plain English. */
export function isPlausibleMishearing(heard: string, target: string): boolean {
  return !isOrdinaryPhrase(heard) && looksLikeMishearing(heard, target);
}

function addRule(state: LexiconState, from: string, to: string, source: LexiconRule['source']): LexiconRule {
  const now = nowIso();
  const rule = {
    id: recordId('rule'),
    from,
    to,
    hits: 0,
    applied: 0,
    confirmed: false,
    source,
    createdAt: now,
    lastSeenAt: now,
  };
  state.rules.unshift(rule);
  return rule;
}

/** The rule that was created or strengthened; undefined when the pair is refused. */
export function recordRule(
  state: LexiconState,
  heard: string,
  target: string,
  { source, entryId, threshold, confirmNow }: RuleOptions,
): LexiconRule | undefined {
  const from = normalizePhrase(heard);
  const to = target.trim();
  const inferred = source === 'learned';
  if (!from || !to || from === normalizePhrase(to)) return undefined;
  if (inferred && !confirmNow && !isPlausibleMishearing(from, to)) return undefined;

  const rule = state.rules.find((known) => known.from === from) ?? addRule(state, from, to, source);
  rule.hits++;
  rule.lastSeenAt = nowIso();
  rule.to = to;
  if (entryId) rule.entryId = entryId;

  const bar = inferred ? inferredBar(threshold) : threshold;
  if (!rule.confirmed && (confirmNow || rule.hits >= bar)) {
    rule.confirmed = true;
    rule.source = source;
    state.stats.rulesConfirmed++;
  }
  // What was inferred, or came with the program, is taken back when it does harm. What the user has now taught is not.
  if (confirmNow) rule.source = source;
  return rule;
}

export function ruleMayFire(
  rule: LexiconRule,
  state: LexiconState,
  threshold = DEFAULT_OPTIONS.threshold,
): boolean {
  if (rule.source === 'edit') return editLessonIsSafe(rule.from, rule.to);
  if (rule.source !== 'learned') return true;
  if (rule.hits < inferredBar(threshold)) return false;

  const entry = entryById(state, rule.entryId);
  if (entry && !vouchedByUser(entry) && !entry.autoFix) return false;

  const written = normalizePhrase(rule.to);
  const startsChain = state.rules.some(
    (other) => other !== rule && other.confirmed && other.from === written,
  );
  return !startsChain && isPlausibleMishearing(rule.from, rule.to);
}
