// The gate in front of every send, post and delete of a milestone's run: it asks the person, counts the budget,
// and refuses what the job has already done. An approval is on disk before the run hears of it.
import { said } from '../../../../shared/language/said.ts';
import { actionsReadyLine } from '../../../../shared/jobs/views.ts';
import {
  type Action,
  DETAIL_CHARS,
  type DoneAction,
  keyOf,
  priorAction,
  TITLE_CHARS,
} from '../record/actions.ts';
import { type ActionState, openApprovals } from '../record/model.ts';
import { oneLine } from '../record/text.ts';
import type { Decision, LiveJob } from './live-job.ts';
import { ownQuestion } from './own-questions.ts';
import type { ActionGate, GateAnswer } from './ports.ts';

const QUESTION_CHARS = 300;
const NOTICE_TITLE_CHARS = 120;
const REF_CHARS = 300;

const NO_ALLOWANCE =
  'This job has used its allowance of sends, posts and deletes, so this one was not done. Do not try it again. Finish this milestone, saying exactly what is prepared and waiting to go.';
const HAPPENED_ALREADY = 'The user says this already happened. Treat it as done and carry on.';

const refusal = (note = ''): GateAnswer => ({ approved: false, note });

function doneBefore({ title, ref }: DoneAction): string {
  return `This was already done earlier in this job: ${title}${ref && ` (${ref})`}. It must not be done twice. Treat it as done and carry on with the rest of the milestone.`;
}

/** `schedule` lets another milestone start while this one waits for the person. */
export function gateFor(job: LiveJob, milestoneId: string, schedule: () => void): ActionGate {
  const { head, record } = job;
  const isShut = () => job.removed || head.status === 'stopped';

  async function askPerson(action: Action, text: string, key = ''): Promise<Decision> {
    const { listed } = action;
    const { title } = action.shown ?? action;
    const detail = [(action.shown ?? action).detail, listed].filter(Boolean).join('\n\n');
    const { id } = job.ask({ milestoneId, kind: 'approval', text, detail, key });
    const answered = new Promise<Decision>((resolve) => job.approvals.set(id, resolve));
    job.park(milestoneId, true);
    job.refreshAndSave();
    const open = openApprovals(record).length;
    job.notify(
      open > 1
        ? actionsReadyLine(open)
        : said('{action} — review', { action: oneLine(title, NOTICE_TITLE_CHARS) }),
      'approval',
    );
    schedule();
    const decision = await answered;
    job.park(milestoneId, false);
    return decision;
  }

  async function request(action: Action): Promise<GateAnswer> {
    if (isShut()) return refusal();
    const key = keyOf(action);
    const title = oneLine(action.title, TITLE_CHARS);
    const note = (state: ActionState, more: { ref?: string; detail?: string; to?: string } = {}) =>
      job.log(milestoneId, { kind: 'external', key, state, title, ref: '', ...more });

    const prior = priorAction(record.log, key, action);
    if (prior?.state === 'done') {
      note('duplicate', { ref: prior.ref });
      job.save();
      return refusal(doneBefore(prior));
    }
    if (!prior && head.spent.externalActions >= head.budget.externalActions) {
      job.pausing = true;
      job.event('the external-action budget is used up; the job pauses after this run', milestoneId);
      job.save();
      return refusal(NO_ALLOWANCE);
    }

    note('asked', { detail: oneLine(action.detail, DETAIL_CHARS), ...(action.to && { to: action.to }) });
    const text = prior
      ? ownQuestion(
          'Earlier I was about to: {title}. I cannot tell whether it went through. Check, then say yes to do it again or no if it already happened.',
          { title },
        )
      : oneLine((action.shown ?? action).title, QUESTION_CHARS);
    const decision = await askPerson(action, text, key);

    const happened = prior !== null && decision === 'no';
    if (decision === 'yes') {
      head.spent.externalActions++;
      job.unsettled.set(milestoneId, [...(job.unsettled.get(milestoneId) ?? []), { key, title }]);
      note('approved');
    } else if (happened) {
      note('done', { ref: 'confirmed by you' });
    } else if (!prior) {
      // A withdrawn question about an earlier approval settles nothing: that one is asked about again.
      note('declined');
    }
    const answer = await job.onceSaved(() => ({
      approved: decision === 'yes',
      note: happened ? HAPPENED_ALREADY : '',
    }));
    return answer ?? refusal();
  }

  async function permit(action: Action): Promise<GateAnswer> {
    if (isShut()) return refusal();
    const decision = await askPerson(action, oneLine(action.title, QUESTION_CHARS));
    job.refreshAndSave();
    return { approved: decision === 'yes', note: '' };
  }

  function settled(outcome: { ok: boolean; ref: string } | null): void {
    const actions = job.unsettled.get(milestoneId);
    if (!actions) return;
    job.unsettled.delete(milestoneId);
    // It stays "approved" in the log, so that the person is asked before it is done again.
    if (!outcome) return;
    const { ok, ref } = outcome;
    const state = ok ? 'done' : 'failed';
    for (const { key, title } of actions)
      job.log(milestoneId, { kind: 'external', key, state, title, ref: oneLine(ref, REF_CHARS) });
    job.save();
  }

  return { request, permit, settled };
}
