// What the model is told about its goal: after every batch, when its "done" is sent back, and when it must replan.
import { describeSize } from '../../../../shared/text/file-size.ts';
import { paragraphs, section, withReason } from '../text-blocks.ts';
import { MAX_DONE_REFUSALS, type RunGoal } from './goal.ts';
import { criteriaWith, objectives, type GoalVerdict, type Objectives } from './verdict.ts';

const MAX_SHOWN = 6;
const YOURS_TO_JUDGE = 'YOURS TO JUDGE, by what you have seen:';

function checklist(box: string, items: readonly string[]): string[] {
  const shown = items.slice(0, MAX_SHOWN);
  if (items.length > MAX_SHOWN) shown.push(`and ${items.length - MAX_SHOWN} more`);
  return shown.map((item) => `  ${box} ${item}`);
}

function provedLines(done: Objectives['done']): string[] {
  return checklist(
    '[x]',
    done.map(({ text, evidence }) => withReason(text, evidence)),
  );
}

function fileLines({ artifacts }: RunGoal): string[] {
  if (artifacts.length === 0) return [];
  const earlier = artifacts.length - MAX_SHOWN;
  return [
    ...(earlier > 0 ? [`  ${earlier} earlier, and the newest:`] : []),
    ...artifacts
      .slice(-MAX_SHOWN)
      .map((file) => `  ${file.path} — ${describeSize(file.bytes)}, ${file.status.toLowerCase()}`),
    '  Use those paths exactly. Do not retype a filename from memory or pick one by eye.',
  ];
}

function entityLines({ entities }: RunGoal): string[] {
  const placed = entities.filter(({ ref }) => ref !== undefined).slice(0, MAX_SHOWN);
  const lost = entities
    .filter(({ ref, status }) => ref === undefined && status === 'lost')
    .slice(0, MAX_SHOWN);
  return [
    ...placed.map(({ identity, ref }) => `  ${identity} → [${ref}]`),
    ...lost.map(
      ({ identity }) => `  ${identity} → not on this screen; look for it rather than guessing a number`,
    ),
  ];
}

/** The block that ends every observation; empty for a goal without conditions and files. */
export function renderGoal(goal: RunGoal): string {
  if (goal.criteria.length === 0 && goal.artifacts.length === 0) return '';
  const { current, remaining, toJudge, done } = objectives(goal);
  const givenUp = criteriaWith(goal, 'blocked').slice(0, MAX_SHOWN);
  return [
    ...(goal.outcome ? [`GOAL: ${goal.outcome}`] : []),
    ...section('PROVEN:', provedLines(done.filter(({ isUnderWay }) => !isUnderWay))),
    ...section('UNDER WAY, without you:', provedLines(done.filter(({ isUnderWay }) => isUnderWay))),
    ...section('NOT PROVEN YET:', checklist('[ ]', [current, ...remaining].filter(Boolean))),
    ...section(YOURS_TO_JUDGE, checklist('[?]', toJudge)),
    ...section(
      'GIVEN UP ON:',
      givenUp.map(({ text, note }) => `  [!] ${withReason(text, note)}`),
    ),
    ...section('FILES THIS RUN HAS:', fileLines(goal)),
    ...section('THINGS THIS TASK IS ABOUT, RIGHT NOW:', entityLines(goal)),
    ...(current ? [`STILL TO DO: ${current}`] : []),
    ...(remaining.length > 0 ? [`THEN: ${remaining.join(' → ')}`] : []),
  ].join('\n');
}

const LAST_SEND_BACK =
  'This is the last time this will be sent back. If the missing part genuinely cannot be done, say done again and state plainly which of those lines did not happen and why. ' +
  'The run will be recorded as partly finished, which is the truth, rather than as a success. ' +
  'Write your answer for someone who is not technical: at most two short sentences, one saying what you did and one saying what you could not finish or check, in everyday words. ' +
  'Never mention reads, proofs, verification, tools or steps.';

/** Sends an unproved "done" back. Count this send-back in `doneRefusals` first. */
export function renderRefusal(goal: RunGoal, { missing, unverifiable }: GoalVerdict): string {
  const parts = [
    [
      'NOT DONE. You said this was finished. Nothing this run has observed shows that it is:',
      ...missing.map((text) => `  [ ] ${text}`),
    ].join('\n'),
    'That list is not a judgement about your reasoning — it is what the runtime watched happen, and none of it is evidence for the line above. Carry on and do the part that is missing. ' +
      'If it was done before, they did not ask you for it, or will do it themselves, do not do it: say done again, say why in the answer, and add "notAsked":true.',
  ];
  if (unverifiable.length > 0) {
    const pronoun = unverifiable.length > 1 ? 'them' : 'it';
    parts.push(`Also still outstanding, and only you can speak to ${pronoun}: ${unverifiable.join('; ')}.`);
  }
  if (goal.doneRefusals >= MAX_DONE_REFUSALS) parts.push(LAST_SEND_BACK);
  return parts.join('\n\n');
}

const REPLAN_REASONS = {
  failure: 'That step failed, so the world is not where the plan assumed it would be.',
  refused: 'The run is not finished.',
};
export type ReplanReason = keyof typeof REPLAN_REASONS;

export function renderReplan(goal: RunGoal, why: ReplanReason, extra?: string): string {
  const { current, remaining, toJudge, done } = objectives(goal);
  const paths = goal.artifacts.slice(-MAX_SHOWN).map(({ path }) => `  ${path}`);
  return paragraphs([
    [`REPLAN. ${REPLAN_REASONS[why]}`, ...(extra ? [extra] : [])],
    section('ALREADY PROVED — do not do any of this again:', provedLines(done)),
    section('FILES THIS RUN ALREADY HAS — use these paths, do not fetch them again:', paths),
    section(YOURS_TO_JUDGE, checklist('[?]', toJudge)),
    current
      ? [`STILL TO DO: ${current}`, ...(remaining.length > 0 ? [`AFTER THAT: ${remaining.join(' → ')}`] : [])]
      : [
          'Everything that can be proved is. When the rest is done too, say done, and tell the user what happened.',
        ],
    [
      'Work out what is different, then act. Do not repeat the step that just failed unchanged. If it cannot be done, say done and tell the user so.',
    ],
  ]);
}
