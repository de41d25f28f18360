import { execFileSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import path from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { PROVIDER_KEY } from '../../../../../test/support/local-api/scripted-provider.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { buildSkill } from '../../../../shared/agent/skills/user-skill.ts';
import type { ExportResult } from '../../../../shared/account/account.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { readArchive } from '../../archive/read-zip.ts';
import { listFiles } from '../../archive/zip.ts';
import { writeFileAtomic } from '../../store/atomic-file.ts';
import { dataPath } from '../../store/data-folder.ts';
import { credentials } from '../credentials.ts';
import { registerAccount } from '../register.ts';
import { archiveForExport, memoryForExport, skillsForExport, wrapForExport } from '../slots.ts';
import { exportData } from './export-data.ts';
import { NEVER_EXPORTED, settingsForExport, writeLocalExport } from './local-export.ts';
import { writeServerExport } from './server-export.ts';

const api = useLocalApi();

const OLD_DICTATION = { id: 'old', at: '2023-01-01', text: 'Hello.', heard: 'hello', words: 1, app: '' };

function opened(result: ExportResult): Record<string, Buffer> {
  if (!result.ok) throw new Error(fillPlaceholders(result.message));
  execFileSync('unzip', ['-t', result.file], { env: { ...process.env, LC_ALL: 'C.UTF-8' } });
  return Object.fromEntries(readArchive(readFileSync(result.file)).map(({ name, data }) => [name, data]));
}

it('makes an archive that unzip accepts, with everything in it and no secret', async () => {
  const { host } = api();
  const audio = randomBytes(5000);
  const runs = [
    { id: 'late', task: ' later ', startedAt: '2' },
    { task: '  ' },
    { task: 'first', startedAt: '1', log: 'PRIVATE' },
  ];
  const files = {
    'agent.json': JSON.stringify({ runs }),
    'meet-audio/اجتماع/a.webm': audio,
    'meet/mtg_1.json': 'PRIVATE',
    'memory/people.MD': 'Nora',
    'memory/deep/other.md': 'PRIVATE',
    'memory/index.bin': 'PRIVATE',
    'notes.json': '[]',
    'local-api/records/feedback.json': '{"text":"Lovely"}',
  };
  for (const [name, content] of Object.entries(files)) writeFileAtomic(dataPath(name), content);
  const absent = NEVER_EXPORTED.filter((name) => !readdirSync(dataPath()).includes(name));
  for (const name of absent) writeFileAtomic(dataPath(name), 'PRIVATE');
  onTestFinished(
    archiveForExport.fill({
      async *dictations() {
        yield Array.from({ length: 3 }, (_, day) => ({ ...OLD_DICTATION, id: `old${day}` }));
        yield [OLD_DICTATION];
      },
      async *requests() {
        yield [
          { id: 'late', at: '2', request: 'later' },
          { id: 'old', at: '0', request: 'long ago' },
        ];
      },
    }),
  );
  onTestFinished(memoryForExport.fill(() => ({ items: [] })));
  onTestFinished(wrapForExport.fill((id) => ({ title: `The meeting ${id}` })));
  const skill = buildSkill({ title: 'Water the plants', body: 'Give each of them one cup.' }, new Set(), 0);
  onTestFinished(skillsForExport.fill(async () => (skill.ok ? [skill.skill] : [])));
  registerAccount();

  const result = await host.openPage().account.exportData();
  const archive = opened(result);

  expect(fillPlaceholders(result.message)).toBe('Exported everything into one file in Downloads — 15 files.');
  expect(archive['meetings/audio/اجتماع/a.webm']).toEqual(audio);
  expect(String(archive['meetings/notes/mtg_1.json'])).toContain('The meeting mtg_1');
  expect(String(archive['skills/user.water-the-plants.md'])).toContain('Give each of them one cup.');
  expect(String(archive['server/account.ndjson'])).toMatch(/nora@localhost[^]*Lovely/);
  expect(JSON.parse(String(archive['dictations.json']))).toHaveLength(4);
  expect(JSON.parse(String(archive['agent-requests.json']))).toEqual([
    { at: '0', request: 'long ago' },
    { at: '1', request: 'first' },
    { at: '2', request: 'later' },
  ]);
  const { 'manifest.json': manifest, ...listed } = archive;
  expect(JSON.parse(String(manifest))).toMatchObject({
    serverIncluded: true,
    files: Object.entries(listed).map(([name, data]) => ({ path: name, bytes: data.length })),
  });
  const everything = Buffer.concat(Object.values(archive)).toString();
  for (const secret of ['PRIVATE', PROVIDER_KEY, credentials()!.token, 'tokenHash', 'groqApiKey']) {
    expect(everything).not.toContain(secret);
  }
  expect(host.shell.revealed).toEqual([result.ok && result.file]);
  if (process.platform !== 'win32') expect(statSync(host.shell.revealed[0]!).mode & 0o77).toBe(0);
  expect(readdirSync(host.app.paths.temp)).toEqual([]);
});

it('drops secret settings at any depth', () => {
  const settings = {
    hotkey: 'F9',
    useOwnKeys: true,
    groqApiKey: 'x',
    list: [{ BotTOKEN: 'x', mcpServers: [], on: 1 }],
  };
  expect(settingsForExport(settings)).toEqual({ hotkey: 'F9', useOwnKeys: true, list: [{ on: 1 }] });
});

it('downloads recordings only from paths of the product API, and only to safe names', async () => {
  const line = (id: string, download: string, codec = 'audio/ogg') =>
    JSON.stringify({ kind: 'archive', row: { kind: 'audio', id, download, codec } });
  const text = [
    line('stolen', '.other.host/'),
    line('../escape', '/a'),
    'not json',
    line('broken', '/broken'),
    line('good', '/good', 'audio/mp4'),
  ].join('\n');
  const asked: string[] = [];
  const staging = api().host.app.paths.temp;

  const saved = await writeServerExport(staging, text, async (apiPath) => {
    asked.push(apiPath);
    if (apiPath === '/broken') throw new Error('reset');
    return Buffer.from('audio');
  });

  expect([saved, asked]).toEqual([1, ['/broken', '/good']]);
  expect(listFiles(staging)).toEqual(['server/account.ndjson', 'server/recordings/good.m4a']);
});

it('exports the local part when the server refuses, and says so', async () => {
  const server = await serveOnLoopback((_request, response) =>
    response.writeHead(500).end('{"message":"Busy."}'),
  );
  onTestFinished(server.close);
  vi.stubEnv('DORVANE_API_ORIGIN', server.origin);

  onTestFinished(
    archiveForExport.fill({
      async *dictations() {
        yield [OLD_DICTATION];
        throw new Error('gone');
      },
      async *requests() {},
    }),
  );

  const result = await exportData((staging) =>
    writeLocalExport(dataPath(), staging, { data: {}, settings: {} }),
  );
  expect(fillPlaceholders(result.message)).toMatch(
    /8 files\. Your older dictations .* not included\. What the server holds was not included: Busy\.$/,
  );
  expect(JSON.parse(String(opened(result)['manifest.json']))).toMatchObject({ serverIncluded: false });
});

it('reports a failure and leaves no copy behind', async () => {
  const { paths } = api().host.app;
  paths.downloads = path.join(dataPath('server.env'), 'not-a-folder');
  const { ok, message } = await exportData();
  expect([ok, fillPlaceholders(message)]).toEqual([
    false,
    expect.stringMatching(/^The export failed: .*moved or deleted/),
  ]);
  expect(readdirSync(paths.temp)).toEqual([]);
});
