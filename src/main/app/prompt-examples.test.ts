// Whatever a prompt shows as an answer must pass the code that reads such answers. A new example gets a row here.
import { expect, test } from 'vitest';
import { shippedPrompts } from '../../../test/support/prompts.ts';
import { proofFor } from '../agent/reasoning/goal/criteria.ts';
import { parseAction } from '../agent/reasoning/reply/parse-action.ts';
import { mergeAnswer } from '../speech/cleanup/guards/merge/merge-answer.ts';
import { readJobPlan } from '../work/jobs/planning/plan.ts';

const isAction = (text = '') => parseAction(text).action !== null;
const canBeProved = (criteria = '') =>
  (JSON.parse(criteria) as string[]).every((condition) => proofFor(condition) !== null);
const passesGuard = (said = '', answer = '') => mergeAnswer(said, answer).verdict === 'ok';
const isJobPlan = (text = '') => readJobPlan(text) !== null;

const ANSWERS = /^(\{.*\})$/gm;
const CRITERIA = /"criteria":(\[.*?\])/g;
const CLEANED = /^<<<(.+)>>>\n(.+)$/gm;

test.each<[prompt: string, examples: RegExp, accepts: (...groups: string[]) => boolean]>([
  ['agent-rules@5', ANSWERS, isAction],
  ['agent-rules@5', CRITERIA, canBeProved],
  ['agent-rules-linux@5', ANSWERS, isAction],
  ['agent-rules-linux@5', CRITERIA, canBeProved],
  ['cleanup-full@2', CLEANED, passesGuard],
  ['cleanup-full@2', /"([^"]+)" becomes "([^"]+)"/g, passesGuard],
  ['cleanup-arabic@1', CLEANED, passesGuard],
  ['job-planner@1', /^(\{$[^]*?^\})$/gm, isJobPlan],
])('the examples of %s that match %s are accepted', (prompt, examples, accepts) => {
  const found = [...(shippedPrompts().get(prompt) ?? '').matchAll(examples)];
  expect(found).not.toEqual([]);
  expect(found.filter(([, ...groups]) => !accepts(...groups)).map(([text]) => text)).toEqual([]);
});
