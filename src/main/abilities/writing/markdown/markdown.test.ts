import { describe, expect, it } from 'vitest';
import { parseMarkdown, titleOf } from './blocks.ts';
import { parseInline, plainText } from './inline.ts';

/** Each block in a few characters. */
function outline(text: string): string[] {
  return parseMarkdown(text).map((block) => {
    switch (block.kind) {
      case 'heading':
        return `h${block.level} ${block.text}`;
      case 'paragraph':
        return block.text;
      case 'quote':
        return `> ${block.text}`;
      case 'rule':
        return '---';
      case 'code':
        return `\`${block.language}\` ${JSON.stringify(block.text)}`;
      case 'table':
        return [block.header, ...block.rows].map((row) => row.join('/')).join(' ');
      case 'list':
        return `${block.ordered ? block.start : '-'}: ${block.items.map(({ depth, text }) => `${depth}${text}`).join(', ')}`;
    }
  });
}

describe('blocks', () => {
  it.each<[string, string[]]>([
    ['Title\r\n=\r\n#No\n  # No\n####### No', ['h1 Title', '#No # No ####### No']],
    ['one\ntwo\n---\nthree\nfour\n===', ['one two', '---', 'three four ===']],
    ['text\n# A #\n* * *\n***', ['text', 'h1 A #', '-: 0* *', '---']],
    ['Mona  \nCairo\\\nEgypt\nhere', ['Mona\nCairo\nEgypt here']],
    ['It lies in D:\\\n\nThere', ['It lies in D:\\', 'There']],
    ['- one\n  still one\n- two\n\n- three', ['-: 0one still one, 0two', '-: 0three']],
    ['1. step\n   - detail\n   2) b\n        9. c', ['1: 0step - detail, 1b, 4c']],
    ['4. a\n5. b\n\n1. c\n\nText\n\n1. d', ['4: 0a, 0b', '6: 0c', 'Text', '1: 0d']],
    ['| a | b |\n|---|:--:|\n| 1 | x \\| y |\n|2|', ['a/b 1/x | y 2']],
    ['a | b\n--- | ---', ['a | b --- | ---']],
    [' ~~~ js\n a\n\n```\n~~~x\nb', ['`js` " a\\n\\n```"', 'b']],
    ['```\nnever closed', ['`` "never closed"']],
    ['> [!NOTE]\n>Check the dates.\nafter', ['> [!NOTE] Check the dates.', 'after']],
    ['', []],
  ])('%j', (text, expected) => expect(outline(text)).toEqual(expected));

  it('take the first heading for the title, unless text stands before it', () => {
    const titles = ['---\n# A', 'text\n# A', '## A', ''].map((text) => titleOf(parseMarkdown(text)));
    expect(titles).toEqual(['A', undefined, undefined, undefined]);
  });
});

describe('inline marks', () => {
  it.each([
    ['_start_ of a_b_c * a* \\*no\\*', [{ text: 'start', italic: true }, { text: ' of a_b_c * a* *no*' }]],
    [
      '**a [b](c "t")** `**`',
      [
        { text: 'a ', bold: true },
        { text: 'b', bold: true, href: 'c' },
        { text: ' ' },
        { text: '**', code: true },
      ],
    ],
    [
      '=={red}**x** y== == not ==',
      [{ text: 'x', bold: true, highlight: 'red' }, { text: ' y', highlight: 'red' }, { text: ' == not ==' }],
    ],
    [
      '[](to) ![](pic.png) ``a`b``',
      [
        { text: 'to', href: 'to' },
        { text: ' ' },
        { text: 'image', italic: true },
        { text: ' ' },
        { text: 'a`b', code: true },
      ],
    ],
    [
      '[run](javascript:alert(1)) [go](JAVA\u0001script:x)',
      [{ text: 'run' }, { text: ') ' }, { text: 'go' }],
    ],
  ])('%s', (text, spans) => expect(parseInline(text)).toEqual(spans));

  it('leave the plain text', () => expect(plainText('# **a** [b](c) `d`')).toBe('# a b d'));
});
