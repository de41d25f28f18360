// "Open Spotify", "go to example dot com", "new tab with YouTube".
import {
  type ActionPlan,
  type ActionStep,
  keysStep,
  rulePlan,
} from '../../../../shared/commands/action-plan.ts';
import { appOrWebSteps, defaultAppLabel, slotSteps } from '../../../../shared/commands/default-apps.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf, wordAfter } from '../../../../shared/text/spacing.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { endsWithExtension } from '../../../language/text/literals/extensions.ts';
import { CLASS, hasClass } from '../../../language/text/words/word-classes.ts';
import { doneLabel } from '../tables/done-texts.ts';
import { ALIAS_INDEX, type Destination, squeezed } from '../tables/known.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';
import { type CommandContext, inBrowser } from './context.ts';

export const OPEN_VERBS = 'open|launch|start|run|go to|bring up|show me|switch to|pull up|fire up';

const NEW_TAB_WAIT_MS = 140;
const MAX_NAME_WORDS = 6;
const MIN_SQUEEZED_CHARS = 3;

const OPEN = forms(`(${OPEN_VERBS}) [up] [the|my|a|an] NAME`);
const NEW_TAB = forms('[open|make|start] [a|another] new tab (with|for|to|on|at|and go to|and open to) NAME');
const PLAIN_OPEN_VERB = /^(?:open|launch)\b/i;
const GO_TO = /^go\s+to\b/i;
/** "Start a timer", "run the tests". A program's name has a capital behind an article. */
const STARTS_A_THING = /^(?:[Ss]tart|[Rr]un)\s+(?:up\s+)?(?:an?|the|my)\s+\p{Ll}/u;

const CLOSING_MARK = /[.,!?]/;
const WHOLE_LINK = /^https?:\/\/\S+$/i;
const HOST_AND_PATH = /^[\w-]+(?:\.[\w-]+)+(?:\/\S*)?$/;
const TOP_LEVEL_DOMAIN = /\.[a-z]{2}/i;
/** "Index.tsx and check the imports" */
const GOES_ON_AFTER_NAME = /\.[^\s./]+\s/;
/** "Start without me. Full stop.", but "example. Com" */
const NEXT_SENTENCE = /[.!?]\s+(?!(?:Com|Org|Net)\b)\p{Lu}/u;
/** "Source. It works", but not "Dr. Mario" */
const TWO_SENTENCES = /\p{L}{3}[.!?]\s+\p{Lu}/u;

const POLITE_START = /^(?:for\s+me|please)\b[\s,]*/i;
const POLITE_END = new RegExp(
  String.raw`(?:[\s,.!]+${either('for me|please|now|thanks|thank you')})+[\s,.!]*$`,
  'i',
);
const KIND_END = new RegExp(String.raw`[\s,.!]+${either('app|application|website|site|page')}[\s,.!]*$`, 'i');
const NOT_A_NAME = wholeWords(
  'is|are|was|were|be|been|being|am|has|have|had|does|do|did',
  "will|would|can|could|should|isn'?t|aren'?t|wasn'?t",
);
const POINTS_AT_SOMETHING = forms(
  `(that|this|these|those|the|it|them|one) [file|files|folder|document|doc|one|thing|link|page|tab|window|app];
   (first|second|third|fourth|fifth|last|next|previous|other|new) (tab|window|page|file|folder|document); tab NUMBER;
   something; anything; everything; file; files; folder; document; thing; a (file|folder)`,
);

/** "My mail and answer Sara", "the last file I downloaded" */
const MORE_THAN_A_NAME =
  /\b(?:and|then)\s+\p{Ll}|\b(?:file|folder|document)s?\s+(?:I|i|we|that|called|from|with|about)\b/u;

function asUrl(spoken: string): string | null {
  const text = trimEndOf(spoken.trim(), CLOSING_MARK);
  if (WHOLE_LINK.test(text)) return text;
  const written = text.replace(/\sdot\s/gi, '.').replace(/\sslash\s/gi, '/');
  const joined = written.replace(/\s/g, '');
  if (NEXT_SENTENCE.test(text)) return null;
  if (GOES_ON_AFTER_NAME.test(written) || TWO_SENTENCES.test(written) || isFileName(joined)) return null;
  return HOST_AND_PATH.test(joined) && TOP_LEVEL_DOMAIN.test(joined) ? `https://${joined}` : null;
}

/** "package.json" is no address. Some extensions are also the ends of addresses: bun.sh, docs.rs. */
function isFileName(name: string): boolean {
  return endsWithExtension(name) && !/\.(?:sh|rs|so|md|py)$/i.test(name);
}

function lookup(spoken: string): Destination | undefined {
  const name = trimEndOf(spoken.trim().toLowerCase(), CLOSING_MARK);
  const exact = ALIAS_INDEX().find(({ phrase }) => phrase === name);
  const loose = squeezed(name);
  if (exact || loose.length < MIN_SQUEEZED_CHARS) return exact?.entry;
  return ALIAS_INDEX().find((known) => known.squeezed === loose)?.entry;
}

export function destinationLabel(name: string): string | undefined {
  return lookup(name)?.label;
}

export function isDestination(name: string): boolean {
  return Boolean(lookup(name) ?? asUrl(name));
}

function labelFor(name: string, { apps = {} }: CommandContext): Said | string {
  const { slot, label } = lookup(name) ?? {};
  const known = slot ? defaultAppLabel(slot, apps) : label;
  return known ? said(known) : splitWords(name).map(upperFirst).join(' ');
}

/** In the browser that is in front, when one is. */
export function newTabSteps(address: string, context: CommandContext): ActionStep[] {
  if (!inBrowser(context)) return [{ kind: 'launch', target: address }];
  return [
    keysStep('ctrl+t'),
    { kind: 'wait', ms: NEW_TAB_WAIT_MS },
    { kind: 'text', text: address },
    keysStep('enter'),
  ];
}

export function matchNewTab(text: string, context: CommandContext): ActionPlan | null {
  const name = NEW_TAB(text)?.NAME;
  if (!name) return null;
  const entry = lookup(name);
  const chosen = entry?.slot && slotSteps(entry.slot, context.apps ?? {}).at(-1)?.target;
  const address = asUrl(name) ?? chosen ?? entry?.web ?? entry?.url;
  if (!address) return null;
  return rulePlan(
    'new-tab',
    doneLabel('New tab — {name}', { name: labelFor(name, context) }),
    newTabSteps(address, context),
    'new tab with destination',
  );
}

function openSteps(name: string, { apps = {} }: CommandContext): ActionStep[] {
  const entry = lookup(name);
  if (entry?.slot) return slotSteps(entry.slot, apps);
  const address = asUrl(name) ?? (entry?.app ? undefined : (entry?.url ?? entry?.web));
  if (address) return [{ kind: 'launch', target: address }];
  if (!entry?.app || !hasArabic(name)) return appOrWebSteps(entry?.app ?? name, entry?.web);
  // An Arabic Windows has its programs under the names that were said.
  return [...appOrWebSteps(entry.app), ...appOrWebSteps(name, entry.web)];
}

/** "Word and Excel" */
function namesSeveral(name: string): boolean {
  const names = name.split(/\s+and\s+|,\s*/);
  return names.length > 1 && names.some(isDestination);
}

function nameIn(spoken: string): string {
  // "What's App" ends in a word that is otherwise dropped.
  if (lookup(spoken)) return spoken;
  const name = spoken.replace(POLITE_START, '').replace(POLITE_END, '').replace(KIND_END, '');
  return trimEndOf(name, /[\s,.!]/);
}

/** "Run the tests" and "interested and open, but not obsessed" are ordinary words. A program's name has a capital. */
export function plainlyAsksToOpen(text: string): boolean {
  const name = nameIn(OPEN(text)?.NAME ?? '');
  return isDestination(name) || (PLAIN_OPEN_VERB.test(text) && /^[^\p{Ll}]/u.test(name));
}

/** "Open on Sundays", "show me how it works" and "open the window, it's hot", but not "After Effects" */
function isClause(name: string): boolean {
  const goesOn = /^\p{Ll}/u.test(name) && hasClass(wordAfter(name, 0), CLASS.PREP | CLASS.CONJ | CLASS.WH);
  return (goesOn || /\b(?:I|it|he|she|we|they)\b/.test(name)) && !isDestination(name);
}

export function matchOpen(text: string, context: CommandContext): ActionPlan | null {
  const name = nameIn(OPEN(text)?.NAME ?? '');
  if (!name || ((GO_TO.test(text) || STARTS_A_THING.test(text)) && !isDestination(name))) return null;
  if ((MORE_THAN_A_NAME.test(name) || TWO_SENTENCES.test(name) || namesSeveral(name)) && !isDestination(name))
    return null;
  if (
    NOT_A_NAME.test(name) ||
    isClause(name) ||
    POINTS_AT_SOMETHING(name) ||
    splitWords(name).length > MAX_NAME_WORDS
  )
    return null;
  return rulePlan(
    'open',
    doneLabel('Opened {name}', { name: labelFor(name, context) }),
    openSteps(name, context),
    'open destination',
  );
}
