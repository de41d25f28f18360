// "Search YouTube for rain sounds", "look up the weather".
import {
  type ActionPlan,
  type ActionStep,
  keysStep,
  rulePlan,
} from '../../../../shared/commands/action-plan.ts';
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { said } from '../../../../shared/language/said.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { CLASS, hasClass } from '../../../language/text/words/word-classes.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';
import { doneLabel } from '../tables/done-texts.ts';
import { GOOGLE, SEARCH_ENGINES, type SearchEngine } from '../tables/search-engines.ts';
import { type CommandContext, inBrowser, showsSite } from './context.ts';
import { destinationLabel, newTabSteps } from './open.ts';

const FOCUS_WAIT_MS = 120;

const ON_AN_ENGINE = forms('search [on|in|over on] ENGINE for QUERY');
const LOOK_AR = anySpelling('(?:ابحث|ابحثي|ابحثلي|دور|دوري|دورلي|سيرش)');
/** «ابحث في يوتيوب عن فيروز», «دور على فيروز في يوتيوب» */
const ON_AN_ENGINE_AR = [
  new RegExp(String.raw`^${LOOK_AR}\s+(?:في|ع|على)\s+(?<engine>\S+)\s+(?:عن|على)\s+(?<query>.+)$`),
  new RegExp(String.raw`^${LOOK_AR}\s+(?:عن|على)\s+(?<query>.+?)\s+(?:في|ع|على)\s+(?<engine>\S+)$`),
];
const ANYWHERE = forms('(search [the web] [for]|google (for|search)|look up|lookup|find me) QUERY');
/** «دور على المفتاح» is said to somebody, and «أبحث عن عمل» tells what one does. */
const ANYWHERE_AR = new RegExp(
  String.raw`^(?!أ)${anySpelling('(?:ابحث|ابحثي|سيرش)')}(?:\s?لي)?\s+(?:عن|على)\s+(?<query>.+)$`,
);
/** Removed one after the other. */
const AROUND_THE_QUERY = [
  /^(?:for\s+)?(?:me|us)\s+(?:on|about|for)(?:\s+|$)/i,
  /^(?:on|about|for|regarding)(?:\s+|$)/i,
  /^(?:the\s+)?(?:topic|subject)(?:\s+of)?\s+/i,
  /[\s,]+(?:for\s+me|please)$/i,
];

function tidyQuery(spoken = ''): string {
  const query = AROUND_THE_QUERY.reduce((text, words) => text.replace(words, ''), spoken.trim());
  return trimEndOf(query, /[.?!]/).trim();
}

/** The engine whose own page is in front. */
function inPageSearch(context: CommandContext): SearchEngine | undefined {
  return SEARCH_ENGINES.find(({ key, focusKey }) => focusKey && showsSite(context, key));
}

function searchPlan(engine: SearchEngine, query: string, context: CommandContext): ActionPlan {
  const label = doneLabel('{name}: {query}', { name: said(engine.label), query });
  if (engine.focusKey && inPageSearch(context)?.label === engine.label) {
    const steps: ActionStep[] = [
      keysStep(engine.focusKey),
      { kind: 'wait', ms: FOCUS_WAIT_MS },
      { kind: 'text', text: query },
      keysStep('enter'),
    ];
    return rulePlan('search', label, steps, "searched in the page's own box");
  }
  const steps = newTabSteps(engine.address + encodeURIComponent(query.toWellFormed()), context);
  return rulePlan('search', label, steps, inBrowser(context) ? 'searched in a new tab' : 'web search');
}

function namedSearch(text: string): { engine?: SearchEngine; query?: string } {
  const asked = ON_AN_ENGINE(text);
  if (asked)
    return {
      engine: SEARCH_ENGINES.find(({ key }) => key === asked.ENGINE?.toLowerCase()),
      query: asked.QUERY,
    };
  const arabic = ON_AN_ENGINE_AR.map((pattern) => pattern.exec(text)?.groups).find(Boolean);
  const site = destinationLabel(arabic?.engine ?? '');
  return { engine: SEARCH_ENGINES.find(({ label }) => label === site), query: arabic?.query };
}

export function matchEngineSearch(text: string, context: CommandContext): ActionPlan | null {
  const named = namedSearch(text);
  const { engine } = named;
  const query = tidyQuery(named.query);
  return engine && query ? searchPlan(engine, query, context) : null;
}

/** What "search" makes one noun with: "search party found him" */
const SEARCHES = wordSet(
  'party parties warrant warrants engine engines term terms results history team teams',
);

/** "Search the archive", "search and rescue", "search results are empty", "find me at the bar" */
function isPlainSpeech(text: string): boolean {
  const [verb = '', object = ''] = splitWords(text.toLowerCase());
  if (/^find me (?:at|in|on|by|near)\b/i.test(text)) return true;
  if (verb !== 'search' || /^search (?:for|the web)\b/i.test(text)) return false;
  if (SEARCHES.has(object)) return true;
  return hasClass(object, CLASS.DET | CLASS.PRON | CLASS.CONJ) || /\b(?:is|are|was|were)\b/i.test(text);
}

export function matchSearch(text: string, context: CommandContext): ActionPlan | null {
  if (isPlainSpeech(text)) return null;
  const query = tidyQuery(ANYWHERE(text)?.QUERY ?? ANYWHERE_AR.exec(text)?.groups?.query);
  return query ? searchPlan(inPageSearch(context) ?? GOOGLE, query, context) : null;
}
