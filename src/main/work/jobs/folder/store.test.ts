import fs from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { planOf, playedEngine, restartedEngine } from '../../../../../test/support/agent/jobs.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { copyOf } from '../../../core/store/second-copy.ts';
import { looksSealed, readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import { jobFolders } from '../host/stores.ts';
import { parseJobMd } from './job-md.ts';
import { renderAll } from './store.ts';

useFakeHost();

const AWKWARD = 'a <!-- b --> c {d}';

const freshStore = () => jobFolders(dataPath('jobs'));

async function busyJob() {
  const { begin, run, engine } = playedEngine();
  const waitFor = { kind: 'notification', match: AWKWARD } as const;
  const plan = planOf([{ criteria: ['reply {politely}'] }, { waitFor, dependsOn: [1] }]);
  const { id, job } = begin(plan, 'First line\r\n\r\n## Budget\n- id: other');
  job.criteria.push({
    id: 'c1',
    text: 'shown',
    proof: { kind: 'text', needle: '50% off: now' },
    origin: 'request',
    status: 'blocked',
  });
  const answer = run().gate.request({ title: AWKWARD, detail: AWKWARD, to: 'Sam' });
  engine.answerApproval(id, 'm1', true);
  await answer;
  await run().end({
    costUsd: 0.25,
    ms: 1500,
    evidence: [{ proves: 'text', needle: 'x', source: 'dom', claim: 'x' }],
  });
  const file = (name: string) => path.join(engine.folder(id), name);
  const setAside = () =>
    fs
      .readdirSync(engine.folder(id))
      .filter((name) => name.includes('.damaged-'))
      .map(file);
  return { id, record: engine.get(id)!, file, setAside };
}

test('a job reads back as it was, and lies sealed on disk', async () => {
  const { id, record, file } = await busyJob();
  expect(freshStore().load(id)).toEqual(record);
  for (const name of fs.readdirSync(file(''))) expect(looksSealed(fs.readFileSync(file(name)))).toBe(true);
  expect(Object.keys(JSON.parse(readSealedText(file('index.json'))!)['JOB.md'])).toEqual([
    '(top)',
    'Sentence',
    'Budget',
    'Criteria',
    'm1 · Look',
    'm2 · Look',
  ]);
  const texts = renderAll(record);
  expect(texts.job).toContain('- [-] shown {id=c1 proof=text:50%25%20off%3A%20now origin=request}');
  expect(texts.job).toContain('- cost-usd: 2 (spent 0.2500)\n');
  expect(texts.log.toString()).toMatch(
    /Z · m1 · run — proved · \$0\.2500 · 2s — Done\. <!-- \{"kind":"run","at":\d+,"milestoneId":"m1","runId"/,
  );
});

test('JOB.md forgives what it cannot read', () => {
  const lines = [
    '# Job',
    '- id: a',
    '- status: finished',
    '- eta-key: ABC',
    '- created: never',
    '## Milestones',
    '### m1 · One',
    '- status: odd',
    '- wait: {',
    '- [x] shown {proof=text:%E0}',
  ];
  const job = parseJobMd(lines.join('\r\n'));
  expect(job).toMatchObject({
    status: 'paused',
    createdAt: 0,
    milestones: [{ status: 'todo', waitFor: null, criteria: [{ status: 'met', proof: { kind: 'text' } }] }],
  });
  expect(job).not.toHaveProperty('etaKey');
  expect([parseJobMd(`\n${lines.join('\n')}`), parseJobMd('# Job\n')]).toEqual([null, null]);
});

test('plain files load, and are sealed in place', async () => {
  const { id, record, file, setAside } = await busyJob();
  fs.writeFileSync(file('LOG.md'), renderAll(record).log);
  const store = freshStore();
  expect(store.load(id)).toEqual(record);
  expect(looksSealed(fs.readFileSync(file('LOG.md')))).toBe(true);
  store.save(record);
  expect(setAside()).toEqual([]);
});

test('plain files of a finished job are sealed at the start, though nobody reads them', async () => {
  const { begin, run, engine } = playedEngine();
  const { id } = begin(planOf([{}]), 'Buy the tickets');
  await run().end({ ok: true });
  const record = engine.get(id)!;
  expect(record.job.status).toBe('proved');
  const files = ['LOG.md', 'FACTS.md'].map((name) => path.join(engine.folder(id), name));
  const { log, facts } = renderAll(record);
  [log, facts].forEach((text, at) => fs.writeFileSync(files[at]!, text));
  await restartedEngine();
  expect(files.map((file) => looksSealed(fs.readFileSync(file)))).toEqual([true, true]);
  expect(freshStore().load(id)).toEqual(record);
});

test.each([
  ['does not unseal', (log: string) => fs.appendFileSync(log, 'x'), 0],
  [
    'has lost the end of a line',
    (log: string) => writeSealedFile(log, readSealedText(log)!.replace(' -->\n', '\n')),
    -1,
  ],
])('a log that %s is set aside before it is written again', async (_fault, damage, keptUpTo) => {
  const { id, record, file, setAside } = await busyJob();
  fs.rmSync(copyOf(file('LOG.md')));
  damage(file('LOG.md'));
  const damaged = fs.readFileSync(file('LOG.md'));
  const store = freshStore();
  const loaded = store.load(id)!;
  expect(loaded.log).toHaveLength(record.log.slice(0, keptUpTo).length);
  store.save(loaded);
  store.save(loaded);
  expect(setAside().map((name) => fs.readFileSync(name))).toEqual([damaged]);
});

test('a save writes the files that changed or are gone, and no others', async () => {
  const { id, record, file } = await busyJob();
  const store = freshStore();
  store.save(record);
  const facts = fs.readFileSync(file('FACTS.md'));
  fs.rmSync(file('OPEN.md'));
  record.job.updatedAt++;
  record.log.push({ kind: 'event', at: 1, milestoneId: null, text: 'تم' });
  store.save(record);
  // Sealing gives other bytes each time.
  expect(fs.readFileSync(file('FACTS.md'))).toEqual(facts);
  expect(fs.existsSync(file('OPEN.md'))).toBe(true);
  expect(freshStore().load(id)).toEqual(record);
});

test('an id of only dots and slashes removes nothing, and a copied folder is no second job', async () => {
  const { id, file } = await busyJob();
  freshStore().remove('..');
  fs.cpSync(file(''), dataPath('jobs', 'copy'), { recursive: true });
  expect((await restartedEngine()).restored.map(({ job }) => job.id)).toEqual([id]);
});

test('a job begun in incognito never reaches the disk', async () => {
  const { begin, run } = playedEngine();
  setIncognito(true);
  const { job } = begin(planOf([{}]));
  setIncognito(false);
  await run().end();
  expect([job.status, freshStore().list()]).toEqual(['proved', []]);
});
