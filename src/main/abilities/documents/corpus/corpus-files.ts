// A corpus as Markdown: one file for each source, and an index of them.
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { refuse } from '../../../core/files/guard.ts';
import type { Corpus, CorpusSource } from './corpus.ts';

export function describeCorpus({ folder, sources, skipped }: Corpus): string {
  const rows = sources.map(
    ({ id, name, kind, pages, chars, empty }) =>
      `| ${id} | ${name} | ${kind} | ${empty ? 0 : pages.length} | ${chars.toLocaleString('en-US')} |`,
  );
  const table = ['| id | file | format | pages | characters |', '| --- | --- | --- | --- | --- |', ...rows];
  const blocks = ['# Sources', `Read from ${folder}.`, table.join('\n')];
  const withoutText = sources
    .filter(({ empty }) => empty)
    .map(({ id, name, empty }) => `- ${id} ${name} — ${empty}`);
  if (withoutText.length > 0) {
    blocks.push(
      '## No text in these',
      withoutText.join('\n'),
      'They are most likely scans. Open one and read it from a screenshot if its contents matter.',
    );
  }
  if (skipped.length > 0)
    blocks.push('## Not read', skipped.map(({ name, why }) => `- ${name} — ${why}`).join('\n'));
  return blocks.join('\n\n');
}

function sourceMarkdown({ id, name, path, kind, pages }: CorpusSource): string {
  const head = [
    `# ${id} — ${name}`,
    '',
    `Source file: ${path}`,
    `Format: ${kind}`,
    `Pages: ${pages.length}`,
    '',
  ];
  const body = pages.flatMap((page, index) => ['', `<!-- ${id} p${index + 1} -->`, '', page]);
  return `${[...head, ...body].join('\n')}\n`;
}

export async function writeCorpus(corpus: Corpus, dir: string): Promise<{ index: string; files: string[] }> {
  async function write(name: string, text: string): Promise<string> {
    const path = join(dir, name);
    // The folder came from elsewhere, and may hold a link under one of these names.
    const refusal = refuse(path);
    if (refusal) throw new Error(refusal);
    await mkdir(dir, { recursive: true });
    await writeFile(path, text);
    return path;
  }
  const files: string[] = [];
  for (const source of corpus.sources) files.push(await write(`${source.id}.md`, sourceMarkdown(source)));
  return { index: await write('SOURCES.md', describeCorpus(corpus)), files };
}
