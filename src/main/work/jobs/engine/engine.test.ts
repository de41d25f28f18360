import { existsSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { planOf, playedEngine, restartedEngine } from '../../../../../test/support/agent/jobs.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { EnginePorts } from './ports.ts';
import { type Evidence, ownerKey } from '../record/model.ts';

useFakeHost();

const FILE_SEEN: Evidence = { proves: 'file', source: 'filesystem', claim: 'a.txt is there' };
const SAVES = { title: 'Write it', criteria: ['the file exists'] };

test('only observed evidence proves a milestone, and the next one is told what it found', async () => {
  const { begin, run, runs } = playedEngine();
  const { job } = begin(planOf([SAVES, { title: 'Check it', dependsOn: [1, 2, 1.5] }]));
  await run().end({ evidence: [{ ...FILE_SEEN, source: 'model' }] });
  expect(job.milestones[0]).toMatchObject({ status: 'working', failures: 1, attempts: 2 });
  expect(run().briefing.text).toContain('ENDED WITH: not proved: the file exists\nDo not repeat');

  await run().end({ evidence: [FILE_SEEN], result: 'It says 42.', artifacts: ['/a.txt'] });
  expect(job.milestones[1]?.dependsOn).toEqual(['m1']);
  expect(run().briefing.text).toContain('FOUND:\n- Write it: It says 42.\n- File produced: /a.txt');
  await run().end();
  expect([job.status, runs.length]).toEqual(['proved', 3]);
});

test.each(['partly', 'limit'] as const)(
  'a run that ended "%s" proves nothing, whatever went out',
  async (outcome) => {
    const { begin, run } = playedEngine();
    const { job } = begin(planOf([{ title: 'Send all ten', criteria: ['the invitations were sent'] }]));
    const sent: Evidence = { proves: 'sent', source: 'tool', claim: 'the mail to Sam went out' };
    await run().end({ ok: outcome === 'partly', outcome, result: 'Sent 3 of 10.', evidence: [sent] });
    expect(job.milestones[0]).toMatchObject({ status: 'working', failures: 1 });
    expect(run().briefing.text).toContain(`the run ended ${outcome}: Sent 3 of 10`);
  },
);

test('a job whose own condition has no evidence fails for good, also after a stop', async () => {
  const { begin, run, engine, notices } = playedEngine();
  const { job, id } = begin({ ...planOf([{}]), criteria: ['the mail was sent'] });
  await run().end({ evidence: [FILE_SEEN] });
  expect(notices).toEqual(['Every milestone was proved, but not all of the job: the mail was sent.']);
  expect(engine.resume(id)).toBe(false);
  engine.stop(id);
  engine.resume(id);
  expect(job.status).toBe('failed');
});

test('the second failure replans, the third asks, and an answer starts the count again', async () => {
  const replan = vi.fn(async () => ({
    title: 'Write it by hand',
    criteria: ['The file exists!', 'it is tidy'],
  }));
  const { begin, run, engine } = playedEngine({ replan });
  const { job, id, questions } = begin(
    planOf([{ ...SAVES, criteria: ['it looks nice', 'the file exists'] }]),
  );
  const fail = () => run().end({ ok: false, outcome: 'unfinished', error: 'No disk' });
  await fail();
  expect(replan).not.toHaveBeenCalled();
  await fail();
  expect(job.milestones[0]?.criteria.map(({ id: own, text }) => `${own} ${text}`)).toEqual([
    'm1c1 the file exists',
    'm1c2 it is tidy',
  ]);
  await fail();
  expect(fillPlaceholders(job.statusLine)).toBe(
    'Needs your answer: "Write it by hand" has failed three times. The last attempt ended with: No disk. What should I do differently?',
  );

  expect(engine.answer(id, 'q1', 'Use the other disk')).toBe(true);
  expect(run().briefing.text).toContain('  They said: Use the other disk');
  await run().end({ outcome: 'asked', result: 'Which folder?' });
  expect(job.milestones[0]).toMatchObject({ status: 'needs-you', sinceAsked: 0, failures: 3, replans: 1 });
  expect(questions[1]).toMatchObject({ id: 'q2', text: 'Which folder?' });
});

test('each "keep going" extends only the budget that paused the job', async () => {
  const { begin, run, runs, engine } = playedEngine();
  const { job, id } = begin(planOf([{}, {}]));
  await run().end({ ms: 2 * HOUR_MS, costUsd: 2.5 });
  expect([job.status, job.pausedFor]).toEqual(['paused', 'hours']);
  engine.answer(id, 'q1', 'anything at all');
  expect([job.pausedFor, runs.length]).toEqual(['cost', 1]);
  engine.resume(id);
  expect([job.budget, runs.length]).toEqual([{ workingHours: 4, costUsd: 4, externalActions: 10 }, 2]);
});

test.each([
  [{ started: false, error: 'Not signed in' }, 0, 'Paused: a run could not start (Not signed in).'],
  [{ outcome: 'stopped' as const, ok: false }, 1, 'Paused: you stopped the run for "Look".'],
])('a run that ends %j pauses the job without a failure', async (result, attempts, line) => {
  const { begin, run } = playedEngine();
  const { job, questions } = begin(planOf([{}]));
  await run().end(result);
  expect(fillPlaceholders(job.statusLine)).toContain(line);
  expect([job.milestones[0], questions]).toMatchObject([{ status: 'todo', attempts, failures: 0 }, []]);
});

test('a run whose model was away is no failure: it goes on after 1, 5 and then 15 minutes', async () => {
  const watch = vi.fn<NonNullable<EnginePorts['watch']>>();
  const { begin, run, engine } = playedEngine({ watch, now: () => 0 });
  const { job, id } = begin(planOf([SAVES]));
  for (const minutes of [1, 5, 15, 15]) {
    await run().end({
      ok: false,
      outcome: 'unfinished',
      modelAway: 'It has no credit.',
      result: 'I sent the mail.',
    });
    expect(watch).toHaveBeenLastCalledWith(
      ownerKey(id, 'm1'),
      expect.objectContaining({ at: minutes * MINUTE_MS }),
    );
    expect([job.status, fillPlaceholders(job.statusLine)]).toEqual([
      'waiting',
      expect.stringContaining('. It has no credit.'),
    ]);
    engine.wake(ownerKey(id, 'm1'), 'it is time');
  }
  expect(job.milestones[0]).toMatchObject({ status: 'working', failures: 0, attempts: 1 });
  expect(run().briefing.text).toContain('got so far: I sent the mail.');
});

test('a wait begins after its dependencies, outlasts a restart, and is learned from', async () => {
  let now = 1000;
  const ports = { watch: vi.fn(), learnWait: vi.fn(), now: () => now };
  const waitFor = { kind: 'file', path: '/out.mp4' } as const;
  const first = playedEngine(ports);
  const { id, job } = first.begin(planOf([{}, { dependsOn: [1], waitFor }]));
  expect(ports.watch).not.toHaveBeenCalled();
  await first.run().end();
  expect(fillPlaceholders(job.statusLine)).toBe('Waiting on a file to appear at /out.mp4');

  const { engine, run, restored } = await restartedEngine(ports);
  expect(ports.watch.mock.lastCall).toEqual([ownerKey(id, 'm2'), waitFor]);
  expect([ports.watch.mock.calls.length, restored[0]?.job.resumes]).toEqual([2, 0]);
  now += 60_000;
  expect([engine.wake(ownerKey(id, 'm1'), 'x'), engine.wake(ownerKey(id, 'm2'), 'it came')]).toEqual([
    false,
    true,
  ]);
  expect(ports.learnWait).toHaveBeenCalledExactlyOnceWith(expect.any(String), 60_000);
  expect(run().briefing.text).toMatch(/WOKE BECAUSE: it came$/);
});

test('a job stopped just before a crash can still be resumed', async () => {
  const first = playedEngine();
  const { id } = first.begin(planOf([{}]));
  first.engine.stop(id);
  const { engine, runs } = await restartedEngine();
  expect(runs).toEqual([]);
  engine.resume(id);
  expect(runs).toHaveLength(1);
});

test('a job deleted during its replan does not come back', async () => {
  const replanned = Promise.withResolvers<null>();
  const { begin, run, runs, engine } = playedEngine({ replan: () => replanned.promise });
  const { id } = begin(planOf([SAVES]));
  await run().end();
  await run().end();
  engine.remove(id);
  replanned.resolve(null);
  await engine.idle();
  expect([existsSync(engine.folder(id)), runs.length]).toEqual([false, 2]);
});
