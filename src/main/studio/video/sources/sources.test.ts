import { appendFileSync, existsSync, mkdirSync, utimesSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join, resolve } from 'node:path';
import { afterEach, describe, expect, onTestFinished, test } from 'vitest';
import { inHome } from '../../../../../test/support/agent/files.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import { stopDocuments } from '../../../abilities/documents/register.ts';
import { createWorkbook } from '../../../abilities/documents/workbook/new/create.ts';
import { toCsv } from '../../../abilities/documents/workbook/csv.ts';
import { stopWriting } from '../../../abilities/writing/register.ts';
import { writingTools } from '../../../abilities/writing/tools.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { assetsFrom } from './assets.ts';
import { buildFacts, type VideoInput } from './build-facts.ts';
import { clipFacts } from '../../../abilities/files/browsing/clip-facts.ts';
import { withResearchSidecar } from './report-sidecars.ts';
import { factsToSidecar, findSidecar, markdownToSidecar, sidecarToFacts, writeSidecar } from './sidecar.ts';

const host = useFakeHost();
afterEach(stopDocuments);

function file(name: string, content: string | Buffer = ''): string {
  const path = join(host().app.paths.userData, name);
  writeFileSync(path, content);
  return path;
}

const FIXTURES = join(import.meta.dirname, '../../../abilities/documents/fixtures');

describe('a research sidecar', () => {
  const report = `# Delivery in 2024
    Acme: It delivered 12 million parcels, as [the survey](https://www.survey.example/a) says [3].
    Globex: It delivered 9 million parcels in the same year.
    ## Conclusion
    The nearer depot wins.`;

  test('holds what a report says, and gives it back', () => {
    const sidecar = markdownToSidecar(report, { report: '/reports/Q3 review.docx', date: '2024-12-01' });
    expect(sidecar).toMatchObject({
      title: 'Delivery in 2024',
      scope: '2 items',
      sources: ['https://www.survey.example/a'],
      entities: [{ name: 'Acme', facts: [{ kind: 'num', value: 12e6 }] }, { name: 'Globex' }],
      summary_points: ['The nearer depot wins.'],
      report: 'Q3 review.docx',
    });
    expect(sidecarToFacts(sidecar).map(({ entity, text }) => `${entity}: ${text}`)).toEqual([
      '-: Delivery in 2024: 2 items',
      '-: Date: 2024-12-01',
      '-: Source: survey.example',
      '-: Covers 2 items',
      'Acme: It delivered 12 million parcels, as the survey says .',
      'Globex: It delivered 9 million parcels in the same year.',
      '-: The nearer depot wins.',
    ]);
  });

  test('adds a value that its text leaves out, and reads any file with care', () => {
    const fact = {
      id: 'f1',
      entity: 'Acme',
      kind: 'num',
      text: 'Revenue grew',
      value: 5e6,
      unit: 'USD',
    } as const;
    const sidecar = factsToSidecar([fact, { ...fact, entity: 'Globex', text: 'Revenue grew to 5 million' }], {
      title: 'Acme',
    });
    expect(sidecarToFacts(sidecar).map(({ text }) => text)).toEqual([
      'Acme',
      'Covers 2 items',
      'Revenue grew: 5,000,000 USD',
      'Revenue grew to 5 million',
    ]);
    const odd = JSON.parse(
      '{"title": "T", "entities": [null, {"facts": 7}, {"facts": [null]}], "sources": 1}',
    );
    expect(sidecarToFacts(odd).map(({ text }) => text)).toEqual(['T', 'Covers 3 items']);
  });

  test('belongs to its own report, until that is edited', () => {
    const sales = file('sales.docx');
    const sidecar = writeSidecar(sales, markdownToSidecar(report, { report: sales }));
    expect(findSidecar(sales)).toBe(sidecar);
    expect(findSidecar(file('sales.xlsx'))).toBeNull();
    utimesSync(sales, Date.now() / 1000 + 60, Date.now() / 1000 + 60);
    expect(findSidecar(sales)).toBeNull();

    const folder = host().app.paths.userData;
    const shared = writeSidecar(folder, markdownToSidecar(report));
    expect(findSidecar(join(folder, 'other.pdf'))).toBe(shared);
    writeSidecar(folder, markdownToSidecar(report, { report: 'b.pdf' }));
    expect(findSidecar(join(folder, 'other.pdf'))).toBeNull();
  });

  test('lies beside each report that the agent writes from research, but not in incognito', async () => {
    const [writer, other] = ['doc.write', 'docs.read'].map((name) =>
      writingTools.find((each) => each.name === name)!,
    );
    onTestFinished(stopWriting);
    const tool = withResearchSidecar(writer!);
    expect([withResearchSidecar(writer!), withResearchSidecar(tool)]).toEqual([tool, tool]);
    expect(withResearchSidecar(other!)).toBe(other);

    const write = async (name: string, markdown: string) => {
      const result = await tool.run(
        { path: `~/${name}`, markdown },
        toolContext({ confirmFile: async () => true }),
      );
      expect(result).toMatchObject({ ok: true });
      return existsSync(inHome(name.replace(/\.\w+$/, '.research.json')));
    };
    const long = `${report}\n${'They said that it was all very good. '.repeat(5)}`;
    expect(await write('a.docx', long)).toBe(true);
    const { facts } = await buildFacts({ kind: 'file', path: inHome('a.docx') });
    expect(facts.map(({ text }) => text)).toContain('Covers 2 items');
    expect(await write('lesson.docx', long.replace(/\(http.*?\)/g, ''))).toBe(false);
    expect(await write('c.pdf', 'Too short to hold a fact.')).toBe(false);
    expect(await write('letter.docx', `Dear Sam,\n\n${long.replace(/^#.*$/gm, '')}`)).toBe(false);
    setIncognito(true);
    onTestFinished(() => void setIncognito(false));
    expect(await write('d.docx', long)).toBe(false);
  });
});

describe('the length of a clip', () => {
  test('is read with its shape and its date', async () => {
    const made = (name: string, ...options: string[]) => {
      const clip = join(host().app.paths.userData, name);
      ffmpeg('-f', 'lavfi', '-i', 'color=s=64x36:d=2.4', ...options, clip);
      return clip;
    };
    const facts = { seconds: 2.4, size: { width: 64, height: 36 } };
    expect(await clipFacts(made('real.mp4'))).toEqual(facts);
    expect(await clipFacts(made('real.mkv'))).toEqual(facts);
    const dated = made('dated.mov', '-metadata', 'creation_time=2026-08-14T10:02:33');
    expect(await clipFacts(dated)).toEqual({ ...facts, taken: '2026-08-14 10:02' });
    // The clock of the place counts, not this computer's.
    const there = made('there.mov', '-metadata', 'date=2026-08-15T01:30:00+0800');
    expect(await clipFacts(there)).toMatchObject({ taken: '2026-08-15 01:30' });

    const upright = join(host().app.paths.userData, 'upright.mov');
    ffmpeg('-i', dated, '-c', 'copy', '-metadata:s:v', 'rotate=90', upright);
    expect((await clipFacts(upright)).size).toEqual({ width: 36, height: 64 });
  });

  test('is unknown for anything else', async () => {
    for (const content of ['', 'no clip', Buffer.alloc(64)])
      expect(await clipFacts(file('odd.mp4', content))).toEqual({ seconds: null });
    expect(await clipFacts('/nowhere.mp4')).toEqual({ seconds: null });
  });
});

describe('what a video is made from', () => {
  const png = Buffer.from('89504e470d0a1a0a0000000d4948445200000320000002580806000000', 'hex');

  test('may be pictures and clips, at most 24', async () => {
    const picture = file('my_new-chart.png', png);
    const assets = await assetsFrom([file('notes.txt'), '/nowhere.png', picture, file('__.gif', 'x')]);
    expect(assets).toEqual([
      { id: 'a1', kind: 'image', path: picture, label: 'my new chart', width: 800, height: 600 },
      { id: 'a2', kind: 'image', path: expect.any(String), label: 'picture' },
    ]);
    expect(await assetsFrom(Array.from({ length: 30 }, () => picture))).toHaveLength(24);
    const research = markdownToSidecar('- It was all about the neighbourhood.');
    writeSidecar(host().app.paths.userData, research);
    const built = await buildFacts({ kind: 'file', path: picture, assets: [picture] });
    expect(built).toMatchObject({
      facts: [],
      assets: [{ id: 'a1' }, { id: 'a2' }],
      source: { kind: 'media' },
    });
  });

  test.each<[string, string, string]>([
    ['report.docx', 'docx', 'report'],
    ['report.pdf', 'pdf', 'report'],
    ['report.epub', 'txt', 'report'],
  ])('may be a document: %s', async (name, kind, title) => {
    const { facts, source, factsText } = await buildFacts({ kind: 'file', path: join(FIXTURES, name) });
    expect(source).toMatchObject({ kind, title, digested: false });
    expect(facts.length).toBeGreaterThan(1);
    expect(factsText).toContain(`f1|-|meta|${title}`);
  });

  test('may be a table', async () => {
    const rows = [
      ['Region', 'Sales'],
      ['North', 10],
      ['South', 20],
    ];
    const tables = {
      sales: file('sales.csv', toCsv(rows)),
      exported: file('exported.csv', 'Region;Sales\nNorth;10,5\nSouth;19,5'),
      'sales (Year)': file('sales.xlsx', await createWorkbook([{ name: 'Year', rows }])),
    };
    for (const [title, path] of Object.entries(tables)) {
      const { factsText } = await buildFacts({ kind: 'file', path });
      expect(factsText).toContain(`meta|${title}`);
      expect(factsText).toContain('Total Sales: 30');
    }
  });

  test('is read from its research where there is some', async () => {
    const path = file('study.txt', 'Nothing to see here, or so it would seem.');
    const sidecar = writeSidecar(path, {
      v: 1,
      title: 'Study',
      sources: [],
      entities: [],
      summary_points: ['It works'],
    });
    const fromReport = await buildFacts({ kind: 'file', path });
    expect(fromReport).toMatchObject({ source: { kind: 'sidecar', ref: sidecar }, title: 'Study' });
    expect(await buildFacts({ kind: 'file', path: sidecar })).toEqual(fromReport);
    appendFileSync(sidecar, '}');
    await expect(buildFacts({ kind: 'file', path })).rejects.toThrow('that research file could not be read');
  });

  test('may be words, in their language', async () => {
    const inputs: VideoInput[] = [
      { kind: 'prompt', request: 'فيديو عن مبيعات هذا العام' },
      { kind: 'text', text: 'They agreed to open 3 new shops in May.', as: 'meeting', title: 'Monday' },
      {
        kind: 'research',
        topic: 'Shops',
        text: 'They opened 3 new shops in May.',
        sources: ['https://a.example/'],
      },
      { kind: 'media', paths: [], request: '' },
    ];
    const built = await Promise.all(inputs.map((input) => buildFacts(input)));
    expect(built.map(({ lang, source, facts }) => [lang, source.kind, facts.length])).toEqual([
      ['ar', 'prompt', 1],
      ['en', 'meeting', 2],
      ['en', 'sidecar', 4],
      ['en', 'media', 0],
    ]);
  });

  test('may be a web page', async () => {
    // On a busy machine an idle connection would else close just as it is used again.
    const server = createServer({ keepAliveTimeout: 0 }, (request, response) => {
      response.statusCode = request.url === '/gone' ? 404 : 200;
      const page = '<title> Shops &amp;\n more</title><h1>Acme</h1><p>It opened 3 new shops in May.</p>';
      if (request.url !== '/endless') return void response.end(page);
      response.write(page);
      const more = () => void response.write(Buffer.alloc(1024 ** 2, ' '), (error) => error ?? more());
      more();
    });
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    onTestFinished(() => void server.close());
    const address = server.address();
    const url = `http://127.0.0.1:${typeof address === 'object' ? address?.port : ''}/`;
    for (const address of [url, `${url}endless`]) {
      const { facts, title } = await buildFacts({ kind: 'web', url: address });
      expect([title, facts.at(-1)]).toMatchObject(['Shops & more', { entity: 'Acme', value: 3 }]);
    }
    await expect(buildFacts({ kind: 'web', url: `${url}gone` })).rejects.toThrow('the page answered 404');
  });

  test('is missed in plain words', async () => {
    const missing = resolve('/nowhere.pdf');
    await expect(buildFacts({ kind: 'file', path: missing })).rejects.toThrow(
      `there is no file at ${missing}`,
    );
    mkdirSync(join(host().app.paths.userData, 'empty'));
    await expect(buildFacts({ kind: 'file', path: file('empty.rtf', '{\\rtf1 }') })).rejects.toThrow();
  });
});
