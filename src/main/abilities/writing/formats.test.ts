import { expect, it } from 'vitest';
import { findPart, readArchive } from '../../core/archive/read-zip.ts';
import type { DocOptions } from './design/draft.ts';
import { markdownToHtml } from './page/html.ts';
import { markdownToDocx } from './word/docx.ts';

const LONG = 'word '.repeat(1300);
const chapters = (count: number) =>
  Array.from({ length: count }, (_, index) => `## Part ${index}\n`).join('\n');

function wordParts(markdown: string, options?: DocOptions): (name: string) => string {
  const parts = readArchive(markdownToDocx(markdown, options));
  return (name) => findPart(parts, `word/${name}`)?.toString() ?? '';
}

/** Each paragraph as its style, its numbering and its text. */
function paragraphs(markdown: string, options?: DocOptions): string[] {
  return Array.from(wordParts(markdown, options)('document.xml').matchAll(/<w:p>.*?<\/w:p>/g), ([xml]) => {
    const value = (name: string) => new RegExp(`<w:${name} w:val="([^"]*)"`).exec(xml)?.[1] ?? '';
    const text = Array.from(xml.matchAll(/<w:t [^>]*>([^<]*)/g), ([, run]) => run).join('');
    return [value('pStyle'), value('numId'), text].filter(Boolean).join(' ');
  });
}

const bodyOf = (markdown: string, options?: DocOptions) =>
  /<main>([^]*)<\/main>/.exec(markdownToHtml(markdown, options))?.[1] ?? '';

it('begins a Word document with its title, its date and its contents', () => {
  const date = new Date(2025, 0, 5);
  const report = `# Draft\n\nA line.\n\n${chapters(4)}\n### Detail\n\n${LONG}`;
  expect(paragraphs(report, { title: 'Q3 <review>', date, kind: 'report' }).slice(0, 12)).toEqual([
    'DocKind Report',
    'Title Q3 &lt;review&gt;',
    'Subtitle A line.',
    'DocMeta 5 January 2025',
    '',
    'Heading1 Contents',
    'DocContents 1   Part 0',
    'DocContents 2   Part 1',
    'DocContents 3   Part 2',
    'DocContents 4   Part 3',
    'DocContentsSub Detail',
    '',
  ]);
  // What the text only sounds like is not written above it.
  expect(paragraphs('# Launch plan', { date })).toEqual(['Title Launch plan', 'DocMeta 5 January 2025']);
  expect(paragraphs('# Sam', { kind: 'letter', date })).toEqual(['DocMeta 5 January 2025', 'Title Sam']);
  expect(paragraphs('# Sam', { kind: 'cv' })).toEqual(['Title Sam']);
  expect(paragraphs('')).toEqual(['']);
});

it('leaves the address and the signature of a letter in lines of their own', () => {
  const letter = `Mona Adel\n12 Tahrir Street\n\n${'Running text. '.repeat(5)}\nMore.\n\nKind regards,\nMona`;
  expect(bodyOf(letter).match(/<br>/g)).toHaveLength(2);
  expect(wordParts(letter)('document.xml').match(/<w:br\/>/g)).toHaveLength(2);
  expect(bodyOf(letter, { kind: 'notes' })).not.toContain('<br>');
});

it('gives each numbered list its own count', () => {
  const lists = '1. a\n2. b\n\nText\n\n1. c\n\n1. d\n\nText\n\n7. e\n- [x] f';
  expect(paragraphs(lists)).toEqual([
    'ListNumber 2 a',
    'ListNumber 2 b',
    'Text',
    'ListNumber 3 c',
    'ListNumber 3 d',
    'Text',
    'ListNumber 4 e',
    'ListBullet ☑  f',
  ]);
  expect(wordParts(lists)('numbering.xml')).toContain(
    '<w:num w:numId="4"><w:abstractNumId w:val="2"/><w:lvlOverride w:ilvl="0"><w:startOverride w:val="7"/>',
  );
  expect(wordParts('1. a')('numbering.xml')).not.toContain('lvlOverride');
  expect(bodyOf(lists).match(/<ol[^>]*>/g)).toEqual(['<ol>', '<ol>', '<ol start="2">', '<ol start="7">']);
});

it('writes links, and never one that runs script', () => {
  const text = '[a](https://a.example/?b=1&c=2) **[b](https://b.example)** [c](javascript:x)';
  const word = wordParts(text);
  expect(word('_rels/document.xml.rels').match(/Id="rId1\d\d"[^>]*Target="[^"]*"/g)).toEqual([
    expect.stringMatching(/^Id="rId100".*Target="https:\/\/a.example\/\?b=1&amp;c=2"$/),
    expect.stringContaining('Id="rId101"'),
  ]);
  expect(bodyOf(text)).toBe(
    '<p><a href="https://a.example/?b=1&amp;c=2">a</a> <a href="https://b.example"><strong>b</strong></a> c</p>',
  );
});

it('cuts and pads the rows of a table, and draws charts', () => {
  const table = '| a | b |\n|---|---|\n| 1 | x | y |\n| 2 |';
  expect(paragraphs(table).map((cell) => cell.replace('DorvaneTableCell', '').trim())).toEqual([
    'a',
    'b',
    '1',
    'x',
    '2',
    '',
    '',
  ]);
  expect(wordParts(table)('document.xml')).toContain(
    '<w:tblGrid><w:gridCol w:w="4585"/><w:gridCol w:w="4585"/>',
  );
  expect(bodyOf(table)).toContain('<td class="num">2</td><td></td>');
  const chart = (type: string) => `\`\`\`Chart\ntype: ${type}\ntitle: T<\nA: 10\nB: -5\n\`\`\``;
  expect(paragraphs(chart('pie'))).toContain(`DorvaneTableCell ${'█'.repeat(20)}`);
  const legend = 'A — 10 (100%)';
  expect(['bar', 'line', 'column', 'pie'].map((type) => bodyOf(chart(type)).includes(legend))).toEqual([
    false,
    false,
    false,
    true,
  ]);
  expect(bodyOf('```chart\nnothing\n```')).toBe('<pre dir="ltr"><code>nothing</code></pre>');
});

it('sets a summary off, up to the next chapter', () => {
  const page = bodyOf('## Summary:\n\na\n\n### b\n\n## Summaryish\n\n> **Tip:** c');
  expect(page.replace(/ (?:id|style)="[^"]*"/g, '').split('\n')).toEqual([
    '<section class="summary">',
    '<h2>Summary:</h2>',
    '<p>a</p>',
    '<h3>b</h3>',
    '</section>',
    '<h2>Summaryish</h2>',
    '<aside class="callout tip"><div class="label">Tip</div><p>c</p></aside>',
  ]);
});

it('keeps phone numbers, signs and English sentences of an Arabic document in their order', () => {
  const text = '# تقرير\n\nمرحبا\n\nاتصل على +20 100 123 4567\n\nAll is well.\n\n```\n./run.sh\n```';
  expect(paragraphs(text, { kind: 'cv' }).slice(2)).toEqual([
    'اتصل على \u200E+20 100 123 4567',
    '\u200EAll is well.\u200E',
    'QuilletBlock ./run.sh',
  ]);
  expect(wordParts(text)('document.xml')).not.toMatch(/"QuilletBlock"\/><w:bidi/);
  expect(bodyOf(text)).toContain('<bdi dir="ltr">+20 100 123 4567</bdi>');
  expect(bodyOf(text)).toContain('<p dir="ltr">All is well.</p>');
});

it('mirrors an Arabic document', () => {
  const text = '# تقرير\n\n> [!TIP] *احفظ*\n\n| أ | ب |\n|---|---|\n| 1 | ج |';
  const xml = wordParts(text)('document.xml');
  expect(xml.match(/<w:pStyle/g)?.length).toBe(xml.match(/<w:bidi\/>(?!<\/w:sectPr>)/g)?.length);
  expect(xml).toContain('<w:bidiVisual/>');
  expect(xml).toContain('نصيحة');
  expect(xml).toContain('<w:right w:val="single" w:sz="24"');
  expect(xml).not.toContain('<w:i/>');
  expect(markdownToHtml(text)).toContain('<html lang="ar" dir="rtl">');
});
