import { describe, expect, test } from 'vitest';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { fillDisk, holdFiles } from '../../../../../test/support/failing-disk.ts';
import { planOf, playedEngine, restartedEngine } from '../../../../../test/support/agent/jobs.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { type Action, alreadyDone, sameAction } from '../record/actions.ts';

useFakeHost();

const REPORT = { title: 'Send the report to Sam', detail: 'The figures for May.' };
const LONG_MAIL = Array.from({ length: 60 }, (_, index) => `word${index}`).join(' ');

type Played = ReturnType<typeof playedEngine>;

function decide({ run, engine }: Played, action: Action, approved: boolean) {
  const { gate, jobId, milestoneId } = run();
  const answer = gate.request(action);
  engine.answerApproval(jobId, milestoneId, approved);
  return answer;
}

test('what was done is refused the next time, and what failed is asked again', async () => {
  const played = playedEngine();
  const { job, questions } = played.begin(planOf([{}]));
  const { gate } = played.run();
  await decide(played, REPORT, true);
  gate.settled({ ok: false, ref: 'timed out' });
  await decide(played, REPORT, true);
  gate.settled({ ok: true, ref: 'https://mail.test/1' });
  expect(await gate.request({ ...REPORT, title: 'send the report to Sam.' })).toEqual({
    approved: false,
    note: expect.stringContaining(
      'already done earlier in this job: Send the report to Sam (https://mail.test/1).',
    ),
  });
  expect([questions.length, job.spent.externalActions]).toEqual([2, 2]);
});

test('a yes counts once it is on disk, so that no restart asks for it as if it were new', async () => {
  const played = playedEngine();
  played.begin(planOf([{}]));
  const free = fillDisk(dataPath());
  const heard: unknown[] = [];
  const answer = decide(played, REPORT, true).then((given) => heard.push(given));
  await new Promise(setImmediate);
  expect(heard).toEqual([]);
  free();
  await answer;
  expect(heard).toMatchObject([{ approved: true }]);
  expect(alreadyDone((await restartedEngine()).restored[0]!.log)).toMatchObject([{ state: 'approved' }]);
});

test('a job whose log cannot be read now waits for it', async () => {
  const first = playedEngine();
  const { id } = first.begin(planOf([{}]));
  await decide(first, REPORT, true);
  first.run().gate.settled({ ok: true, ref: '' });
  const free = holdFiles((file) => file.endsWith('LOG.md'));
  const played = await restartedEngine();
  expect([played.restored, played.engine.hasUnread, played.runs]).toEqual([[], true, []]);
  free();
  expect((await played.engine.restore()).map(({ job }) => job.id)).toEqual([id]);
  expect((await played.run().gate.request(REPORT)).note).toContain('already done earlier');
});

test('a stopped job is taken up again only with its log', async () => {
  const first = playedEngine();
  const { id } = first.begin(planOf([{}]));
  await decide(first, REPORT, true);
  first.run().gate.settled({ ok: true, ref: '' });
  first.engine.stop(id);
  const free = holdFiles((file) => file.endsWith('LOG.md'));
  const played = await restartedEngine();
  expect(played.restored.map(({ job }) => job.status)).toEqual(['stopped']);
  expect(() => played.engine.resume(id)).toThrow('cannot be read right now');
  expect([played.runs, played.restored[0]!.job.status]).toEqual([[], 'stopped']);
  free();
  expect(played.engine.resume(id)).toBe(true);
  expect((await played.run().gate.request(REPORT)).note).toContain('already done earlier');
});

test('the same long mail to another recipient is another action', async () => {
  const played = playedEngine();
  played.begin(planOf([{}]));
  await decide(played, { title: 'Send the mail to Sam', detail: LONG_MAIL }, true);
  played.run().gate.settled({ ok: true, ref: '' });
  expect(await decide(played, { title: 'Send the mail to Ann', detail: LONG_MAIL }, true)).toMatchObject({
    approved: true,
  });
});

test('two cards for one step are settled together', async () => {
  const played = playedEngine();
  const { log } = played.begin(planOf([{}]));
  await decide(played, { title: 'Allow: save "list.txt"', detail: '' }, true);
  await decide(played, { title: 'Save list.txt?', detail: 'It is there already.' }, true);
  played.run().gate.settled({ ok: true, ref: '' });
  expect(alreadyDone(log).map(({ state }) => state)).toEqual(['done', 'done']);
});

test('a parked run leaves room for the next, and one word answers both', async () => {
  const { begin, run, engine, notices } = playedEngine();
  const { job, id } = begin(planOf([{}, {}]));
  const answers = [run().gate.request(REPORT), run().gate.request({ title: 'Post the photo', detail: '' })];
  expect(fillPlaceholders(job.statusLine)).toBe('2 actions are ready — review');
  expect(notices).toEqual(['Send the report to Sam — review', '2 actions are ready — review']);
  const said = ['who is Sam?', 'Maybe later', "Don't"];
  expect(said.map((words) => engine.answer(id, 'approvals', words))).toEqual([false, false, true]);
  expect(await Promise.all(answers)).toMatchObject([{ approved: false }, { approved: false }]);
});

test('with no sends left the action is refused, and the job pauses after its run', async () => {
  const { begin, run, engine } = playedEngine();
  const { job, id } = begin(planOf([{}, {}], { externalActions: 0 }));
  expect((await run().gate.request(REPORT)).note).toContain('used its allowance');
  expect(job.status).toBe('working');
  await run().end();
  expect(job.pausedFor).toBe('external');
  engine.resume(id);
  expect([job.status, job.budget.externalActions]).toEqual(['working', 1]);
});

test('a turn at the screen is asked for each time, and costs no send', async () => {
  const { begin, run, engine } = playedEngine();
  const { id, job } = begin(planOf([{}], { externalActions: 0 }));
  for (const approved of [true, true, false]) {
    const answer = run().gate.permit({ title: 'May I use the screen?', detail: '' });
    engine.answerApproval(id, 'm1', approved);
    expect([await answer, job.spent.externalActions]).toEqual([{ approved, note: '' }, 0]);
    run().gate.settled({ ok: true, ref: '' });
  }
});

describe('an approval whose outcome was lost', () => {
  async function restarted() {
    const first = playedEngine();
    first.begin(planOf([{}], { externalActions: 1 }));
    await decide(first, REPORT, true);
    const played = await restartedEngine();
    return { played, ...played.restored[0]! };
  }

  test('is asked about again whatever the budget, and a no means that it happened', async () => {
    const { played, log, questions, job } = await restarted();
    expect(played.run().briefing.text).toContain('to Sam — may have gone through: look for it first');
    expect((await decide(played, REPORT, false)).note).toContain('already happened');
    expect(questions.at(-1)?.text).toMatch(/^Earlier I was about to: Send the report to Sam\./);
    expect([alreadyDone(log), job.resumes]).toMatchObject([[{ state: 'done', ref: 'confirmed by you' }], 1]);
  });

  test('stays in doubt when the job is stopped during that question', async () => {
    const { played, log, job } = await restarted();
    const answer = played.run().gate.request(REPORT);
    played.engine.stop(job.id);
    expect(await answer).toEqual({ approved: false, note: '' });
    expect(alreadyDone(log)).toMatchObject([{ state: 'approved' }]);
  });
});

const mail = (title: string, opening = '', to?: string) => ({ title, detail: `${opening} ${LONG_MAIL}`, to });
const titled = (title: string) => ({ title, detail: '' });

test.each([
  [titled('Send the weekly report to Sam Smith'), titled('send weekly report to Sam Smith.'), true],
  [titled('Send the weekly report to Sam Smith'), titled('Send weekly report to Sam'), false],
  [mail('Send the mail to Sam'), mail('Send this mail to Sam Smith'), true],
  [mail('Email Sam Smith'), mail('Email Sam Jones'), false],
  [mail('أرسل الرسالة إلى سامي'), mail('أرسل الرسالة إلى هند'), false],
  [mail('Send it', 'sam@a.test'), mail('Send it', 'sam@b.test'), false],
  [mail('Send it', 'Dear Sam,'), mail('Send it', 'Dear Ann,'), false],
  [mail('Allow: send', '', 'sam'), mail('Allow: send', '', 'ann'), false],
])('same action, case %#', (first, second, same) => {
  expect(sameAction(first, second)).toBe(same);
});
