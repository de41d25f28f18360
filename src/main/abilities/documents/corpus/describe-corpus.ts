// What the model is told of a corpus: its sources, and what could not be read.
import type { Corpus } from './corpus.ts';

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
      'They are most likely scans: files.read shows the pages of one, if its contents matter.',
    );
  }
  if (skipped.length > 0)
    blocks.push('## Not read', skipped.map(({ name, why }) => `- ${name} — ${why}`).join('\n'));
  return blocks.join('\n\n');
}

/** What a search cannot have found, in a sentence. Empty where everything was read. */
export function describeUnread({ sources, skipped }: Corpus): string {
  const partly = sources.flatMap(({ id, name, pages, empty }) => {
    const missing = pages.flatMap((page, index) => (page.trim() ? [] : [index + 1]));
    if (empty || missing.length === pages.length) return [`${id} ${name}`];
    return missing.length > 0 ? [`${id} ${name}, page ${missing.join(', ')}`] : [];
  });
  const unread = [...partly, ...skipped.map(({ name }) => name)];
  return unread.length > 0 ? `These could not be searched, so it may stand there: ${unread.join('; ')}.` : '';
}
