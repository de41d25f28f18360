// What a run's approval level makes of one turn's steps: run them, refuse them, wave them through, or ask.
import { basename } from 'node:path';
import type { AgentAction, ToolCall } from '../../../shared/agent/action.ts';
import {
  approvalRules,
  type ApprovalLevel,
  type RunMode,
} from '../../../shared/agent/safety/approval-levels.ts';
import { isMcpTool, mcpWords } from '../../../shared/agent/safety/mcp-reach.ts';
import {
  realWorldGate,
  realWorldKind,
  type RealWorldAction,
  type RealWorldKind,
  type Spent,
} from '../../../shared/agent/safety/real-world.ts';
import { amountIn, UNREAD } from '../../../shared/agent/safety/press.ts';
import type { StepPhrase } from '../../../shared/agent/step-texts.ts';
import { factsOf, type FileChange } from '../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { said, type Said } from '../../../shared/language/said.ts';
import type { RealWorldSettings } from '../../../shared/settings/blocks.ts';
import { trashName } from '../../core/machine/os.ts';
import { describeStep, stepPhrase } from '../reasoning/reply/step-label.ts';
import { classifyAction } from './action-class.ts';
import { deletesSomething, grantsByPress, mustAskAnyway } from './always-ask.ts';
import { actOfStep, pressIn } from './pressed-step.ts';
import { putsBack } from './put-back.ts';
import { hasWayBack } from './way-back.ts';

type Turn = Pick<AgentAction, 'confirm' | 'steps'>;

export interface ApprovalPolicy {
  level: ApprovalLevel;
  mode: RunMode;
}

/** Whether the tool itself has the person confirm the call. */
type Risky = (tool: string, args?: UnknownRecord) => boolean;

export interface TurnFacts extends ApprovalPolicy {
  risky: Risky;
  /** Whether the person has allowed the step to delete what it deletes. */
  mayDelete(call: ToolCall): boolean;
  /** Asked only when the turn calls, hires or pays. */
  realWorld(): Omit<RealWorldAction, 'description'> & { settings: RealWorldSettings; spent: Spent };
}

/** What needs approval: the model's own request for it, or else a step. */
export interface ApprovalSubject {
  step: ToolCall | null;
  /** The request's title, or the step's description. */
  title: string;
}

export type TurnDecision =
  /** `record` is what the step is called that records an approval given without a card. */
  | { kind: 'run'; record?: Said }
  | { kind: 'refuse'; observation: string }
  /** The gate's notes go on the card, and its amount counts as spent once the card is approved. */
  | {
      kind: 'ask';
      /** For the log, so it holds nobody's words. */
      why: string;
      subject: ApprovalSubject;
      gate?: { kind: RealWorldKind; amount: number | null; notes: readonly StepPhrase[] };
    };

const NO_ACCOUNT = new Set(['none', 'browser']);

/** A draft, or a file for their own phone: no service's tool asks about those, so the model need not either. */
function reachesOnlyUser({ tool, args }: ToolCall): boolean {
  const { app = 'none', asks } = factsOf(tool) ?? {};
  return !NO_ACCOUNT.has(app) && typeof asks === 'function' && !asks(args);
}

/** Null when nothing needs approval. In Ask mode nothing does: its steps are screened one by one instead. */
export function approvalSubject(
  { confirm, steps }: Turn,
  { level, mode }: ApprovalPolicy,
  risky: Risky,
): ApprovalSubject | null {
  if (mode === 'ask') return null;
  if (confirm && !(steps.length > 0 && steps.every(reachesOnlyUser)))
    return { step: null, title: confirm.title };
  const { strict } = approvalRules(level);
  const step = steps.find((call) => (strict ? classifyAction(call) !== 'read' : risky(call.tool, call.args)));
  return step ? { step, title: describeStep(step) } : null;
}

export function decideTurn(turn: Turn, facts: TurnFacts): TurnDecision {
  const subject = approvalSubject(turn, facts, facts.risky);
  if (!subject) return { kind: 'run' };

  const description = [subject.title, turn.confirm?.detail, toText(subject.step?.args.label)]
    .join(' ')
    .trim();
  const pays = turn.steps.some(mayPay);
  const kind = onlyWrites(turn) ? null : (realWorldKind(description) ?? (pays ? 'payment' : null));
  if (kind) {
    const { settings, spent, walletHasCard, ...action } = facts.realWorld();
    const takesCard = turn.steps.some(({ args }) => args.pays === true);
    const { told, beside } = subject.step?.args ?? {};
    const total = [toText(told), ...toText(beside).split('\n').toReversed()].find(amountIn) ?? '';
    const paid = { ...action, description, total, ...(!takesCard && { walletHasCard }) };
    const gate = realWorldGate(kind, paid, settings, spent);
    if (!gate.allowed) return notDone(gate.reason);
    return { kind: 'ask', why: `${kind} needs a yes at every level`, subject, gate: { ...gate, kind } };
  }

  const title = subject.step ? stepPhrase(subject.step) : subject.title;
  const loosens = turn.steps.some(({ tool, args }) => {
    const facts = factsOf(tool);
    return facts?.loosens?.(args) || facts?.asksAlways?.(args) || grantsByPress(tool, args);
  });
  if (loosens) return { kind: 'ask', why: 'it would allow more than the person has', subject };
  const { cards, strict } = approvalRules(facts.level);
  const reasons = [
    spends(turn) && 'its name has a word for spending',
    deletes(turn, facts) && 'it deletes',
    cards && strict && 'this level asks before every change',
    cards && !onlySignsIn(turn, facts) && (turn.confirm ? 'the model wanted a yes' : 'the tool wants a yes'),
  ];
  const why = reasons.find(Boolean);
  if (why) return { kind: 'ask', why, subject };
  return { kind: 'run', record: said('approved without asking: {title}', { title }) };
}

/**
 * It only writes with the person's connected accounts or in Dorvane, or has Dorvane ask less. "Please buy it" pays nothing there, and
 * "call the clinic" calls nobody: whoever reads it does so, if at all.
 */
function onlyWrites({ steps }: Turn): boolean {
  const changing = steps.filter((step) => classifyAction(step) !== 'read');
  return (
    changing.length > 0 &&
    changing.every((step) => {
      const { app = 'none', sends, loosens } = factsOf(step.tool) ?? {};
      const isSent = typeof sends === 'object' || !NO_ACCOUNT.has(app);
      return isSent || Boolean(loosens?.(step.args)) || keepsWords(step);
    })
  );
}

/** It changes what the user keeps in Dorvane, such as a reminder to call the doctor. Those words do nothing by themselves. */
function keepsWords({ tool, args }: ToolCall): boolean {
  const { changesOwn, keeps } = factsOf(tool) ?? {};
  return Boolean(changesOwn?.(args)) || (keeps?.(args).length ?? 0) > 0;
}

function notDone(reason: string): TurnDecision {
  return { kind: 'refuse', observation: `OBSERVATION: Not done. ${reason}` };
}

/** Also where nobody has read what stands around a press, but a sum is among it. */
function mayPay({ tool, args }: ToolCall): boolean {
  const [act, press] = [actOfStep(tool, args), pressIn(tool, args)];
  return act === 'pays' || (act === UNREAD && amountIn(`${press?.label}\n${press?.beside}`) !== '');
}

/** The model asks before each form that it submits, also where the person has saved the login for that site. */
function onlySignsIn({ steps }: Turn, { risky }: TurnFacts): boolean {
  return (
    steps.some(({ tool }) => factsOf(tool)?.signsIn) && !steps.some(({ tool, args }) => risky(tool, args))
  );
}

function spends({ confirm, steps }: Turn): boolean {
  if (steps.length > 0 && steps.every(keepsWords)) return false;
  const names = steps.flatMap(({ tool }) => (isMcpTool(tool) ? mcpWords(tool) : tool));
  return mustAskAnyway([confirm?.title ?? '', ...names].join(' '));
}

function deletes({ steps }: Turn, facts: TurnFacts): boolean {
  if (!approvalRules(facts.level).asksDeletes) return false;
  const mightDelete = ({ tool, args }: ToolCall) =>
    deletesSomething(tool, args) || actOfStep(tool, args) === UNREAD;
  return steps.some((step) => mightDelete(step) && !facts.mayDelete(step));
}

function fileQuestion({ action, path, permanent }: FileChange): Said {
  const values = { name: basename(path) };
  if (permanent) return said('Delete {name} permanently?', values);
  if (action === 'delete') return said('Move to {bin} {name}?', { ...values, bin: trashName() });
  return action === 'move' ? said('Move {name}?', values) : said('Save {name}?', values);
}

/** The same level, for a change that the file tools confirm one by one: the answer, or the card that asks for it. */
export function decideFileChange(
  change: FileChange,
  { level, mode }: ApprovalPolicy,
  isGranted: (change: FileChange) => boolean,
): boolean | { title: Said; confirmLabel: string } {
  const { action } = change;
  const { cards, strict } = approvalRules(level);
  if (mode === 'ask') return false;
  if (!cards && action !== 'delete') return true;
  const mayWrite = (path: string) => isGranted({ action: 'write', path });
  if (!strict && (action === 'delete' ? isGranted(change) : hasWayBack(change, mayWrite) || putsBack(change)))
    return true;
  return { title: fileQuestion(change), confirmLabel: action === 'write' ? 'Save' : 'Allow' };
}
