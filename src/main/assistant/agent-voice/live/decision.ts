// Reads a sentence of live mode as quick actions, up to the first step that needs the agent.
import { type ActionPlan, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { CommandContext } from '../../commands/recognise/context.ts';
import { doneLabel } from '../../commands/tables/done-texts.ts';
import { isRealtimeStop } from './phrases.ts';

export type ParseAction = (text: string, context: CommandContext) => ActionPlan | null;

export interface RealtimeDecision {
  plans: ActionPlan[];
  /** What is left for the agent. */
  rest: string | null;
  stop: boolean;
  /** The labels of `plans`. */
  done: string[];
}

const LABEL_TEXT_CHARS = 40;

const ARABIC_STEP_VERBS = either('افتح|ابحث|دور|اكتب|اضغط|اقفل|روح|شغل');
/** The last is the "and" that is joined to the next step's verb. */
const CONNECTOR = new RegExp(
  [
    String.raw`,?\s*(?:\b${either('and then|then|and|after that')}|(?<!\S)${either('وبعدين|وبعد كده|وبعد ذلك|ثم')})\s+`,
    String.raw`[,،]?\s+و(?=${ARABIC_STEP_VERBS}\s)`,
  ].join('|'),
  'i',
);
const STEP_VERBS = either(
  'open|go to|search|type|write|enter|press|hit|click|close|switch|scroll|select|copy|paste|cut|undo|redo',
  'new tab|play|pause|send|find|show|launch|start',
  ARABIC_STEP_VERBS,
);
const STEP_VERB = new RegExp(String.raw`^${STEP_VERBS}(?:[\s.,!؟]|$)`, 'i');

const TYPING = /^(?:type|write|enter|input|اكتب|أكتب)(?!\p{L})\s*(?:(?:out|in|here)\s+)?[:,]?\s*(.*)$/isu;
const SEND_WORDS = either(
  'press enter|hit enter|send it|send|submit',
  'واضغط [إا]نتر|و(?:ابعت|ابعث|[أا]رسل)(?:ها|ه)?',
);
const THEN_SEND = new RegExp(String.raw`[\s,]+(?:and\s+)?(?:then\s+)?${SEND_WORDS}[.!]?$`, 'i');
const QUOTATION_MARKS = /^["“']|["”']$/g;

const ARABIC_SEARCH =
  /^(?:ابحث|دور|دوّر|شوف)\s+(?:عن|على)\s+(.+?)(?:\s+(?:في|على)\s+(?:ال)?(يوتيوب|جوجل|youtube|google))?[.!؟]?$/i;
const PLAIN_SEARCH = /^search\s+(?:for\s+)?(.+)$/i;
const NAMES_AN_ENGINE = wholeWords('youtube|google');

/** What these keys do cannot be taken back, so the agent, which asks first, presses them. */
const FINAL_KEYS = wordSet('enter return delete del backspace');
const MORE_THAN_A_NAME = wholeWords('and|then|to|send|message');

function typedText(step: string): { text: string; enter: boolean } | null {
  const said = TYPING.exec(step.trim())?.[1] ?? '';
  const text = said.replace(THEN_SEND, '').replace(QUOTATION_MARKS, '');
  return text ? { text, enter: THEN_SEND.test(said) } : null;
}

export function splitSteps(sentence: string): string[] {
  const text = sentence.trim();
  if (typedText(text)) return [text];
  const steps: string[] = [];
  for (const said of text.split(CONNECTOR)) {
    const piece = trimEndOf(said.trim(), /[.!]/);
    if (piece)
      steps.push(steps.length === 0 || STEP_VERB.test(piece) ? piece : `${steps.pop()} and ${piece}`);
  }
  return steps.length > 0 ? steps : [text];
}

export function joinSteps(steps: readonly string[]): string {
  return steps.join(' and then ');
}

function normaliseSearch(step: string): string {
  const [, query, engine] = ARABIC_SEARCH.exec(step) ?? [];
  if (!query) return step;
  if (!engine) return `search for ${query}`;
  return `search ${/يوتيوب|youtube/i.test(engine) ? 'YouTube' : 'Google'} for ${query}`;
}

/** "Open YouTube and search for…" means there, although its page is not in front yet. */
function searchWhereOpened(step: string, previous: ActionPlan | undefined): string {
  const query = previous?.label.toLowerCase() === 'opened youtube' && PLAIN_SEARCH.exec(step)?.[1];
  return query && !NAMES_AN_ENGINE.test(step) ? `search YouTube for ${query}` : step;
}

function needsAgent({ kind, label, steps }: ActionPlan): boolean {
  if (kind === 'search') return false;
  if (kind === 'open') return MORE_THAN_A_NAME.test(label.replace(/^Opened /, ''));
  return kind === 'submit' || steps.some(({ combo }) => combo?.split('+').some((key) => FINAL_KEYS.has(key)));
}

function typingPlan({ text, enter }: { text: string; enter: boolean }): ActionPlan | null {
  if (enter || /[\r\n]/.test(text)) return null;
  return rulePlan(
    'shortcut',
    doneLabel('Typed "{text}"', { text: cutText(text, LABEL_TEXT_CHARS) }),
    [{ kind: 'text', text, follows: true }],
    'realtime: type',
  );
}

export function realtimeDecision(
  sentence: string,
  context: CommandContext,
  parse: ParseAction,
): RealtimeDecision {
  const stop = isRealtimeStop(sentence);
  const steps = stop || !sentence.trim() ? [] : splitSteps(sentence);
  const plans: ActionPlan[] = [];
  for (const step of steps) {
    const typed = typedText(step);
    const plan = typed
      ? typingPlan(typed)
      : parse(searchWhereOpened(normaliseSearch(step), plans.at(-1)), context);
    // Words before a command are not typed here, so running the command alone would drop them.
    if (!plan || needsAgent(plan) || (plan.precedingText && plan.kind !== 'note')) break;
    plans.push(plan);
  }
  return {
    plans,
    rest: joinSteps(steps.slice(plans.length)) || null,
    stop,
    done: plans.map(({ label }) => label),
  };
}

export function agentTask({ rest, done }: Pick<RealtimeDecision, 'rest' | 'done'>): string | null {
  if (!rest || done.length === 0) return rest;
  return `Already done just now: ${done.join('; ')}. Now: ${rest}`;
}
