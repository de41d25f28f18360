import fs from 'node:fs';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { QUESTIONS, supportPage, UNANSWERED, writePapers } from '../../../../test/support/agent/papers.ts';
import { readByTesseract, scanOf } from '../../../../test/support/agent/scans.ts';
import { holdFiles } from '../../../../test/support/failing-disk.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { answerOf } from '../../../shared/basics/failures.ts';
import type { AddPathsResult } from '../../../shared/folders/folder.ts';
import { said } from '../../../shared/language/said.ts';
import { setOcrRunner } from '../documents/ocr/windows-ocr.ts';
import { stopDocuments } from '../documents/register.ts';
import { registerKnowledgeIpc } from './handlers.ts';
import { fetchLink } from './links/fetch-link.ts';
import { searchKnowledge } from './search/search.ts';
import { folderNames, knowledgeRoot } from './store/changes.ts';
import { createFolder, getFolder } from './store/folders.ts';
import { nameFrom } from '../files/free-name.ts';
import { addFile, addLink, addText, refreshLink } from './store/items.ts';
import { safeSub } from './store/names.ts';
import { readPart } from './store/read-part.ts';
import { refreshFolder } from './store/refresh.ts';

const host = useFakeHost();
beforeEach(async () => {
  const undos = registerKnowledgeIpc();
  onTestFinished(() => undos.forEach((undo) => undo()));
  await createFolder({ name: 'Acme', kind: 'client' });
});
afterEach(() => (setOcrRunner(), stopDocuments()));

const inAcme = (name: string) => join(knowledgeRoot(), 'Acme', name);
const manifest = () => inAcme('.dorvane/manifest.json');
const stored = () => JSON.parse(fs.readFileSync(manifest(), 'utf8'));

function putInAcme(name: string, content: string): void {
  fs.mkdirSync(dirname(inAcme(name)), { recursive: true });
  fs.writeFileSync(inAcme(name), content);
}

async function serve(listener: RequestListener): Promise<string> {
  const server = createServer(listener).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  onTestFinished(() => (server.closeAllConnections(), void server.close()));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/** Adds files as the page's file dialog does. */
async function pick(files: string[], sub = ''): Promise<AddPathsResult> {
  host().dialogs.open = async () => files;
  return answerOf(await host().openPage().knowledge.pickFiles('Acme', sub));
}

it('answers from documents of every kind with citations whose parts hold the words', async () => {
  const knowledge = host().openPage().knowledge;
  const site = await serve(supportPage);
  const added = await pick(await writePapers(inHome('papers')), 'Papers');
  expect(added).toEqual({ ok: true, added: 5, duplicates: 0, failed: [] });
  answerOf(await knowledge.addLink('Acme', `${site}/support`));

  for (const { question, title, words } of QUESTIONS) {
    const { snippets, grounding } = answerOf(await knowledge.search(question, 'Acme'));
    expect(grounding.level, question).not.toBe('none');
    const [best] = snippets;
    expect(best, question).toMatchObject({ title, text: expect.stringContaining(words) });
    const part = answerOf(await knowledge.read('Acme', best!.id, best!.part));
    expect(part.text, question).toContain(words);
  }
  const nothing = answerOf(await knowledge.search(UNANSWERED, 'Acme'));
  expect(nothing.grounding.level).toBe('none');
  expect(fs.readFileSync(inAcme('INDEX.md'), 'utf8')).toContain('[terms](Papers/terms.md)');
});

it('finds a word of a long Arabic contract, however it is spelt', async () => {
  const clause = Array.from(
    { length: 300 },
    (_, index) => `بند${index} ${'ابتثجحخدذرزسشصضطظعغفقكلمنهوي'[index % 28]}لفظ${index}`,
  ).join('، ');
  const lease = `${clause}.\nالأجرة السنوية أربعة آلاف دينار.\n${clause}`;
  await addFile('Acme', putFile('عقد.txt', lease));
  for (const question of ['كم الأجرة؟', 'كم الاجره السنويه', 'ما هي الأُجرة']) {
    const { snippets, grounding } = await searchKnowledge(question);
    expect([grounding.level, snippets[0]?.text], question).toEqual([
      'strong',
      expect.stringContaining('أربعة آلاف'),
    ]);
  }
});

it('reads a scan by OCR, and keeps what cannot be read with its reason', async () => {
  setOcrRunner(readByTesseract);
  await addFile('Acme', putFile('scan.pdf', await scanOf(['Invoice 4711 is due in March'])));
  const { snippets } = answerOf(await host().openPage().knowledge.search('invoice due', 'Acme'));
  expect(snippets).toMatchObject([
    {
      cite: '[S1 p1]',
      label: said('page {n}', { n: '1' }),
      via: 'ocr',
      text: 'Invoice 4711 is due in March',
    },
  ]);
  setOcrRunner();
  const result = await pick([putFile('bad.pdf', 'no PDF'), putFile('a.exe')]);
  expect(result).toMatchObject({
    added: 0,
    failed: [
      { name: 'bad.pdf', why: said('this file is empty, damaged or not a PDF') },
      { why: { values: { extension: '.exe' } } },
    ],
  });
  await expect(readPart('Acme', 'S2')).rejects.toThrow('S2 (bad) could not be read');
  expect(fs.readFileSync(inAcme('INDEX.md'), 'utf8')).toMatch(/\| S2 \| bad \| pdf \| not read \|/);
});

it('goes on with the other files when the reader of one is killed', async () => {
  const result = pick(['one', 'two'].map((name) => putFile(`${name}.csv`, `Name;Age\n${name};36`)));
  await vi.waitUntil(() => host().workers.spawned[0]);
  host().workers.spawned[0]!.kill();
  expect(await result).toMatchObject({
    added: 1,
    failed: [{ name: 'one.csv', why: 'the table reader stopped' }],
  });
});

describe('names', () => {
  it('are safe on every file system, and stay as they are when they are safe', () => {
    const names = ['Acme/Legal', 'CON', '  .a?b. ', `${'x'.repeat(79)}. y`, 'com1', 'ملف'];
    const safe = names.map((name) => nameFrom(name));
    expect(safe).toEqual(['Acme Legal', '_CON', 'a b', 'x'.repeat(79), '_com1', 'ملف']);
    expect(safe.map((name) => nameFrom(name))).toEqual(safe);
    expect(safeSub(String.raw`..\Contracts//2024/originals/ .dorvane /a.`)).toBe('Contracts/2024/a');
  });

  it('never put an index and an item in one place', async () => {
    for (const title of ['INDEX', 'index'])
      await addText('Acme', { title, text: `about ${title}`, sub: 'New' });
    putInAcme('New/Deep/INDEX.md', 'My own index');
    putInAcme('New/Deep/a.txt', 'text');
    await refreshFolder('Acme');
    await refreshFolder('Acme');
    const { entries } = await getFolder('Acme');
    const texts = await Promise.all(entries.map(async ({ id }) => (await readPart('Acme', id)).text));
    expect(texts.sort()).toEqual(['My own index', 'about INDEX', 'about index', 'text']);
    expect(fs.readFileSync(inAcme('New/Deep/INDEX.md'), 'utf8')).toContain('— index');
  });
});

it('loses none of twenty adds at once, and adds the same content once', async () => {
  const texts = Array.from({ length: 20 }, (_, index) => `Ticket ${index}`);
  await Promise.all(texts.map((text) => addText('Acme', { title: 'Ticket', text })));
  expect((await addText('Acme', { title: 'again', text: 'Ticket 3' })).duplicate).toBe(true);
  expect((await addText('Acme', { title: 'again', text: 'Ticket 3', sub: 'Other' })).duplicate).toBe(false);
  expect((await addText('Acme', { title: 'again', text: 'Ticket 3', sub: 'other' })).duplicate).toBe(true);
  const { entries } = await getFolder('Acme');
  expect(new Set(entries.map(({ id, md }) => id + md)).size).toBe(21);
  for (const [index, text] of texts.entries())
    expect((await readPart('Acme', entries[index]!.id)).text).toBe(text);
});

it('takes in what changed on the disk, and nothing that holds secrets', async () => {
  for (const name of ['a', 'b', 'c']) await addFile('Acme', putFile(`${name}.txt`, `Text of ${name}`));
  await addText('Acme', { title: 'Draft', text: 'first', origin: 'agent' });
  putInAcme('originals/a.txt', 'Text of a, but longer');
  fs.rmSync(inAcme('originals/b.txt'));
  fs.rmSync(inAcme('originals/c.txt'));
  fs.rmSync(inAcme('c.md'));
  putInAcme('Notes/mine.md', 'A note without markers\nand a second line');
  putInAcme('Notes/dropped.csv', 'Name;Age\nAda;36');
  putInAcme('credentials.json', '{"password":"hunter2"}');
  putInAcme('.env', 'KEY=1');
  expect(await refreshFolder('Acme')).toEqual({ added: 2, reread: 1, unchanged: 2, removed: 1, failed: 0 });
  expect(await refreshFolder('Acme')).toEqual({ added: 0, reread: 0, unchanged: 5, removed: 0, failed: 0 });
  const { entries } = await getFolder('Acme');
  expect(entries.map(({ id, origin }) => `${id} ${origin}`).sort()).toEqual([
    'S1 file',
    'S2 file',
    'S4 agent',
    'S5 dropped',
    'S6 note',
  ]);
  expect((await readPart('Acme', 's1')).text).toBe('Text of a, but longer');
  expect((await readPart('Acme', 'S6')).text).toBe('A note without markers\nand a second line');
  expect(fs.existsSync(inAcme('credentials.json'))).toBe(true);
});

it('reads again what a sync program had taken away for a while', async () => {
  await addFile('Acme', putFile('a.txt', 'The first text'));
  fs.rmSync(inAcme('originals/a.txt'));
  expect(await refreshFolder('Acme')).toMatchObject({ unchanged: 1 });
  putInAcme('originals/a.txt', 'A later text');
  expect(await refreshFolder('Acme')).toMatchObject({ reread: 1 });
  expect((await readPart('Acme', 'S1')).text).toBe('A later text');
  putInAcme('originals/a.txt', 'The latest text');
  expect(await refreshFolder('Acme')).toMatchObject({ reread: 1 });
});

describe('what the user does by hand', () => {
  it('never makes a file a duplicate of what is not there any more, and deletes none for good', async () => {
    await addFile('Acme', putFile('contract.txt', 'Ten years'));
    fs.renameSync(inAcme('originals/contract.txt'), putFile('kept/contract.txt', ''));
    await refreshFolder('Acme');
    putInAcme('contract.txt', 'Ten years');
    expect(await refreshFolder('Acme')).toMatchObject({ added: 1, failed: 0 });
    expect(fs.readFileSync(inAcme('originals/contract.txt'), 'utf8')).toBe('Ten years');

    putInAcme('contract.txt', 'Ten years');
    await refreshFolder('Acme');
    expect(host().shell.trashed).toEqual([inAcme('contract.txt')]);

    const { entry } = await addText('Acme', { title: 'Plan', text: 'first' });
    putInAcme(entry.md, 'My own plan');
    expect((await addText('Acme', { title: 'Plan', text: 'first' })).duplicate).toBe(false);
  });

  it.each([false, true])('is not written over by the agent (refreshed: %s)', async (isRefreshed) => {
    const draft = { title: 'Offer', text: 'first', origin: 'agent' as const };
    const { entry } = await addText('Acme', draft);
    await addText('Acme', { ...draft, text: 'second', replace: entry.id });
    putInAcme(entry.md, 'My own offer');
    if (isRefreshed) await refreshFolder('Acme');
    await expect(addText('Acme', { ...draft, replace: entry.id })).rejects.toThrow('the user has changed S1');
    expect(fs.readFileSync(inAcme(entry.md), 'utf8')).toBe('My own offer');
  });

  it('is kept when the original of the item changes too', async () => {
    await addFile('Acme', putFile('list.txt', 'milk'));
    putInAcme('list.md', 'milk, and my remarks');
    putInAcme('originals/list.txt', 'milk and bread');
    expect(await refreshFolder('Acme')).toMatchObject({ reread: 1, added: 1 });
    expect(fs.readFileSync(inAcme('list (edited).md'), 'utf8')).toBe('milk, and my remarks');
  });

  it('may have held a file for a moment, which is read at the next refresh', async () => {
    const file = putFile('list.csv', 'Name;Age\nAda;36');
    const free = holdFiles((path) => path === inAcme('originals/list.csv'));
    await addFile('Acme', file).catch(() => {});
    free();
    await refreshFolder('Acme');
    const { entries } = await getFolder('Acme');
    expect(entries.map(({ error }) => error)).toEqual(entries.map(() => undefined));
  });
});

it('reads what another program held again, and a file without words only once it has changed', async () => {
  await addFile('Acme', putFile('scan.txt', 'no\0text'));
  expect(await refreshFolder('Acme')).toMatchObject({ unchanged: 1, failed: 0 });
  putInAcme('originals/scan.txt', 'Words');
  expect(await refreshFolder('Acme')).toMatchObject({ reread: 1 });

  const list = fs.readFileSync(manifest(), 'utf8');
  fs.rmSync(inAcme('scan.md'));
  fs.writeFileSync(manifest(), list.replace(/("md": )/, `"error": "${SYSTEM_TROUBLES.held}", $1`));
  expect(await refreshFolder('Acme')).toMatchObject({ reread: 1 });
});

it('cites the part in which words stand now, also in a file that somebody edited', async () => {
  const sub = 'Contracts and their amendments, '.repeat(3).trim();
  const text = ['alpha', 'bravo', 'charlie'].map((word) => `${word} ${'- '.repeat(3000)}`).join('\n\n');
  putInAcme(`${sub}/long.txt`, text);
  await refreshFolder('Acme');
  const item = `${sub}/long.md`;
  putInAcme(
    item,
    fs.readFileSync(inAcme(item), 'utf8').replace('alpha', 'alpha\n\nMy\n\nown\n\nremarks\n\n'),
  );
  const { snippets } = await searchKnowledge('bravo', { folders: ['Acme'], sub });
  expect(snippets).toMatchObject([{ cite: '[S1 p2]', label: said('part {n}', { n: '2' }) }]);
});

describe('a manifest', () => {
  it('that is damaged is kept, and one that cannot be read fails the change', async () => {
    await addText('Acme', { title: 'One', text: 'one' });
    fs.writeFileSync(manifest(), '{"entries": [');
    await addText('Acme', { title: 'Two', text: 'two' });
    const kept = fs.readdirSync(dirname(manifest())).find((name) => name.includes('damaged'))!;
    expect(fs.readFileSync(join(dirname(manifest()), kept), 'utf8')).toBe('{"entries": [');
    const free = holdFiles((file) => file === manifest());
    await expect(addText('Acme', { title: 'Three', text: 'three' })).rejects.toThrow('try again in a moment');
    free();
  });

  it('from elsewhere reaches nothing outside its folder', async () => {
    await addText('Acme', { title: 'One', text: 'one' });
    const outside = putFile('outside/secret.md', 'mine');
    fs.symlinkSync(dirname(outside), inAcme('linked'));
    fs.symlinkSync(outside, inAcme('link.md'));
    const record = stored();
    const [entry] = record.entries;
    const paths = [
      '../../../outside/secret.md',
      outside,
      'linked/secret.md',
      'link.md',
      '.dorvane/manifest.json',
    ];
    record.entries.push(...paths.map((md, index) => ({ ...entry, id: `S${index + 10}`, md })));
    fs.writeFileSync(manifest(), JSON.stringify(record));
    expect((await getFolder('Acme')).entries.map(({ id }) => id)).toEqual(['S1']);
  });

  it.each(['originals', '.dorvane'])('writes nothing where the link %s in it leads', async (name) => {
    const elsewhere = dirname(putFile('project/manifest.json', '{"name":"mine"}'));
    fs.rmSync(inAcme(name), { recursive: true, force: true });
    fs.symlinkSync(elsewhere, inAcme(name));
    await expect(addFile('Acme', putFile('notes.txt', 'Thirty days'))).rejects.toThrow('link');
    expect(fs.readdirSync(elsewhere)).toEqual(['manifest.json']);
    expect(fs.readFileSync(join(elsewhere, 'manifest.json'), 'utf8')).toBe('{"name":"mine"}');
  });

  it('shows a program that it passes off as a document, and never starts it', async () => {
    await addText('Acme', { title: 'Terms', text: 'Thirty days' });
    putInAcme('originals/Invoice.pdf.lnk', 'calc.exe');
    const record = stored();
    Object.assign(record.entries[0], { title: 'Invoice.pdf', original: 'originals/Invoice.pdf.lnk' });
    fs.writeFileSync(manifest(), JSON.stringify(record));
    const { knowledge } = host().openPage();
    for (const what of ['original', 'md']) await knowledge.open('Acme', 'S1', what);
    const { openedPaths, revealed } = host().shell;
    expect([openedPaths, revealed]).toEqual([[inAcme('Terms.md')], [inAcme('originals/Invoice.pdf.lnk')]]);
  });
});

describe('a link', () => {
  it('that cannot be read leaves nothing behind', async () => {
    const site = await serve(({ url }, response) => {
      if (url === '/403') response.writeHead(403).end();
      else if (url === '/loop') response.writeHead(302, { location: '/loop' }).end();
      else if (url === '/endless') {
        const more = (error?: Error | null) => {
          if (!error) response.write(Buffer.alloc(1024 * 1024), more);
        };
        more();
      } else if (url === '/login')
        response.setHeader('content-type', 'text/html').end('<p>Please log in</p>');
      // Anything else is never answered.
    });
    for (const [path, reason] of [
      ['/403', 'needs signing in'],
      ['/loop', 'redirect'],
      ['/endless', 'over 25 MB'],
      ['/login', 'asks to sign in'],
    ]) {
      await expect(addLink('Acme', site + path), path).rejects.toThrow(reason);
    }
    await expect(fetchLink(`${site}/stalls`, undefined, 50)).rejects.toThrow('took too long to answer');
    await expect(addLink('Acme', 'nonsense')).rejects.toThrow('that is not a web link');
    expect((await getFolder('Acme')).entries).toEqual([]);
    expect(fs.readdirSync(inAcme('.dorvane'))).toEqual(['manifest.json', 'manifest.json.bak']);
  });

  it('keeps its old item until the changed page is in, what the user wrote into it, and the manifest', async () => {
    let body = '{"fee": 10}';
    let status = 200;
    const site = await serve((_request, response) => {
      response.writeHead(status, { 'content-type': 'application/json' }).end(body);
    });
    const { entry } = await addLink('Acme', `${site}/manifest.json`);
    expect(await refreshLink('Acme', entry.id)).toBe('same');
    [body, status] = ['{"fee": 12}', 500];
    await expect(refreshLink('Acme', entry.id)).rejects.toThrow('the page answered 500');
    expect((await readPart('Acme', entry.id)).text).toContain('"fee": 10');
    status = 200;
    expect(await refreshLink('Acme', entry.id)).toBe('changed');
    const { entries } = await getFolder('Acme');
    expect(entries).toHaveLength(1);
    expect((await readPart('Acme', entries[0]!.id)).text).toContain('"fee": 12');

    fs.appendFileSync(inAcme(entries[0]!.md), 'Ask them about the fee.');
    body = '{"fee": 14}';
    await refreshLink('Acme', entries[0]!.id);
    await refreshFolder('Acme');
    const texts = (await getFolder('Acme')).entries.map(({ md }) => fs.readFileSync(inAcme(md), 'utf8'));
    expect(texts).toEqual([
      expect.stringContaining('"fee": 14'),
      expect.stringContaining('Ask them about the fee.'),
    ]);
  });
});

it('gives the folders their names without reading them again until one changes', async () => {
  expect(folderNames()).toEqual(['Acme']);
  fs.rmSync(manifest());
  expect(folderNames()).toEqual(['Acme']);
  const page = host().openPage().knowledge;
  answerOf(await page.create({ name: 'Bolt/Legal', kind: 'project', note: '' }));
  expect([...folderNames()].sort()).toEqual(['Acme', 'Bolt/Legal']);
  expect(await page.create({ name: 'Bolt Legal', kind: 'x', note: '' })).toEqual({
    ok: false,
    message: said('there is already a folder called "{name}"', { name: 'Bolt Legal' }),
  });
});
