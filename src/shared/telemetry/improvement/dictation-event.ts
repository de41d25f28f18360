// A finished dictation as an improvement event.
import { oneOf } from '../../basics/records.ts';
import { appCategory } from './app-category.ts';
import { buildEvent, langOf, type CommonFacts } from './common-facts.ts';
import { IMPROVE_ENUMS, type ImprovementEvent, type ValueOf } from './schema.ts';
import { coarse, publicId } from './values.ts';

export const MAX_FIRED_RULES = 5;

export interface DictationFacts {
  language?: string | null;
  text?: string;
  mode?: string | null;
  surface?: string | null;
  process?: string | null;
  path?: string;
  words?: number;
  durationMs?: number;
  outcome?: ValueOf<'dictOutcome'>;
  /** Public ids of the library rules that changed it. */
  fired?: readonly string[];
}

/** A library rule that changed a dictation, and the term that it wrote. */
export interface FiredRule {
  id: string;
  term: string;
}

/** From change texts of the form "heard -> Term". */
export function firedRules(changes: readonly string[]): FiredRule[] {
  const rules = new Map<string, FiredRule>();
  for (const change of changes) {
    const [heard, term] = change.split(' -> ');
    if (!heard || !term) continue;
    const id = publicId('rule', heard);
    if (!rules.has(id)) rules.set(id, { id, term: term.replace(/[.,!?]$/, '') });
  }
  return [...rules.values()].slice(0, MAX_FIRED_RULES);
}

export function dictationEvent(facts: DictationFacts, common: CommonFacts): ImprovementEvent | null {
  return buildEvent('dict', common, {
    lang: langOf(facts.language, facts.text),
    mode: oneOf(facts.mode, IMPROVE_ENUMS.mode, 'unknown'),
    surface: oneOf(facts.surface, IMPROVE_ENUMS.surface, 'unknown'),
    appCat: appCategory(facts.process),
    path: oneOf(facts.path, IMPROVE_ENUMS.path, 'unknown'),
    outcome: facts.outcome ?? ((facts.words ?? 0) > 0 ? 'delivered' : 'empty'),
    words: coarse(facts.words),
    durMs: coarse(facts.durationMs),
    fired: facts.fired ?? [],
  });
}
