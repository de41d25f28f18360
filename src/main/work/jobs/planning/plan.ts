// A job's plan, read from a model's reply. Nothing in a reply can make a plan longer or a budget larger than this.
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asRecord,
  asString,
  asStrings,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { JobBudget } from '../../../../shared/jobs/budget.ts';
import { readTrigger, type Trigger } from '../../../../shared/jobs/trigger.ts';
import { embeddedJson } from '../../../../shared/text/embedded-json.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { listUnder, oneLine } from '../record/text.ts';

export interface PlannedMilestone {
  title: string;
  criteria: string[];
  /** Earlier milestones, by their position from 1. */
  dependsOn: number[];
  waitFor: Trigger | null;
}

export interface JobPlan {
  criteria: string[];
  milestones: PlannedMilestone[];
  budget: JobBudget;
}

export type Replan = Pick<PlannedMilestone, 'title' | 'criteria'>;

export const DEFAULT_BUDGET: JobBudget = { workingHours: 2, costUsd: 2, externalActions: 10 };

const MAX_MILESTONES = 12;
const MAX_JOB_CRITERIA = 8;
const MAX_MILESTONE_CRITERIA = 5;
const TEXT_CHARS = 200;
const ACTIONS_PER_SEND = 3;

const BUDGET_BOUNDS = {
  workingHours: { lowest: 0.25, highest: 8, decimals: 2 },
  costUsd: { lowest: 0.1, highest: 10, decimals: 2 },
  externalActions: { lowest: 0, highest: 50, decimals: 0 },
};

const SENDS = wholeWords('send|email|post|publish|pay|delete|reply|message|submit');

const readText = (value: unknown) => oneLine(asString(value), TEXT_CHARS);
const readTexts = (value: unknown, most: number) =>
  asStrings(value).map(readText).filter(Boolean).slice(0, most);

/** A number, or a text that is one. NaN for anything else. */
function readNumber(value: unknown): number {
  return typeof value === 'boolean' || !toText(value).trim() ? NaN : Number(value);
}

export function readBudget(given: unknown, sendCount: number): JobBudget {
  const defaults = { ...DEFAULT_BUDGET, externalActions: ACTIONS_PER_SEND * Math.max(1, sendCount) };
  function read(field: keyof JobBudget): number {
    const { lowest, highest, decimals } = BUDGET_BOUNDS[field];
    const value = readNumber(asRecord(given)[field]);
    return roundTo(clamp(Number.isFinite(value) ? value : defaults[field], lowest, highest), decimals);
  }
  return {
    workingHours: read('workingHours'),
    costUsd: read('costUsd'),
    externalActions: read('externalActions'),
  };
}

function readMilestone(entry: UnknownRecord, earlierCount: number, now: number): PlannedMilestone {
  const earlier = asList(entry.dependsOn)
    .map(readNumber)
    .filter((position) => Number.isInteger(position) && position >= 1 && position <= earlierCount);
  return {
    title: readText(entry.title),
    criteria: readTexts(entry.criteria, MAX_MILESTONE_CRITERIA),
    dependsOn: [...new Set(earlier)],
    waitFor: readTrigger(entry.waitFor, now),
  };
}

export function readJobPlan(reply: string, now = Date.now()): JobPlan | null {
  const plan = asRecord(embeddedJson(reply));
  const milestones = asList(plan.milestones)
    .slice(0, MAX_MILESTONES)
    .map((entry, index) => readMilestone(asRecord(entry), index, now))
    .filter(({ title }) => title);
  if (milestones.length === 0) return null;
  const sendCount = milestones.filter(({ title }) => SENDS.test(title)).length;
  return {
    criteria: readTexts(plan.criteria, MAX_JOB_CRITERIA),
    milestones,
    budget: readBudget(plan.budget, sendCount),
  };
}

export function singleMilestonePlan(sentence: string): JobPlan {
  const title = readText(sentence) || 'Do what was asked';
  return {
    criteria: [],
    milestones: [{ title, criteria: [], dependsOn: [], waitFor: null }],
    budget: { ...DEFAULT_BUDGET },
  };
}

export function replanRequest(
  sentence: string,
  title: string,
  criteria: string[],
  whatWentWrong: string,
): string {
  const paragraphs = [
    `The job: ${sentence}`,
    `The milestone: ${title}`,
    listUnder('Its conditions:', criteria),
    `What went wrong: ${whatWentWrong}`,
  ];
  return paragraphs.filter(Boolean).join('\n\n');
}

export function readReplan(reply: string): Replan | null {
  const { title, criteria } = asRecord(embeddedJson(reply));
  return readText(title)
    ? { title: readText(title), criteria: readTexts(criteria, MAX_MILESTONE_CRITERIA) }
    : null;
}
