// The task that a milestone's run is given: all that it needs to know of its job, and no more.
import { alreadyDone } from '../record/actions.ts';
import type { JobCriterion, JobRecord, Milestone } from '../record/model.ts';
import { listUnder } from '../record/text.ts';
import { milestoneHeading, renderJobMd } from './job-md.ts';
import { sectionHashes } from './sections.ts';

export interface Briefing {
  text: string;
  /** The sections of the job's folder that it drew on. */
  sections: string[];
}

const FACTS_SHOWN = 20;

const OPENING =
  'You are carrying out ONE milestone of a longer job. Do only this milestone, then finish with done and say what you did, in the language of THE JOB. Other milestones are handled by other runs.';
const NOT_AGAIN =
  'ALREADY DONE — DO NOT DO ANY OF THESE AGAIN. If this milestone asks for one of them, it is already done; say so and move on:';

const textsOf = (items: readonly Pick<JobCriterion, 'text'>[]) => items.map(({ text }) => text);

function thisMilestone({ job: { milestones } }: JobRecord, milestone: Milestone): string {
  const heading = `THIS MILESTONE (${milestones.indexOf(milestone) + 1} of ${milestones.length}): ${milestone.title}`;
  return listUnder(`${heading}\nIt is done when:`, textsOf(milestone.criteria)) || heading;
}

function factsFor({ facts }: JobRecord, { id, dependsOn }: Milestone): string {
  const owners = new Set([null, id, ...dependsOn]);
  const relevant = facts.filter(({ milestoneId }) => owners.has(milestoneId));
  return listUnder('WHAT EARLIER MILESTONES FOUND:', textsOf(relevant.slice(-FACTS_SHOWN)));
}

function actionsDone({ log }: JobRecord): string {
  const lines = alreadyDone(log).map(({ title, ref, state }) => {
    const doubt = state === 'approved' ? ' — may have gone through: look for it first' : '';
    return `${title}${ref && ` (${ref})`}${doubt}`;
  });
  return listUnder(NOT_AGAIN, lines);
}

function answersFor({ questions }: JobRecord, { id }: Milestone): string {
  const answered = questions.filter(({ milestoneId, answer }) => milestoneId === id && answer !== null);
  const lines = answered.map(({ text, answer }) => `You asked: ${text}\n  They said: ${answer}`);
  return listUnder('THE USER ANSWERED:', lines);
}

export function briefingFor(record: JobRecord, milestone: Milestone, wokeDetail?: string): Briefing {
  const { job } = record;
  const { lastError, failures } = milestone;
  const facts = factsFor(record, milestone);
  const done = actionsDone(record);
  const answers = answersFor(record, milestone);
  const paragraphs = [
    OPENING,
    `THE JOB, in the user's words:\n${job.sentence}`,
    listUnder('The whole job is finished when:', textsOf(job.criteria)),
    thisMilestone(record, milestone),
    facts,
    done,
    answers,
    failures > 0 &&
      lastError &&
      `THE LAST ATTEMPT AT THIS MILESTONE ENDED WITH: ${lastError}\nDo not repeat what failed.`,
    wokeDetail && `THIS MILESTONE WAS WAITING, AND WOKE BECAUSE: ${wokeDetail}`,
  ];

  const hashes = sectionHashes(renderJobMd(job));
  const sections = [
    ...['Sentence', 'Criteria', milestoneHeading(milestone)].map(
      (name) => `JOB.md#${name}@${hashes[name] ?? ''}`,
    ),
    facts && 'FACTS.md#dependencies',
    done && 'LOG.md#external',
    answers && 'OPEN.md#answers',
  ];
  return { text: paragraphs.filter(Boolean).join('\n\n'), sections: sections.filter(Boolean) };
}
