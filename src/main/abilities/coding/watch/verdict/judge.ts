// Judges the work of an ended job from what can be seen of it, since an agent's own claim proves nothing.
import type { JobFinish, VerdictWord } from '../../../../../shared/agent/tasks/coding-watch.ts';
import { type Said, said } from '../../../../../shared/language/said.ts';
import { type AgentEnding, finalLines } from '../../handoff/ending.ts';
import { cleanLines } from '../../records/log-text.ts';
import type { JobStatus } from '../../records/processes.ts';
import { jobFileChecks, type TestTally, testResults } from './checks.ts';

export interface EndedJob {
  status: JobStatus;
  exitCode: number | null;
  log: string;
  /** Null when git could not tell. */
  changed: readonly string[] | null;
  /** The titles of its file's evidence. */
  evidence: readonly string[];
  /** What its last words say. */
  ending: AgentEnding;
}

export interface JobVerdict {
  verdict: VerdictWord;
  /** The deciding one first, if any. */
  reasons: Said[];
  /** On which it ended; empty without one. */
  question: string;
  /** By the person. */
  stopped: boolean;
  /** The counts include the checks in the job's file; the lines are the log's. */
  tests: TestTally;
}

interface Facts extends Pick<EndedJob, 'status' | 'exitCode'>, Omit<JobVerdict, 'verdict' | 'reasons'> {
  summary: string[];
  word: AgentEnding['word'];
  /** Null when git could not tell. */
  changedCount: number | null;
}

interface Decision {
  verdict: VerdictWord;
  reason?: Said;
  /** The question decides, so it is the person's to answer. */
  asks?: true;
}

function endedBadly({ status, exitCode, question, changedCount }: Facts): Decision {
  const reason =
    status === 'closed'
      ? said('its window was closed before it finished')
      : status === 'timed-out'
        ? said('it ran out of time')
        : said('it exited with code {code}', { code: exitCode ?? 'none' });
  if (question && exitCode !== null) return { verdict: 'partly', reason, asks: true };
  return { verdict: changedCount ? 'partly' : 'failed', reason };
}

function weigh(facts: Facts): Decision {
  const { status, exitCode, question, stopped, summary, word, tests, changedCount } = facts;
  if (stopped) return { verdict: 'not-verified', reason: said('stopped by you') };
  if ((status !== 'done' && status !== 'failed') || exitCode !== 0) return endedBadly(facts);
  if (question) return { verdict: 'partly', reason: said('it ended on a question'), asks: true };
  if (word === 'told') return { verdict: 'done' };
  if (tests.failed > 0) return { verdict: 'partly', reason: said('checks failed') };
  if (word === 'part') return { verdict: 'partly', reason: said('it says something is left') };
  if (summary.length === 0) return { verdict: 'not-verified', reason: said('it printed nothing') };

  const claims = word === 'done';
  if (changedCount === 0) {
    return claims
      ? { verdict: 'not-verified', reason: said('it says it finished, but git shows no file changed') }
      : { verdict: 'failed', reason: said('no file changed') };
  }
  if (tests.passed > 0 || (claims && changedCount !== null)) return { verdict: 'done' };
  const reason =
    changedCount === null
      ? said('nothing here can show the work')
      : said('files changed, but it does not say it finished');
  return { verdict: 'not-verified', reason };
}

function changesOf(changedCount: number | null): Said {
  if (changedCount === null) return said('not a git folder: changes unknown');
  return changedCount === 1 ? said('1 file changed') : said('{n} files changed', { n: changedCount });
}

function baseReasons({ changedCount, tests: { ran, failed, passed } }: Facts): Said[] {
  const changes = changesOf(changedCount);
  if (!ran) return [changes];
  const checks =
    failed > 0
      ? said('checks: {failed} failed, {passed} passed', { failed, passed })
      : said('checks: {passed} passed', { passed });
  return [changes, checks];
}

export function judgeJob({ status, exitCode, log, changed, evidence, ending }: EndedJob): JobVerdict {
  // A log can be full of empty lines.
  const lines = cleanLines(log.replace(/\n{2,}/g, '\n'));
  const summary = finalLines(lines);
  const tally = testResults(lines);
  const noted = jobFileChecks(evidence);
  const facts: Facts = {
    status,
    exitCode,
    summary,
    ...ending,
    stopped: status === 'stopped',
    tests: {
      ran: tally.ran || noted.passed + noted.failed > 0,
      passed: tally.passed + noted.passed,
      failed: tally.failed + noted.failed,
      lines: tally.lines,
    },
    changedCount: changed && changed.length,
  };
  const { verdict, reason, asks } = weigh(facts);
  const { question, stopped, tests } = facts;
  return {
    verdict,
    reasons: [...(reason ? [reason] : []), ...baseReasons(facts)],
    question: asks ? question : '',
    stopped,
    tests,
  };
}

export type FollowUp = 'none' | 'ask-person' | 'follow-up';

export function followUpDecision(
  { verdict, question, stopped }: Pick<JobVerdict, 'verdict' | 'question' | 'stopped'>,
  facts: { setting: JobFinish; rounds: number; maxRounds: number; runStillWorking: boolean },
): FollowUp {
  if (stopped) return 'none';
  if (question) return 'ask-person';
  if (verdict === 'done' || facts.setting !== 'continue' || facts.runStillWorking) return 'none';
  return facts.rounds >= facts.maxRounds ? 'ask-person' : 'follow-up';
}
