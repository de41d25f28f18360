import * as fc from 'fast-check';
import { describe, expect, it } from 'vitest';
import { linkify } from './answer.ts';
import { highlightCss, highlightRgb } from './highlight.ts';
import type { InlineRun, MarkdownBlock } from './nodes.ts';
import { parseInline, parseMarkdown } from './parse.ts';
import { inOneLine, markdownToMessage, markdownToPlain, textDirection } from './plain-text.ts';

/** The tree in one line, such as "p(a strong(b))". */
function sketchRuns(runs: InlineRun[]): string {
  const sketches = runs.map((run) => {
    if (run.t === 'br') return '⏎';
    if (run.t === 'image') return `!<${run.src}>(${run.alt})`;
    if ('v' in run) return run.t === 'text' ? run.v : `code(${run.v})`;
    const name = run.t === 'link' ? `<${run.href}>` : run.t === 'mark' ? run.color : run.t;
    return `${name}(${sketchRuns(run.c)})`;
  });
  return sketches.join('');
}

function sketch(blocks: MarkdownBlock[]): string {
  const sketches = blocks.map((block) => {
    if (block.type === 'hr') return 'hr';
    if (block.type === 'code') return `code:${block.lang}(${block.text})`;
    if (block.type === 'quote') return `quote(${sketch(block.blocks)})`;
    if (block.type === 'list')
      return `${block.ordered ? block.start : 'ul'}(${block.items.map(sketch).join('|')})`;
    if (block.type === 'table')
      return `table(${[block.head, ...block.rows].map((row) => row.map(sketchRuns).join()).join('|')})`;
    return `${block.type === 'h' ? `h${block.level}` : 'p'}(${sketchRuns(block.c)})`;
  });
  return sketches.join(' ');
}

describe('parseMarkdown', () => {
  it.each([
    ['', ''],
    ['# \n#tag\r####### x', 'h1() p(#tag⏎####### x)'],
    ['##### Five\n## Title ##\n## C#', 'h5(Five) h2(Title) h2(C#)'],
    ['text\n---\n- - -\n___', 'p(text) hr hr hr'],
    ['Regards,\n*Sara*\nKlein\n---\nPS', 'p(Regards,⏎em(Sara)⏎Klein) hr p(PS)'],
    ['```ts\n *a*\n~~~\n```x\n```\nb\n~~~\nopen', 'code:ts( *a*\n~~~\n```x) p(b) code:(open)'],
    ['a | b\n---|---\n1 | 2 | 3\n| `x \\| y` |', 'table(a,b|1,2,3|code(x | y))'],
    ['Am Sande 51<br>\n21335 Lüneburg', 'p(Am Sande 51⏎21335 Lüneburg)'],
    ['Source:\n| a | b |\n|--|\n| 1<br>2 |', 'p(Source:) table(a,b|1⏎2)'],
    ['| a | b |\n|:--|--:|\n| 1 | *2* | 3\nafter', 'table(a,b|1,em(2),3) p(after)'],
    ['1234. x\n\n007. x\n3) y', 'p(1234. x) 7(p(x)|p(y))'],
    ['- a\n1. b', 'ul(p(a)) 1(p(b))'],
    ['- a\n\n- b\nlazy\n\ntext', 'ul(p(a)|p(b⏎lazy)) p(text)'],
    ['1. a\n   - b\n\n   c\n# H', '1(p(a) ul(p(b)) p(c)) h1(H)'],
    ['a | b\n---', 'table(a,b)'],
    ['1. a\n  - b\n2. c\n - d', '1(p(a) ul(p(b))|p(c) ul(p(d)))'],
    ['    *a*\n\tb\n\n    - c\n    - d', 'p(em(a)⏎b) ul(p(c)|p(d))'],
    ['> [!NOTE]\n> a\nb', 'quote(p([!NOTE]⏎a)) p(b)'],
    ['Buy:\n2. milk\n\n\n3. tea', 'p(Buy:) 2(p(milk)|p(tea))'],
    ['- a\n\n  ```\n  b\n\n\n    c\n  ```\n---\nd', 'ul(p(a) code:(b\n\n\n  c)) hr p(d)'],
    ['- a\n\t- b\n\t- [ ] c', 'ul(p(a) ul(p(b)|p([ ] c)))'],
    ['>>>>>>>>> x', `${'quote('.repeat(8)}p(> x)${')'.repeat(8)}`],
    [
      '1. a\n\n       b\n\n   ```sh title="x y"\n   c\n   ```\n2. d\n\n# T',
      '1(p(a) p(b) code:sh(c)|p(d)) h1(T)',
    ],
    ['• a\n  • b\n\n```\n• c\n```', 'ul(p(a) ul(p(b))) code:(• c)'],
    ['**Term**\n: Its meaning', 'p(strong(Term)⏎Its meaning)'],
    ['R&D &amp; `&amp;` &lt;b&gt; &#8364;5&nbsp;m &x;', 'p(R&D & code(&amp;) <b> €5\u00A0m &x;)'],
    ['[1]: https://a.io/x\n\n<b>d</b>\n===', 'p([1]: https://a.io/x) h1(<b>d</b>)'],
  ])('reads %j', (text, expected) => {
    expect(sketch(parseMarkdown(text))).toBe(expected);
  });

  it.each([
    ['\\*not italic\\* \\==x==', '*not italic* ==x=='],
    ['=={أحمر}a== =={teal}b== =={dark red}c==', 'red(a) yellow(b) yellow({dark red}c)'],
    ['== x==', '== x=='],
    ['==x ==', '==x =='],
    ['snake_case_name a*b*c 2*3*4 ~~d~~ ~5 or ~6', 'snake_case_name aem(b)c 2*3*4 del(d) ~5 or ~6'],
    ['***a*** **ب:**ج', 'em(strong(a)) strong(ب:)ج'],
    ['**a*', '*em(a)'],
    ['` ` ``a`b`` ```c', 'code( ) code(a`b) ```c'],
    ['[w](https://x.org/a_(b)) ![p](<http://y.io> "t")', '<https://x.org/a_(b)>(w) !<http://y.io>(p)'],
    [
      '[site](javascript:x) [m](mailto:a@b.c) [](http://x.io)',
      'site <mailto:a@b.c>(m) <http://x.io>(http://x.io)',
    ],
  ])('reads the inline text %j', (text, expected) => {
    expect(sketchRuns(parseInline(text))).toBe(expected);
  });

  it('takes any jumble of markers, and links only to the web and to mail', async () => {
    const pieces = [...'*_~=`[]()<>|#-\\\n\t a', '**', '](', '1. ', 'javascript:x', 'http://a', '```'];
    await fc.assert(
      fc.property(fc.string({ unit: fc.constantFrom(...pieces), maxLength: 60 }), (text) => {
        expect(JSON.stringify(parseMarkdown(text))).not.toMatch(/"href":"(?!http:\/\/)/);
        expect(
          linkify(text)
            .map((run) => run.text)
            .join(''),
        ).toBe(text);
      }),
    );
  });
});

it('gives plain text, directions and highlight colours', () => {
  expect(markdownToPlain('# T\n\n3) **a**\n   - b\n\n---\n\nx|y\n--|--\n1|2')).toBe(
    'T\n\n3. a\n  - b\n\nx\ty\n1\t2',
  );
  expect(markdownToMessage('- [a](http://x.io) [b@c.d](mailto:b@c.d)')).toBe('- a (http://x.io) b@c.d');
  expect(['123 مرحبا hello', 'hello مرحبا', '123', '\u200fChrome مغلق'].map(textDirection)).toEqual([
    'rtl',
    'ltr',
    'ltr',
    'rtl',
  ]);
  expect(inOneLine('Not found.\n\nلم يتغيّر شيء.\nTry again.')).toBe(
    'Not found. \u2068لم يتغيّر شيء.\u2069 Try again.',
  );
  expect(['Grey ', ''].map(highlightCss)).toEqual(['#DDDDDD', '#FFF176']);
  expect(highlightRgb('cyan').color.rgbColor).toEqual({ red: 0.663, green: 0.8, blue: 0.961 });
});

describe('answers', () => {
  it.each([
    ['(see https://a.io/x).', ['https://a.io/x']],
    ['تعذّر فتح \u2066https://a.io/\u2069', ['https://a.io/']],
    ['www.a.org, or docs.a.com/b?c=1.', ['https://www.a.org', 'https://docs.a.com/b?c=1']],
    ['README.md is at 2.0, says me@a.co', ['https://a.co']],
  ])('links %j', (text, addresses) => {
    expect(linkify(text).flatMap((run) => run.href ?? [])).toEqual(addresses);
  });
});
