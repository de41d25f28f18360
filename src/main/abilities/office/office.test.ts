// The tools as on Windows, with a process that plays PowerShell and Office.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { putFile } from '../../../../test/support/agent/files.ts';
import { toolContext } from '../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { standInOffice } from '../../../../test/support/processes/office.ts';
import { processAlive } from '../../../../test/support/processes/process-alive.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { ToolContext } from '../../agent/tools/tool.ts';
import { setConnected } from '../connections/connected-set.ts';
import { backupFolder } from '../../core/files/backup-folder.ts';
import { chooseMailRoute } from './outlook/mail-route.ts';
import { officeProbe, setOfficeRunner } from './probe.ts';
import { asGrid, parseReadBack } from './script/answer.ts';
import { runScript } from './script/run-script.ts';
import { officeToolSpecs } from './tools.ts';

const host = useFakeHost({ os: 'win32' });
beforeEach(() => setOfficeRunner());
afterEach(() => setConnected('gmail', false));

function call(name: string, args: UnknownRecord, context: Partial<ToolContext> = {}) {
  const tool = officeToolSpecs.find((each) => each.name === name)!;
  return tool.run(args, toolContext({ confirmFile: async () => true, ...context }));
}

const copies = () =>
  existsSync(backupFolder())
    ? readdirSync(backupFolder(), { recursive: true, encoding: 'utf8' })
        .filter((name) => name.includes('.'))
        .map((name) => readFileSync(join(backupFolder(), name), 'utf8'))
    : [];

/** Office as a function, for what does not depend on the process. Gives the scripts that it was asked to run. */
function answering(answer: UnknownRecord): string[] {
  const scripts: string[] = [];
  const everything = { word: true, excel: true, outlook: true, outlookDefault: true };
  setOfficeRunner(async (script) => {
    scripts.push(script);
    return JSON.stringify(answer);
  }, everything);
  return scripts;
}

describe('an answer', () => {
  it("is read from PowerShell's own shapes", () => {
    expect(
      parseReadBack(
        '\uFEFF{"ok":true,"a":{"value":[{"value":[1],"Count":1}],"Count":1},"at":"/Date(0+0100)/"}',
      ),
    ).toEqual({ ok: true, a: [[1]], at: '1970-01-01T00:00:00.000Z' });
    expect(parseReadBack('{"ok":"true"}').ok).toBe(false);
    for (const [text, error] of [
      [null, 'Office gave no answer'],
      [' ', 'Office gave no answer'],
      ['[1]', 'Office gave an answer this cannot read'],
      ['{"ok"', 'Office gave an answer this cannot read'],
    ] as const)
      expect(parseReadBack(text)).toEqual({ ok: false, error, lost: true });
  });

  test.each([
    [null, []],
    [5, [[5]]],
    [[1, null], [[1, null]]],
    [
      [[1], 2, []],
      [[1], [2], []],
    ],
    [[[-2_146_826_281, -2_146_826_281.5]], [['#DIV/0!', -2_146_826_281.5]]],
  ])('gives the grid of %j', (value, grid) => {
    expect(asGrid(value)).toEqual(grid);
  });
});

describe('the process', () => {
  it('runs once for each call, with a script that Windows PowerShell reads as UTF-8', async () => {
    const office = standInOffice();
    office.answer({ ok: true, sheet: 'Q3', sheets: 'Q3', address: 'C7', used: 'A1:C9', values: 5 });
    const path = putFile('مرحبا.xlsx');
    const { text } = await call('office.excel', { path, range: 'C7' });
    expect(text).toBe(
      'مرحبا.xlsx — sheet "Q3", C7 (used range A1:C9). Sheets: Q3.\n\n|  | C |\n| --- | --- |\n| 7 | 5 |',
    );
    await call('office.excel', { path });
    // The first call also asked what is installed.
    expect(office.started()).toBe(3);
    expect(office.scripts()[0]).toMatch(/^\uFEFF\$ErrorActionPreference = 'Stop'\r\n[^]*مرحبا\.xlsx'/);
    expect(office.leftovers()).toEqual([]);
  });

  it('is gone after a time-out and after Stop, and so are its files and the Office it started', async () => {
    const pid = join(host().app.paths.temp, 'pid');
    const office = standInOffice({}, `echo 4321 > "\${answer%/*}/started.txt"; echo $$ > '${pid}'; sleep 60`);
    const signal = new AbortController().signal;
    const build = (answerPath: string) => `\n$answerPath = '${answerPath}'`;
    const isRunning = () => existsSync(pid) && processAlive(Number(readFileSync(pid, 'utf8')));
    const waitFor = (isSo: () => boolean) => vi.waitUntil(isSo, { timeout: 20_000 });
    const timers = vi.spyOn(globalThis, 'setTimeout');
    const late = runScript(build, signal, 90_000);
    await waitFor(isRunning);
    timers.mock.calls.find(([, ms]) => ms === 90_000)?.[0]();
    expect(await late).toMatchObject({ error: 'Office did not answer within 90 s', lost: true });
    await waitFor(() => !isRunning());
    expect(office.leftovers()).toEqual([]);

    await officeProbe(signal);
    const stop = new AbortController();
    const args = { action: 'append', path: putFile('a.docx'), paragraphs: ['New'] };
    const stopped = call('office.word', args, { signal: stop.signal });
    await waitFor(() => office.scripts().length === 2 && isRunning());
    stop.abort();
    expect((await stopped).text).toMatch(
      /^FAILED: Word could not append a\.docx — Office gave no answer\. It may have been changed all the same: .* copied to /,
    );
    await waitFor(() => !isRunning());
    expect(office.leftovers()).toEqual([]);
    const ending = expect.stringMatching(/Get-Process -Id 4321 .*MainWindowHandle -eq 0.*Stop-Process/);
    expect(office.commands()).toEqual([ending, ending]);
  });

  it('may answer what cannot be read', async () => {
    const office = standInOffice();
    office.answer('{"ok":');
    expect((await call('office.word', { path: putFile('a.docx') })).text).toBe(
      'FAILED: Word could not read a.docx — Office gave an answer this cannot read.',
    );
    expect(office.leftovers()).toEqual([]);
  });

  it('is not judged by a probe that was stopped', async () => {
    standInOffice();
    expect(await officeProbe(AbortSignal.abort())).toMatchObject({ word: false });
    expect(await officeProbe(new AbortController().signal)).toMatchObject({
      word: true,
      outlookDefault: true,
    });
  });
});

describe('office.excel', () => {
  it('compares each cell with what was written', async () => {
    const office = standInOffice();
    const path = putFile('a.xlsx', 'old');
    const write = { action: 'write', path, range: 'B2', values: [['12', 0.3], ['=sum(b2: b2)']] };
    const answer = { ok: true, sheet: 'S', address: 'B2:C3', saved: true, wasOpen: true };
    const formulas = [
      [null, null],
      ['=SUM(B2:B2)', null],
    ];
    office.answer({
      ...answer,
      values: [
        [12, 0.1 + 0.2],
        [12, null],
      ],
      formulas,
    });
    const good = await call('office.excel', write);
    expect(good.text).toMatch(/^Wrote B2:C3 on "S" .*every cell matches\. \(The workbook was already open/);
    expect(good.readBack?.claim).toBe('B2:C3 on "S" in a.xlsx holds the 4 value(s) written');
    expect(copies()).toEqual(['old']);

    office.answer({
      ...answer,
      values: [
        [12, 7],
        [-2_146_826_281, null],
      ],
      formulas,
    });
    const bad = await call('office.excel', write);
    expect(bad).toMatchObject({
      ok: false,
      text: expect.stringContaining(
        '2 cell(s) differ:\nC2: wanted 0.3, Excel has 7\nB3: wanted "=sum(b2: b2)", Excel has "#DIV/0!" (the formula gives an error) The previous',
      ),
    });
    expect(bad.readBack).toBeUndefined();

    office.answer({
      ...answer,
      saved: false,
      values: [
        [12, 0.3],
        [12, null],
      ],
      formulas,
    });
    expect((await call('office.excel', write)).text).toContain('Excel did not save the workbook');
  });

  it('asks before it saves over a file, and keeps a copy', async () => {
    const office = standInOffice();
    const args = { action: 'save', path: putFile('a.xlsx'), as: putFile('b.csv', 'mine') };
    office.answer({ ok: true, exists: true, bytes: 4 });
    const confirmFile = vi.fn(async () => false);
    expect((await call('office.excel', args, { confirmFile })).text).toContain('that was declined');
    expect(confirmFile).toHaveBeenCalledWith({
      action: 'write',
      path: args.as,
      detail: { text: 'Overwrite {path}.', values: { path: args.as } },
    });
    expect([office.scripts(), copies()]).toEqual([[], []]);
    const saved = await call('office.excel', args);
    expect(saved).toMatchObject({
      text: expect.stringMatching(/^Saved a\.xlsx as .*copied to/),
      file: { name: 'b.csv' },
    });
    expect(copies()).toEqual(['mine']);
    // Nobody is asked about a format that Excel does not save.
    const other = { ...args, as: putFile('b.ods') };
    expect((await call('office.excel', other, { confirmFile })).text).toBe(
      'FAILED: Excel could not save a.xlsx — save as .xlsx, .csv or .pdf.',
    );
    expect((await call('office.excel', { ...args, as: '~/.ssh/id_rsa.csv' })).text).toContain('FAILED: ');
    expect(office.scripts()).toHaveLength(1);
  });
});

describe('office.word', () => {
  const answer = {
    ok: true,
    paragraphs: [{ text: 'Old\r', style: 'Titel' }],
    paragraphCount: 900,
    pages: 30,
    saved: true,
  };

  it('finds what it added also at the end of a long document', async () => {
    const office = standInOffice();
    const args = {
      action: 'append',
      path: putFile('a.docx', 'old'),
      paragraphs: ['Two\nlines', { text: 'New  one' }],
    };
    office.answer({ ...answer, extra: { added: ['Two\vlines\r', 'New one\r'] } });
    expect(await call('office.word', args)).toMatchObject({
      ok: true,
      text: expect.stringContaining('a.docx — 900 paragraphs, 0 tables, 30 pages.\n\n¶1 [Titel] Old'),
      readBack: { claim: '2 paragraph(s) are in a.docx, read back from Word' },
    });
    expect(copies()).toEqual(['old']);
    office.answer({ ...answer, saved: false, extra: { added: 'Two\vlines\r' } });
    expect((await call('office.word', args)).text).toMatch(
      /^FAILED: Word did the append, but reading it back shows: not found in the document: "New {2}one"; Word says the document has unsaved changes\. The previous/,
    );
  });

  test.each<[args: UnknownRecord, read: UnknownRecord, problem: string]>([
    [{ action: 'replace', find: 'cat', replace: 'cats' }, { extra: { found: 1, left: 1 } }, ''],
    [
      { action: 'replace', find: 'cat', replace: 'dog' },
      { extra: { found: 2, left: 1 } },
      'still in the document 1',
    ],
    [{ action: 'replace', find: 'cat' }, { extra: { found: 0, left: 0 } }, 'so nothing was replaced'],
    [{ action: 'table', rows: [['a\r\nb', 1]] }, { tables: [[['a\vb\r\u0007', '1\r\u0007']]] }, ''],
    [{ action: 'table', rows: [['a'], ['b']] }, { tables: [[['a\r\u0007']]] }, 'does not hold every cell'],
    [{ action: 'format', find: 'cat', bold: true }, { extra: { found: 0 } }, 'so nothing was formatted'],
    [{ action: 'save', as: '~/b.pdf' }, { extra: { exists: true, bytes: 0 } }, 'the saved file is not there'],
  ])('judges %j by %j', async (args, read, problem) => {
    answering({ ...answer, ...read });
    const { ok, text } = await call('office.word', { path: putFile('a.docx'), ...args });
    expect([ok, text]).toEqual([!problem, expect.stringContaining(problem)]);
  });

  test.each([
    [{}, 'FAILED: which file? Give "path".'],
    [{ path: '~/a.doc' }, 'FAILED: office.word works on .docx files.'],
    [{ path: '~/gone.docx' }, 'gone.docx does not exist. To make it, use "action": "create".'],
    [
      { path: '~/a.docx', action: 'fold' },
      'FAILED: "action" is read, append, replace, swap, table, remove, format, accept, reject, create or save.',
    ],
    [
      { path: '~/a.docx', action: 'replace' },
      'FAILED: Word could not replace a.docx — give the text to "find".',
    ],
    [{ path: '~/.ssh/a.docx' }, 'credential store'],
  ])('refuses %j', async (args, reason) => {
    const scripts = answering({ ok: true });
    putFile('a.docx');
    expect((await call('office.word', args)).text).toContain(reason);
    expect(scripts).toEqual([]);
  });

  it('says what the person can do about a failure', async () => {
    answering({ ok: false, error: 'Server execution failed (0x80080005).' });
    expect((await call('office.word', { path: putFile('a.docx') })).text).toMatch(
      /— Server execution failed \(0x80080005\)\. Office is busy or showing a dialog: /,
    );
    answering({ ok: false, error: 'Disk full', mayHaveChanged: true });
    expect(
      (await call('office.word', { action: 'append', path: putFile('a.docx'), text: 'a' })).text,
    ).toMatch(/— Disk full\. It may have been changed all the same: /);
  });
});

describe('outlook.mail', () => {
  const mail = { to: 'sara@example.com', subject: 'Hi', text: 'Hello' };

  it('lists and reads messages', async () => {
    const message = {
      id: 'X1',
      subject: 'Bill',
      from: 'Sara',
      fromAddress: 's@example.com',
      received: '2026-01-02T03:04:05Z',
      unread: true,
      attachments: 1,
      preview: 'Please\r\n pay',
    };
    answering({ ok: true, messages: message });
    expect((await call('outlook.mail', {})).text).toBe(
      '1 message(s), newest first:\n- UNREAD 2026-01-02 03:04 — Sara <s@example.com> — "Bill" (1 attachment(s))\n  Please pay\n  id: X1',
    );
    answering({ ok: true, messages: [] });
    expect((await call('outlook.mail', { unread: true, search: 'a' })).text).toBe(
      'No unread messages in inbox matching "a".',
    );
    answering({
      ok: true,
      message: { ...message, to: 'me', body: 'Please pay', attachmentNames: 'bill.pdf' },
    });
    expect((await call('outlook.mail', { action: 'read', id: 'X1' })).text).toBe(
      'From: Sara <s@example.com>\nTo: me\nReceived: 2026-01-02T03:04:05Z\nSubject: Bill\nAttachments: bill.pdf\n\nPlease pay',
    );
  });

  it('counts a mail as sent only once it was seen there', async () => {
    const office = standInOffice();
    const sent = { ok: true, action: 'sent', subject: 'Hi', to: 'Sara' };
    office.answer({ ...sent, sentSeen: true, sentOn: 'noon' });
    expect(await call('outlook.mail', { action: 'send', ...mail })).toMatchObject({
      ok: true,
      readBack: { claim: `"Hi" to Sara is in Outlook's Sent Items`, proves: 'sent' },
    });
    office.answer({ ...sent, sentSeen: false });
    const unseen = await call('outlook.mail', { action: 'send', ...mail });
    expect(unseen).toEqual({
      ok: false,
      text: expect.stringMatching(/^FAILED \[NOT CONFIRMED\]: .*Do not send it again/),
    });
    office.answer('');
    const lost = 'Office gave no answer. The mail may have gone all the same: list "sent"';
    expect((await call('outlook.mail', { action: 'reply', id: '1', text: 'a' })).text).toContain(lost);
    expect((await call('outlook.mail', { action: 'draft', ...mail })).text).toBe(
      'FAILED: Outlook could not draft — Office gave no answer.',
    );
  });

  it('attaches no file that holds secrets, not even to a draft', async () => {
    const office = standInOffice();
    const args = { action: 'draft', ...mail, attach: [putFile('a.pdf'), putFile('.ssh/id_rsa')] };
    expect((await call('outlook.mail', args)).text).toMatch(/^FAILED: .*id_rsa is /);
    expect(office.scripts()).toEqual([]);
  });

  it('says which way mail goes', async () => {
    standInOffice({ outlook: false });
    const list = () => call('outlook.mail', { action: 'list' });
    expect((await list()).text).toBe(
      'FAILED: Outlook is not set up on this PC. Ask the person to connect Gmail in Dorvane.',
    );
    setConnected('gmail', true);
    expect((await list()).text).toContain('Use gmail.messages instead.');
    expect((await call('outlook.mail', { action: 'route' })).text).toMatch(/^Use gmail\.messages: /);
  });

  test.each([
    [{ outlookInstalled: true, outlookDefault: true, gmailConnected: true }, 'outlook'],
    [{ outlookInstalled: true, outlookDefault: false, gmailConnected: true }, 'gmail'],
    [{ outlookInstalled: true, outlookDefault: false, gmailConnected: false }, 'outlook'],
    [{ asked: 'gmail', outlookInstalled: true, outlookDefault: true, gmailConnected: false }, 'none'],
  ] as const)('sends mail for %j by %s', (request, route) => {
    expect(chooseMailRoute(request)).toBe(route);
  });
});
