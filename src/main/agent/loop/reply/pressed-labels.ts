// A click by number says nothing of what it presses, and neither does Enter. The approval rules and the card go by what
// the page itself calls the button.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { labelOfTarget } from '../../model/aim/targets.ts';
import { withBoundTab } from '../../model/aim/tab-binding.ts';
import { approvalRules } from '../../../../shared/agent/safety/approval-levels.ts';
import { actOfPress, UNREAD } from '../../../../shared/agent/safety/press.ts';
import type { RunSession } from '../session.ts';
import { justAllowed, mayWriteIn, startsProgram } from '../grants.ts';
import { stateFor, surfaceActedOn } from '../steps/batch.ts';
import { pressIn } from '../../safety/pressed-step.ts';
import { type Deed, isShownWhole, type Reading } from '../../safety/reader.ts';
import { isStrange } from '../../safety/shell/acts.ts';
import { readCall } from '../../safety/shell/command.ts';
import { risky } from '../../tools/guards.ts';
import { readDeed } from './ask-reader.ts';
import { scriptsOf, withScriptsIn } from './own-scripts.ts';
import { withFieldsAsFilled, withoutFieldSecrets } from './filled-fields.ts';
import { commandDeed, deedOf } from './read-steps.ts';

/** Only the page, the window or the reader says these of a press. */
const LOOKED_UP = wordSet(
  'label does hints fills beside behind site chat typed pays grants unseen gone window leave acts told allowed',
);

const WEB_ADDRESS = /https?:\/\/[^\s"<>]+/;

/** The same steps with `label` among their arguments where one is known, whatever the model put there. */
export function withLabels(run: RunSession, steps: readonly ToolCall[]): ToolCall[] {
  return steps.map((step) => {
    const { sends, pressed, app, launches } = factsOf(step.tool) ?? {};
    const isRead = (app === 'browser' || launches) && 'acts' in step.args;
    if (sends !== 'presses' && !pressed && !isRead) return step;
    const args = Object.fromEntries(Object.entries(step.args).filter(([name]) => !LOOKED_UP.has(name)));
    const isNamed = sends === 'presses' && surfaceActedOn(step.tool) !== null;
    const label = isNamed && labelOfTarget(args, stateFor(run, step.tool));
    return { ...step, args: label ? { ...args, label } : args };
  });
}

/** What only a reader can tell of a step: a press, or an address, whose name does not say what it does, or a strange command. */
function unreadDeed(run: RunSession, { tool, args }: ToolCall, steps: readonly ToolCall[]): Deed | null {
  const press = pressIn(tool, args);
  const act = press && actOfPress(press);
  if (press) return act === UNREAD || (act && args.allowed) ? deedOf(press, args) : null;
  const mayAsk = approvalRules(run.policy.level).cards;
  if (!startsProgram({ tool, args }) || !mayAsk || !risky(tool, args, mayWriteIn(run))) return null;
  const read = { ...args, acts: null };
  return risky(tool, read, mayWriteIn(run))
    ? null
    : commandDeed({ tool, args }, withScriptsIn(steps, scriptsOf(run)), run.facts.owner);
}

/** A deed of which a part was left out may act by that part. */
const readWhole = async (run: RunSession, deed: Deed | null): Promise<Reading | null> =>
  deed && isShownWhole(deed) ? readDeed(run, deed) : null;

/** Whether a reader finds that a command changes nothing at all, where the program merely does not know its words. */
export async function isFoundToLook(run: RunSession, step: ToolCall): Promise<boolean> {
  if (!startsProgram(step) || !readCall(step.args).every(isStrange)) return false;
  const reading = await readWhole(run, commandDeed(step, scriptsOf(run), run.facts.owner));
  return reading?.looks === true;
}

/** With what the reader makes of it, where the program itself does not know whether it only looks. */
async function withReading(run: RunSession, step: ToolCall, steps: readonly ToolCall[]): Promise<ToolCall> {
  const deed = unreadDeed(run, step, steps);
  // Nobody need read what the tool refuses.
  const isRefused = deed && (await factsOf(step.tool)?.refuses?.(step.args));
  const reading = isRefused ? null : await readWhole(run, deed);
  if (!reading) return step;
  const { acts, kind, again, sentence } = reading;
  const found = again && step.args.allowed ? 'again' : kind;
  return { ...step, args: { ...step.args, ...(acts ? { acts: found, told: sentence } : { acts: null }) } };
}

async function lookUp(run: RunSession, step: ToolCall): Promise<ToolCall> {
  const { tool, args } = step;
  const press = await factsOf(tool)
    ?.pressed?.(withBoundTab(tool, args, run.tab))
    .catch(() => null);
  // Filling in a form tells nothing of where that is.
  const site = press?.does === 'tells' && URL.parse(WEB_ADDRESS.exec(run.seen.page ?? '')?.[0] ?? '')?.host;
  if (!press) return step;
  // In a dialog, more is told of its page than the title.
  const allowed = press.site && press.behind?.includes('\n') ? justAllowed(run, press.site) : '';
  return { ...step, args: { ...args, ...(site && { site }), ...press, ...(allowed && { allowed }) } };
}

export async function withLabelsLookedUp(run: RunSession, steps: readonly ToolCall[]): Promise<ToolCall[]> {
  const found = await Promise.all(withLabels(run, steps).map((step) => lookUp(run, step)));
  const labelled = found.map((step) => withoutFieldSecrets(run, step));
  // Whatever does more than type may open another chat before the steps that follow it.
  const opener = labelled.findIndex(({ tool }) => factsOf(tool)?.sends !== 'types');
  return labelled.map((told, at) => {
    const step = withFieldsAsFilled(run, told, labelled.slice(0, at));
    if (opener < 0 || at <= opener || !factsOf(step.tool)?.pressed) return step;
    const { chat: _chat, typed: _typed, ...args } = step.args;
    return { ...step, args };
  });
}

export const withReadings = (run: RunSession, steps: readonly ToolCall[]): Promise<ToolCall[]> =>
  Promise.all(steps.map((step) => withReading(run, step, steps)));
