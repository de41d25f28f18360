// A stuck run's problem in words that may leave the machine, and the hint that comes back in words for the model.
import { cutText } from '../../../../shared/text/cut.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { researchQuery } from '../../reasoning/research/how-to.ts';
import { learningLink, type LearningLink } from '../links.ts';

export const HINT_CHARS = 900;
const QUERY_WORDS = 48;
const MIN_PROBLEM_CHARS = 8;
const APP_CHARS = 80;
const ACTION_CHARS = 120;
const SUBJECT_CHARS = 160;
const TASK_CHARS = 300;

const FAILED_LEAD = /^\s*failed\s*(?:\[[^\]]*\])?\s*:\s*/i;
const ADDRESS_WITH_PATH = /(?:https?:\/\/)?([\w-]+(?:\.[\w-]+)+)\/\S*/gi;
const LONG_NUMBER = /\d{3,}/g;
const HOW_TO = /^how (?:to|do|can)\s+(?:i\s+)?/i;
const ANSWER_HEADING = /^Google AI Mode answered.*[\r\n]*/;
const ANSWER_SOURCES = /^[ \t]*(?:top results:|\(no source links)/m;

const SYMPTOMS: Partial<Record<string, string>> = {
  stalled: 'nothing changes',
  circling: 'keeps coming back to the same screen',
};

export interface StuckReport {
  runId: string;
  task: string;
  /** The limit that was hit. */
  kind: string;
  /** Of the last step. `error` is empty unless it failed. */
  tool: string;
  action: string;
  error: string;
  observations: readonly string[];
  /** The focused window. */
  app: string;
  skillIds: readonly string[];
  /** Else only what earlier runs have taught is offered. */
  mayLookUp: boolean;
  onLookup?(): void;
}

export interface StuckHint {
  from: 'learned' | 'research' | 'server';
  hint: string;
  query?: string;
  patchId?: string;
}

type Wording = Pick<LearningLink, 'problemWords' | 'shareable'>;

export function stuckProblem({ error, action, kind }: StuckReport, wording: Wording): string {
  const stated = wording.problemWords(error);
  if (stated.length >= MIN_PROBLEM_CHARS) return stated;
  return wording.problemWords(
    `${wording.problemWords(action)} ${SYMPTOMS[kind] ?? 'same result every time'}`,
  );
}

export function stuckApp(focus: string, wording: Wording): string {
  return wording.shareable(collapseSpaces(focus), APP_CHARS).trim();
}

export function stuckQuery(report: StuckReport, wording: Wording): string {
  const error = report.error
    .replace(FAILED_LEAD, '')
    .replace(ADDRESS_WITH_PATH, '$1')
    .replace(LONG_NUMBER, '')
    .trim();
  const subject = trimEndOf(wording.shareable(error || report.action, SUBJECT_CHARS), /[\s,;:.-]/);
  if (!subject) return '';
  const purpose = researchQuery(wording.shareable(report.task, TASK_CHARS)).replace(HOW_TO, '');
  const [app] = stuckApp(report.app, wording).split(/ [—–-] /);
  const question = [
    app && `${app}: `,
    error ? `"${subject}" keeps happening` : `${subject} does nothing — the same result every time`,
    '. How do I fix this?',
    purpose && ` I'm trying to ${purpose}.`,
  ];
  return splitWords(question.join('')).slice(0, QUERY_WORDS).join(' ');
}

/** A search engine's answer without its heading and its list of sources. */
export function answerBody(text: string, limit = HINT_CHARS): string {
  const [beforeSources = ''] = text.trim().replace(ANSWER_HEADING, '').split(ANSWER_SOURCES);
  const body = beforeSources.trim();
  return body.length > limit ? `${cutText(body, limit).trimEnd()} …` : body;
}

/** Appended to the turn that tells the model to correct itself. */
export function stuckNote({ from, hint, query }: StuckHint, lastAction = ''): string {
  const action = learningLink.current.shareable(lastAction, ACTION_CHARS);
  const closing = action ? `Do not send "${action}" again.` : 'Do not repeat what you just did.';
  if (from === 'learned')
    return `\n\nYOU HAVE HIT THIS BEFORE. An earlier run that was proved done got past it like this:\n${hint}\nApply that in your very next step. ${closing}`;
  const lead =
    from === 'research'
      ? `LOOKED UP JUST NOW${query ? ` ("${query}")` : ''} — what works instead:`
      : 'A SUGGESTION from another model, which has looked nothing up:';
  return `\n\n${lead}\n${hint}\nTry it in your next step if it fits what you have seen. ${closing}`;
}
