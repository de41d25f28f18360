// Telling from a job's log whether a send, post or delete has happened before.
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { shortHash } from '../../../core/store/digest.ts';
import type { EntryOf, LogEntry } from './model.ts';
import { overlap } from '../../../../shared/text/word-sets.ts';
import { normalise, oneLine } from './text.ts';

/** What a run wants to do, as its card shows it. */
export interface Action {
  title: string;
  /** As the card words it, where title and detail are the agent's own, which are compared. */
  shown?: { title: string; detail: string };
  detail: string;
  /** The program's own list of what a yes lets run. It is shown, and not compared. */
  listed?: string;
  /** The recipient, when the step's own arguments name one. */
  to?: string;
  /** For a card whose words are too general to compare. Only the very same steps are then the same action. */
  stepsKey?: string;
}

export interface DoneAction {
  key: string;
  title: string;
  ref: string;
  /** "approved" may have gone through: its outcome was never recorded. */
  state: 'done' | 'approved';
}

/** How much of an action the log keeps. */
export const TITLE_CHARS = 200;
export const DETAIL_CHARS = 800;

const SAME_FROM_OVERLAP = 0.85;

const MAIL_OR_HANDLE = String.raw`[\p{L}\p{N}._+-]*@[\p{L}\p{N}_-]+(?:\.[\p{L}\p{N}_-]+)*`;
const PHONE_NUMBER = String.raw`\+\d[\d -]{5,}\d|\d{7,}`;
const ADDRESS = new RegExp(`${MAIL_OR_HANDLE}|${PHONE_NUMBER}`, 'gu');

const AFTER_TO = /(?<=(?:^| )(?:to|إلى|الى):? ).+/giu;
const CAPITALISED_INSIDE = /(?<= )\p{Lu}[\p{L}\p{N}]+/gu;
const ADDRESSED = /(?<=(?:^| )(?:to:|dear|hi|hello) )\S+(?: \p{Lu}\S+)?/giu;

function actionKey(title: string, detail: string): string {
  return shortHash(`${normalise(title)}|${normalise(detail)}`);
}

export function keyOf({ title, detail, stepsKey = '' }: Action): string {
  return actionKey(title, `${detail} ${stepsKey}`);
}

function wordsOf(text: string): Set<string> {
  const words = splitWords(normalise(text)).map((word) => trimEndOf(word, /[.:]/));
  return new Set(words.filter((word) => word.length > 1));
}

/** Read from as much as the log keeps, so that a new action and a logged one are held to the same text. */
function recipientClues(action: Action): Set<string>[] {
  const title = oneLine(action.title, TITLE_CHARS);
  const detail = oneLine(action.detail, DETAIL_CHARS);
  const found = (text: string, pattern: RegExp) => text.match(pattern) ?? [];
  return [
    new Set(
      found(`${title} ${detail}`, ADDRESS).map((address) => address.toLowerCase().replace(/[ -]/g, '')),
    ),
    wordsOf([...found(title, AFTER_TO), ...found(title, CAPITALISED_INSIDE)].join(' ')),
    wordsOf(found(detail, ADDRESSED).join(' ')),
  ];
}

/** "Sam" and "Sam Smith" may be one person. "Sam Smith" and "Sam Jones" are not. */
function contradict(first: Set<string>, second: Set<string> = first): boolean {
  return !first.isSubsetOf(second) && !second.isSubsetOf(first);
}

function differentRecipients(first: Action, second: Action): boolean {
  if (first.to && second.to) return contradict(wordsOf(first.to), wordsOf(second.to));
  const theirs = recipientClues(second);
  return recipientClues(first).some((clue, index) => contradict(clue, theirs[index]));
}

/** In a long message the recipient is one word among hundreds, so it is compared apart from the overlap. */
export function sameAction(first: Action, second: Action): boolean {
  const words = ({ title, detail }: Action) => wordsOf(`${title} ${detail}`);
  return overlap(words(first), words(second)) >= SAME_FROM_OVERLAP && !differentRecipients(first, second);
}

function externalEntries(log: readonly LogEntry[]): EntryOf<'external'>[] {
  return log.filter((entry) => entry.kind === 'external');
}

export function alreadyDone(log: readonly LogEntry[]): DoneAction[] {
  const latest = new Map<string, EntryOf<'external'>>();
  for (const entry of externalEntries(log)) {
    if (entry.state !== 'asked' && entry.state !== 'duplicate') latest.set(entry.key, entry);
  }
  return [...latest.values()].flatMap(({ key, title, ref, state }) =>
    state === 'done' || state === 'approved' ? [{ key, title, ref, state }] : [],
  );
}

export function priorAction(log: readonly LogEntry[], key: string, action: Action): DoneAction | null {
  const done = alreadyDone(log);
  const asked = externalEntries(log).filter(({ state }) => state === 'asked');
  const asAsked = (item: DoneAction): Action => ({
    detail: '',
    ...(asked.find((entry) => entry.key === item.key) ?? item),
  });
  const isAlike = (item: DoneAction) => !action.stepsKey && sameAction(asAsked(item), action);
  return done.find((item) => item.key === key) ?? done.find(isAlike) ?? null;
}
