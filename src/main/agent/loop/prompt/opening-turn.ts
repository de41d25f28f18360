// The first user turn: all that set-up learned about the request and the machine, ending with the task.
import { answersIn } from '../../../../shared/agent/answered-task.ts';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { languageInfo } from '../../../../shared/language/languages.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { cutText, cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { foldersLine } from '../../../core/files/known-folders.ts';
import { agentMachineLine } from '../../../core/machine/machine.ts';
import { type Owner, ownerLine } from '../../../core/machine/owner.ts';
import { machineTimeZone } from '../../../core/machine/time-zone.ts';
import { section } from '../../reasoning/text-blocks.ts';
import { joinNotes } from '../channels.ts';
import type { FailedAttempt, FollowUpContext } from '../task.ts';
import { capabilityBlock } from './capability/capability-block.ts';

const MAX_APPS_SHOWN = 140;
const EXCHANGES_SHOWN = 6;
const EXCHANGE_CHARS = 2000;
/** "Make it friendlier" is about the whole letter. */
const LAST_ANSWER_CHARS = 8000;
const ATTEMPT_CHARS = 600;

/** A field that is empty or absent leaves its block out. */
export interface OpeningTurnInput {
  task: string;
  /** What is to be done, where the task says more than that. */
  about?: string;
  now: Date;
  focus?: string | null;
  /** These four follow the task, and each brings its own leading blank line. */
  memory?: string;
  experience?: string;
  research?: string;
  recent?: string;
  coding?: string;
  ruleBlocks?: readonly string[];
  /** Lines of tools that the index leaves out. */
  toolLines?: readonly string[];
  screen?: string;
  follows?: FollowUpContext | null;
  retryOf?: FailedAttempt & { leftBehind: string };
  unattended?: boolean;
  /** The files that an automation was allowed to change when it was made. */
  mayWrite?: readonly string[];
  fromPhone?: boolean;
  askOnly?: boolean;
  browserConnected?: boolean;
  /** It was here before, and comes back by itself. */
  browserComesBack?: boolean;
  /** The agent's own browser can be used. */
  ownBrowser?: boolean;
  apps?: readonly string[];
  owner?: Owner | null;
  surfaces?: string;
  openTabs?: string;
  defaults?: string;
  picksPlans?: boolean;
  manner?: Settings['agentManner'];
  length?: Settings['agentLength'];
  reportToFile?: boolean;
  spokenLanguage?: string | null;
  importFrom?: readonly string[] | null;
  memoryEdit?: boolean;
}

const UNATTENDED =
  'This is an unattended scheduled run. Nobody is watching, so you cannot ask questions, and what needs a yes waits until the user gives it. Finish or fail cleanly.';
const FROM_PHONE =
  'The user asked this from their phone, and may be away from this computer. Your final answer reaches them there by itself, with the files that you write. Only other files are sent, by telegram.me {"action":"send","file":"…"}.';
const ASK_ONLY =
  'ASK MODE: the user wants an answer, not an action. Only read and look (page.read, screen.capture, files.read, web.search, connected-service reads) and answer. ' +
  'Do not click, type, send, save, open apps or change anything — those steps are refused. If the request needs something done, say what you would do and that they can ask for it in Agent mode.';
const MEMORY_EDIT =
  `This asks to look at or change the user's saved memory, which you can edit: call memory.edit {"action":"show"} first, then make the changes with memory.edit {"action":"apply","changes":[...]} in one or a few calls, and tell them what changed. ` +
  'Every change is backed up first and "undo" puts it back.';
const REPORT_TO_FILE =
  'The user wants written answers kept. When your answer is more than a sentence or two, write it to a Markdown file with doc.write before you finish — somewhere sensible, named after the task and dated — and name the path in your final answer. ' +
  'Do not do this for a one-line answer; a file containing one sentence is litter, not a record.';
const PICKS_PLANS =
  'The user leaves the choice of a plan to you: where a service, or the work itself, comes in several, take the one that fits what they asked, do not ask which, and name it in your final answer.';
const SHORT_ANSWER =
  'Keep the final answer to one or two sentences: what happened, and anything the user has to do. Details stay available in the steps on the card, so nothing is lost by not saying it. If something went wrong, that is one of the two sentences.';

const MANNER_LINES: Partial<Record<string, string>> = {
  warm: 'Write back like a friendly colleague: warm, a little conversational, and encouraging when something went well. Never at the expense of accuracy — a failure is still reported as a failure, plainly, and a warning is never softened into a reassurance.',
  brisk:
    'Write back curtly. No greeting, no sign-off, no pleasantries, no restating the question. Facts and what needs doing. Being terse never means leaving something out: if it failed, or there is a caveat, it still goes in — just without the cushioning.',
};

const CLOCK = lazy(
  () =>
    new Intl.DateTimeFormat('en-GB', {
      weekday: 'long',
      day: 'numeric',
      month: 'long',
      year: 'numeric',
      hour: '2-digit',
      minute: '2-digit',
    }),
);

function mannerLine(manner = 'plain', length = 'full'): string {
  return [MANNER_LINES[manner], length === 'short' && SHORT_ANSWER].filter(Boolean).join(' ');
}

function clockLine(now: Date): string {
  const zone = machineTimeZone();
  return `The user's clock says ${CLOCK().format(now)}${zone && ` (time zone ${zone})`}. Convert times to it.`;
}

function importLine(names: readonly string[]): string {
  if (names.length === 0) return '';
  const from = JSON.stringify(names.length === 1 ? names[0] : names);
  return `This asks to import what ${names.join(', ')} knows about the user into their memory. Dorvane does that itself: call memory.import with {"from": ${from}} as your first step and tell them what it reports. Do not open those chat sites or type into them yourself.`;
}

function writeLine(files: readonly string[]): string {
  return `Nobody need be asked when you change ${files.join(', ')}, with files.write or with a command that names the whole path. Changing any other file that is there already has to wait for the user.`;
}

function browserAway({ browserComesBack, ownBrowser }: OpeningTurnInput): string {
  if (browserComesBack)
    return "The user's Chrome is away for the moment. The page and tabs tools wait for it, and say so if it stays away.";
  const away =
    "The user's Chrome is not connected, so the page and tabs tools do not work now. What can only be done there has to wait: tell the user to connect Chrome for it, whatever is said of their accounts below.";
  return ownBrowser ? `${away} Read and use web pages in Dorvane's own browser, with background.open.` : away;
}

function situation(input: OpeningTurnInput): string {
  return [
    clockLine(input.now),
    input.focus && `They are currently in: ${input.focus}`,
    [agentMachineLine(), foldersLine(), input.owner && ownerLine(input.owner)].filter(Boolean).join(' '),
    !input.browserConnected && browserAway(input),
    input.surfaces && `\n${input.surfaces}`,
    input.unattended && UNATTENDED,
    input.mayWrite?.length && writeLine(input.mayWrite),
    input.fromPhone && FROM_PHONE,
    input.askOnly && ASK_ONLY,
    importLine(input.importFrom ?? []),
    input.memoryEdit && MEMORY_EDIT,
  ]
    .filter(Boolean)
    .join('\n');
}

function appsBlock(apps: readonly string[]): string {
  if (apps.length === 0) return '';
  const shown = apps.slice(0, MAX_APPS_SHOWN);
  const rest = shown.length < apps.length ? `, ${shown.length} shown — use app.list to search the rest` : '';
  return `Installed on this computer (${apps.length} apps${rest}):\n${shown.join(', ')}`;
}

const AFTER_A_TASK = [
  'This is a FOLLOW-UP in an ongoing conversation. The user has just watched you finish the task below and is now saying',
  'something else about it — so "that", "it", "the same", "the other one" and "again" refer to this, not to anything on',
  'screen. Do or answer what they say now, in the light of what you already said and did; do not redo work the conversation already has.',
];
const AFTER_A_QUESTION = [
  'You ended the task below with a question, and this is what the user says to it. The task is still to be done: carry it',
  'out now, in the light of what they say. What you did before you asked still stands.',
];

const AFTER_AN_ATTEMPT =
  'An EARLIER ATTEMPT at this very task ended before it was finished. Go on from there. Do nothing again that it has done: above all, send, post, buy or delete nothing a second time.';

/** A task that goes on after an answer holds the question itself, and nothing of that is told twice. */
function followUpBlock(
  { task, result, earlier = [], asked, options, failed, leftBehind }: FollowUpContext,
  said: string,
): string {
  const isHeldBy = (words: string, whole: string) => answersIn(whole).length > 0 && whole.startsWith(words);
  const isInTask = isHeldBy(task, said);
  const isAgain = failed && task === said;
  const later = (at: number) => [...earlier.slice(at + 1).map((exchange) => exchange.said), task, said];
  const short = (text: string | undefined, limit: number) => cutWithEllipsis((text ?? '').trim(), limit);
  const exchanges = earlier
    .filter((exchange, at) => !later(at).some((whole) => isHeldBy(exchange.said, whole)))
    .slice(-EXCHANGES_SHOWN)
    .flatMap(({ said, answer }) => [
      `- They said: ${short(said, EXCHANGE_CHARS)}`,
      `  You answered: ${short(answer, EXCHANGE_CHARS) || '(nothing)'}`,
    ]);
  const answered = short(result, LAST_ANSWER_CHARS);
  const answer = answered ? `You ${asked ? 'asked' : 'answered'}: ${answered}` : 'You have not answered yet.';
  return [
    ...(asked ? AFTER_A_QUESTION : isAgain ? [AFTER_AN_ATTEMPT] : AFTER_A_TASK),
    ...section('Earlier in this conversation:', exchanges),
    ...(isInTask ? [] : [`Previously asked: ${task}`, answer]),
    ...section('The answers that you offered, in their order:', asked ? (options ?? []) : []),
    ...section('What you found and changed then, newest last:', leftBehind ? [leftBehind] : []),
  ].join('\n');
}

function retryBlock({ result, leftBehind }: NonNullable<OpeningTurnInput['retryOf']>): string {
  return [
    AFTER_AN_ATTEMPT,
    `It ended with: ${cutText(result.trim(), ATTEMPT_CHARS)}`,
    ...section('What it found and changed, newest last:', leftBehind ? [leftBehind] : []),
  ].join('\n');
}

function languageLine(code: string): string {
  const name = languageInfo(code.trim().toLowerCase())?.label;
  if (!name) return '';
  return (
    `The user spoke to you in ${name}. Write every word they will read or hear in ${name} — the "say" line, the final answer, every todo, and the title and detail of every confirmation. ` +
    "This is measured, not guessed: the recogniser reported it. Text you type into somebody else's page or search box still goes in whatever language that page needs."
  );
}

export function openingTurn(input: OpeningTurnInput): string {
  const { task, memory = '', experience = '', research = '', recent = '' } = input;
  const blocks = joinNotes([
    situation(input),
    input.screen,
    appsBlock(input.apps ?? []),
    input.openTabs,
    input.defaults,
    input.follows && followUpBlock(input.follows, task),
    input.retryOf && retryBlock(input.retryOf),
    capabilityBlock({
      task: input.about ?? task,
      facts: memory.split(/\r?\n/),
      found: input.follows?.leftBehind,
    }),
    input.coding,
    input.ruleBlocks?.join('\n\n'),
    input.toolLines?.length
      ? ['MORE TOOLS, for what this request is about:', ...input.toolLines].join('\n')
      : '',
    input.picksPlans && PICKS_PLANS,
    mannerLine(input.manner, input.length),
    languageLine(input.spokenLanguage ?? ''),
    input.reportToFile ? REPORT_TO_FILE : '',
    `Task: ${task}`,
  ]);
  return blocks + memory + experience + research + recent;
}
