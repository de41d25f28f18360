import { expect, it } from 'vitest';
import { findPart, readArchive } from '../../core/archive/read-zip.ts';
import { prepareDraft, type DocOptions } from './design/draft.ts';
import { likelyPages } from './design/fill.ts';
import { markdownToHtml } from './page/html.ts';
import { chartPictures } from './word/chart-pictures.ts';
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
    const text = Array.from(xml.matchAll(/<w:t(?: [^>]*)?>([^<]*)/g), ([, run]) => run).join('');
    return [value('pStyle'), value('numId'), text].filter(Boolean).join(' ');
  });
}

const bodyOf = (markdown: string, options?: DocOptions) =>
  /<main>([^]*)<\/main>/.exec(markdownToHtml(markdown, options))?.[1] ?? '';

it('begins a Word document with its title, its date and its contents', () => {
  const date = new Date(2025, 0, 5);
  const report = `# Draft\n\nA line.\n\n${chapters(4)}\n### Detail\n\n${LONG}`;
  expect(paragraphs(report, { title: 'Q3 <review>', date, kind: 'report' }).slice(0, 11)).toEqual([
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
  expect(paragraphs('A line.', { title: 'Launch', date })).toEqual(['Title Launch', 'Subtitle A line.']);
  expect(paragraphs('# Sam', { kind: 'letter', date })).toEqual(['Normal 5 January 2025', 'Heading3 Sam']);
  // The text has a date of its own, and the name of a letter's file is no part of it.
  expect(paragraphs('# Order\n\nI agree.\n\nDate: ____', { kind: 'letter', date })).toEqual([
    'Heading3 Order',
    'I agree.',
    'Date: ____',
  ]);
  const letter = (head: string) => paragraphs(`${head}\n\nDear Mr Smith,`, { title: 'Late rent' });
  expect(letter('May 2024')).toEqual(['May 2024', 'Heading3 Late rent', 'Dear Mr Smith,']);
  expect(letter('**The rent**')).toEqual(expect.not.arrayContaining(['Heading3 Late rent']));
  expect(paragraphs('# Sam', { kind: 'cv' })).toEqual(['Title Sam']);
  expect(paragraphs('')).toEqual(['']);
});

it.each([
  [
    'an address with the longest line',
    'Sam Lee, Linden Street 12, 1010 Vienna, second staircase, door 4\nPhone: 0660 123',
    1,
  ],
  [
    'no text that was broken to a width',
    `${'These words run on and on for some time. '.repeat(2)}\nAnd then they go on\nto here`,
    2,
  ],
  [
    'only the address, in a text that was broken to a width',
    `Mona Adel\n\n12 Nile Street\nCairo\n\n${`${'word '.repeat(14)}\n`.repeat(3)}end`,
    1,
  ],
])('keeps the line breaks of %s', (_, text, breaks) => {
  expect(bodyOf(text).match(/<br>/g)).toHaveLength(breaks);
  expect(wordParts(text)('document.xml').match(/<w:br\/>/g)).toHaveLength(breaks);
});

it('puts a letter in its order, with room to sign', () => {
  const letter =
    '# Notice\n\nHelen Marsh\n5 Acorn Close\n\nFitPoint\n\nDear Sir,\n\nI leave.\n\nYours faithfully,\n\nHelen Marsh';
  const room = 'Yours faithfully,';
  expect(paragraphs(letter, { date: new Date(2026, 0, 5) })).toEqual([
    'Helen Marsh5 Acorn Close',
    'FitPoint',
    'Normal 5 January 2026',
    'Heading3 Notice',
    'Dear Sir,',
    'I leave.',
    room,
    'Helen Marsh',
  ]);
  expect(bodyOf(letter)).toMatch(
    /FitPoint<\/p>\n<header.*Notice<\/h1><\/header>\n<p>Dear Sir.*faithfully,(?:<br>){3}<\/p>/s,
  );
  expect(bodyOf('Dear Ana,\n\nAll is well.\n\nLove,\nSam').match(/<br>/g)).toHaveLength(1);
});

it.each([
  [
    'To the post office\n\nI authorise my neighbour to collect my parcel.\n\nAnn Lee',
    'To the post office',
    3,
  ],
  [
    'سعادة العميد المحترم\n\nالسلام عليكم ورحمة الله،\n\nأرجو تأجيل الفصل الدراسي القادم.',
    'سعادة العميد المحترم',
    0,
  ],
  [
    'مدرسة الأمل\n\nالسيدة الأستاذة / نادية شوقي المحترمة\n\nتحية طيبة وبعد،\n\nأرجو الإذن بالغياب.',
    'مدرسة الأمل',
    0,
  ],
  ['الأستاذة الفاضلة نادية شوقي،\n\nتحية طيبة وبعد،\n\nأرجو الإذن بالغياب.', 'Ann Lee', 0],
  ['Szkoła nr 4\n\nCześć Olu,\n\nDziękuję za list.', 'Szkoła nr 4', 0],
])('puts the subject of a letter below its addresses: %j', (letter, above, breaks) => {
  const page = bodyOf(`# Request\n\nAnn Lee\n\n${letter}`, { kind: 'letter' });
  expect(page).toMatch(new RegExp(`${above}</p>\n<header`));
  expect(page.match(/<br>/g) ?? []).toHaveLength(breaks);
});

it.each([
  ['Robert Whitlock\n\nAnna Whitlock', 5],
  ['Robert Whitlock\nAnna Whitlock', 7],
  ['Robert Whitlock\n\nWhitlock Gardens', 3],
  ['Robert Whitlock\nGreen Acre', 4],
])('gives each who signs %j room of their own', (names, breaks) => {
  const letter = `Robert and Anna Whitlock\n\nGreen Acre\n\nDear Sir,\n\nWe leave.\n\nYours faithfully,\n\n${names}`;
  expect(bodyOf(letter).match(/<br>/g)).toHaveLength(breaks);
});

it('leaves room above lines to write and to sign on', () => {
  const page = bodyOf(
    'Name: _____\n\n_____\nAnn\n\n| Tenant | Owner |\n| --- | --- |\n| Sign: _____ | Ben |',
  );
  for (const room of ['<p class="write">', '<p class="sign">', '<tr class="write">'])
    expect(page).toContain(room);
});

it('gives each of several lines to write on room of its own, and keeps a row of them in one line', () => {
  const line = '_'.repeat(78);
  expect(bodyOf(`Why?\n${line}\n${line}\nAnn`).match(/<p[^>]*>/g)).toEqual([
    '<p>',
    '<p class="sign">',
    '<p class="sign">',
  ]);
  const rows = [`Name: ${line} Class: ${line} Date: ${line}`, `Place, date: ${line}   Signature: ${line}`];
  const widths = rows.map((row) =>
    Array.from(bodyOf(row).matchAll(/width: ([\d.]+)em/g), ([, width]) => Number(width)),
  );
  expect(widths.map((each) => each.length)).toEqual([3, 2]);
  for (const each of widths) expect(each.reduce((all, width) => all + width)).toBeLessThan(40);
});

it('keeps a number in groups whole, also at the end of a title and of a line', () => {
  const text = wordParts('# عيادة النور\n\nللحجز اتصل بنا على 0100 555 0172 اليوم')('document.xml');
  expect(text).toContain('0100\u202F555\u202F0172');
  for (const number of ['4419 0023', '+31 6 5550 0147', '+49 (0)30 555 0123'])
    expect(bodyOf(`Call or pay ${number}.`)).toContain(`<span class="number">${number}</span>`);
});

it('draws lines to write on, as long as they are written and no wider than the page', () => {
  const line = '_'.repeat(20);
  expect(bodyOf(`Name: ${line}`)).toContain('Name: <span class="line" style="width: 10em"></span>');
  expect(bodyOf('See my___file.txt')).toContain('my___file.txt');
  const stopsOf = (text: string) =>
    Array.from(wordParts(text)('document.xml').matchAll(/w:leader="underscore" w:pos="(\d+)"/g), ([, end]) =>
      Number(end),
    );
  const [short = 0, long, inItem] = stopsOf(
    `${line}\nAnn\n\n${line.repeat(9)}\n\n1. Why?\n\n   ${line.repeat(9)}`,
  );
  expect([long, inItem]).toEqual([9160, 9160]);
  expect(short).toBeLessThan(3000);
  const cells = stopsOf(`| Tenant | Owner |\n|---|---|\n| ${line.repeat(4)} | ${line.repeat(4)} |`);
  expect(cells).toEqual([4350, 4350]);
  expect(stopsOf('The rose is ____ than the leaf.')).toEqual([]);
  expect(bodyOf(`1. ${line}\n2. ${line}`)).toMatch(/^<ol><li[^>]*><span class="line"/);
  const form = `Name: ${line}${line}\nClass: ${line} Date: ${line.repeat(9)}`;
  const [name = 0, group = 0, day] = stopsOf(form);
  expect([name > group, day]).toEqual([true, 9160]);
  expect(paragraphs(form)).toEqual(['Name: ', 'Class:  Date: ']);
});

it.each([
  ['5 m<sup>2</sup> of H<sub>2</sub>O', '5 m<sup>2</sup> of H<sub>2</sub>O', 'w:val="superscript"'],
  ['<u>now</u> or <b>never</b>', '<u>now</u> or <strong>never</strong>', '<w:u w:val="single"/>'],
  ['the tag <u> alone', 'the tag &lt;u&gt; alone', '&lt;u&gt;'],
  ['$\\frac{3}{8} =$ ____', /<mfrac><mrow><mn>3<.* = <span class="line"/, '<m:f><m:num>'],
  ['$27\\,\\text{m}^2$', /<mn>27<.*<mtext>\u2009<.*<mtext>m</, '>\u2009</m:t>'],
  ['$2~\\text{zu viel}$', /<mtext>\u00A0<.*>zu\u00A0viel</, '>zu\u00A0viel<'],
  ['$\\mathrm{H_2O}$', /<msub>.*H.*<mn>2<.*<mtext>O</, '<m:sSub>'],
  ['$\\ce{2H2 -> H2O}$', /<mn>2<.*<msub>.*H.*→.*<msub>/, '<m:sSub>'],
  ['|  |\n| --- |\n|  |', /<div class="photo beside"/, '<w:tblpPr '],
  ['| 10 x 15 cm |\n|---|', /"photo" style="width: 284pt; height: 425pt"/, '<w:trHeight w:val="8500"'],
  ['| | |\n|---|---|', /<table class="form">.*<td>/, '<w:tr>'],
  ['$A = \\{1, 2\\}$', /<mo[^>]*>\{<.*<mo[^>]*>\}</, '>{<'],
  ['for $5 or 6$', 'for $5 or 6$', '$5 or 6$'],
])('reads %s', (written, page, word) => {
  expect(bodyOf(written)).toMatch(page instanceof RegExp ? page : `<p>${page}</p>`);
  expect(wordParts(written)('document.xml')).toContain(word);
});

it('takes a numbered line below a name for text, and one that is announced for a list', () => {
  expect(paragraphs('Ann Lee\n1. Chair\n\nDo this:\n1. Wait')).toEqual([
    'Ann Lee1. Chair',
    'Do this:',
    'ListNumber 2 Wait',
  ]);
  expect(paragraphs('We all meet on the\n3. of May in\nthe hall.\n\nAnn | 151 23\n---')).toEqual([
    'We all meet on the3. of May inthe hall.',
    'Ann | 151 23',
    '',
  ]);
});

it('keeps lines to write on with what they are the answer to', () => {
  const lines = '______\n\n______';
  const kept = wordParts(`1. Why?\n\n   ______\n\nHow?\n\n${lines}\n\nEnd.`)('document.xml').match(
    /<w:keepNext/g,
  );
  expect(kept).toHaveLength(3);
  const task = `## Task\n\nHow?\n\n${`${lines}\n\n`.repeat(4)}`;
  expect(likelyPages(prepareDraft(task.repeat(3), { kind: 'letter' }))[0]).toBe(3);
});

it('sets back a few words below the title, and no whole sentence', () => {
  const colourOf = (about: string) =>
    /Subtitle.*?<w:t/.exec(wordParts(`# Lease\n\n${about}\n\nEnd`)('document.xml'))?.[0].includes('w:color');
  expect(['For the flat', 'Ann Lee lets flat 7 to Ben.', 'سلّم المالك الشقة.'].map(colourOf)).toEqual([
    false,
    true,
    true,
  ]);
  expect(markdownToHtml('# Lease\n\nAnn lets it.')).toContain('subtitle" style="color: inherit"');
});

it('stands an English list below an Arabic heading at the right', () => {
  const cv = '## الشهادات\n\n- AWS Developer\n\n## اللغات\n\nالعربية والإنجليزية';
  expect(bodyOf(cv)).toContain('<ul>');
  expect(bodyOf(`${cv}\n\n## Skills\n\n- C++`)).toContain('<ul dir="ltr">');
});

it('begins each list and table of a notice in two languages on its own side', () => {
  const notice = '# Kita zu\n\nAm Freitag.\n\n- Notgruppe\n\n## الروضة مغلقة يوم الجمعة\n\n- مجموعة الطوارئ';
  expect(bodyOf(notice).match(/<ul[^>]*>/g)).toEqual(['<ul>', '<ul dir="rtl">']);
  const table = '| Deutsch | العربية |\n|---|---|\n| Essen mitgeben | يرجى إعطاء الطفل طعاماً |';
  expect(bodyOf(`# Kita zu\n\n${table}`)).toMatch(/<table>.*<th>Deutsch<.*<td class="end">/s);
});

it('runs as most of what it says, however many letters its examples have', () => {
  const examples = '1. A football is ____ than a tennis ball.\n2. The rose is ____ than the leaf.';
  const worksheet = `# المقارنة\n\nأكمل الجمل.\n\n## التمرين\n\n${examples}`;
  const greetings =
    '# Greetings\n\nRead them aloud.\n\n## For today\n\n- صباح الخير\n- مساء الخير والسرور لكم جميعا';
  expect([worksheet, greetings].map((text) => markdownToHtml(text).includes('lang="ar" dir="rtl"'))).toEqual([
    true,
    false,
  ]);
  // What is in the other language has its bar on its own side.
  expect(bodyOf(`${greetings}\n\n> [!TIP]\n> كرر التحية`)).toMatch(/<aside[^>]* dir="rtl"><div[^>]*>نصيحة</);
});

it('gives the numbers of a long list their room, which a printed page would cut off', () => {
  const list = (items: number) => bodyOf('1. Tea\n'.repeat(items));
  expect([9, 10].map((items) => list(items).includes('padding-inline-start'))).toEqual([false, true]);
});

it('draws boxes to tick alike within a table', () => {
  const guests = (boxes: string) => `| Guest | Came |\n|---|---|\n| Ann | ☐ |\n| The Lees | ${boxes} |`;
  expect(bodyOf(guests('☐')).match(/class="tick"/g)).toHaveLength(2);
  expect(bodyOf(guests('☐ ☐')).match(/class="(?:tick|box)"/g)).toEqual(Array(3).fill('class="box"'));
});

it('runs each line of a paragraph as its own words do', () => {
  const play = '**سلمى:** من هناك؟\n**Mr. Brown:** Good evening!\n**أم خليل:** ماذا يقول؟';
  expect(bodyOf(play)).toContain('<br><bdi dir="ltr"><strong>Mr. Brown:</strong> Good evening!</bdi><br>');
  expect(bodyOf('All with VAT.<br>الأسعار شاملة الضريبة.')).toMatch(/<p[^>]*>All with VAT.<\/p>\n<p[^>]*>ا/);
  expect(paragraphs(play)[0]).toContain('\u200EMr. Brown: Good evening!\u200E');
});

it('names a callout in the language of its document', () => {
  const text = 'Das ist eine Überraschung für dich und mich.\n\n> [!IMPORTANT]\n> Nicht verraten!';
  expect(bodyOf(text)).toContain('>Wichtig</div>');
  expect(paragraphs(text)).toContain('Callout Wichtig');
});

it('lays out each page of a notice as a paper of its own', () => {
  const page = (name: string) => `# ${name}\n\nswam 50 metres.\n\n__________\nGlenda Prowse, coach`;
  const both = [page('Zofia'), page('Finn')].join('\n\n\\newpage\n\n');
  const html = markdownToHtml(both, { kind: 'notice', frame: true });
  expect(html).toContain('class="notice theme-classic framed"');
  expect(
    html.match(/<section class="sheet centred"[^>]*>\s*<header class="titleblock"><h1>\w+/g),
  ).toHaveLength(2);
  const word = wordParts(both, { kind: 'notice', frame: true })('document.xml');
  expect(word.match(/<w:pStyle w:val="Title"/g)).toHaveLength(2);
  expect(word).toMatch(/<w:pgBorders .*<w:vAlign w:val="center"\/>/);
  expect(word).not.toContain('<w:footerReference');
});

it.each([
  '| Cat 123 | Cat 123 | Cat 123 |\n|---|---|---|',
  '| | | |\n|---|---|---|\n| Cat 123 | Cat 123 | Cat 123 |',
])('makes strips to tear off of a cell that is repeated: %s', (table) => {
  const poster = `# Lost cat\n\n| |\n|---|\n\nHe is shy.\n\n${table}`;
  const html = markdownToHtml(poster, { kind: 'notice' });
  expect(html.match(/<div class="strips"[^>]*>.*?<\/div><\/div>/s)?.[0].match(/Cat 123/g)).toHaveLength(3);
  expect(html).toContain('<div class="photo" ');
  expect(
    wordParts(poster, { kind: 'notice' })('document.xml').match(/<w:textDirection w:val="btLr"/g),
  ).toHaveLength(3);
});

it('writes a long text smaller where its strip has no room for more lines', () => {
  const typeOn = (text: string, strips: number) => {
    const html = bodyOf(`|${`${text}|`.repeat(strips)}\n|${'--|'.repeat(strips)}`, { kind: 'notice' });
    return Number(/class="strips" style="font-size: ([\d.]+)pt"/.exec(html)?.[1]);
  };
  const text = 'Lawn care Sam 0660 123 4567';
  expect([typeOn('Cat 123', 8), typeOn(text, 8)]).toEqual([13, 13]);
  expect(typeOn(text, 14)).toBeLessThan(13);
  expect(typeOn('samantha.miller@example.com', 8)).toBeLessThan(9);
});

it('takes the first row of a form for one of its rows', () => {
  expect(bodyOf('| Name | |\n|---|---|\n| Born | |')).toMatch(/<table class="form">(?!.*<th).*Name.*Born/s);
  expect(bodyOf('| Name | Signature |\n|---|---|\n| Ann | |')).toContain('<th');
});

it('keeps a short table whole, below what leads into it', () => {
  const table = '| Item | Sum |\n|---|---|\n| Water | 5 |\n| Skip | 6 |';
  const kept = Array.from(
    wordParts(`Raf reported:\n\n${table}`)('document.xml').matchAll(/<w:p>.*?<\/w:p>/g),
  );
  expect(kept.slice(0, 7).map(([xml]) => xml.includes('<w:keepNext/>'))).toEqual([
    ...Array.from({ length: 5 }, () => true),
    false,
    false,
  ]);
});

it.each(['07700 900538', '+44 7700900538', '12 34 56 78'])('keeps the number %s in one line', (number) => {
  expect(bodyOf(`Ring ${number} in 2027 30 times`)).toBe(
    `<p>Ring <span class="number">${number}</span> in 2027 30 times</p>`,
  );
});

it('sets a box to tick apart from the words before it', () => {
  expect(bodyOf('Photos? ☐ Yes ☐ No')).toContain('Photos?\u2003<span class="box">☐</span>\u00A0Yes\u2003');
});

it('turns what is neither a name nor a number in an Arabic line in Word', () => {
  const xml = wordParts('اللغة: جيدة (IELTS 6.5)\n\n١/٢ + 1,250 =')('document.xml');
  const runs = Array.from(xml.matchAll(/<w:r>(.*?)<w:t[^>]*>([^<]*)/g));
  expect(runs.filter(([, look]) => look?.includes('<w:rtl/>')).map(([, , text]) => text)).toEqual([
    'اللغة: جيدة (',
    ')',
    ' + ',
    ' =',
  ]);
});

it('begins a new page, and leaves lines to write on', () => {
  const form =
    'a\n\n<div style="page-break-after: always"></div>\n\n| Room | Walls |\n|---|---|\n| Hall | |\n\n________    ________\nTenant      Landlord';
  expect(bodyOf(form)).toMatch(
    /<div class="new-page">.*<table class="form">.*<table class="bare">.*Landlord/s,
  );
  const word = wordParts(form)('document.xml');
  expect(word).toContain('<w:br w:type="page"/>');
  expect(word.match(/<w:insideV w:val="\w+"/g)).toEqual([
    '<w:insideV w:val="single"',
    '<w:insideV w:val="nil"',
  ]);
});

it('shows the name of a Word document as its title only where that is asked for', () => {
  const titled = (titlePage: boolean) => paragraphs('Buy milk.', { name: 'Shopping', titlePage })[0];
  expect([titled(true), titled(false)]).toEqual(['Title Shopping', 'Buy milk.']);
});

it('gives each numbered list its own count', () => {
  const lists = '1. a\n2. b\n\nText\n\n1. c\n\n1. d\n\nText\n\n7. e\n8. e\n- [x] f\n\n21. May';
  expect(paragraphs(lists)).toEqual([
    'ListNumber 2 a',
    'ListNumber 2 b',
    'Text',
    'ListNumber 3 c',
    'ListNumber 3 d',
    'Text',
    'ListNumber 4 e',
    'ListNumber 4 e',
    'ListBullet ☑  f',
    '21. May',
  ]);
  expect(wordParts(lists)('numbering.xml')).toContain(
    '<w:num w:numId="4"><w:abstractNumId w:val="2"/><w:lvlOverride w:ilvl="0"><w:startOverride w:val="7"/>',
  );
  expect(bodyOf(lists).match(/<ol[^>]*>/g)).toEqual(['<ol>', '<ol>', '<ol start="7">']);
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

it('keeps code, lists and tables in the step that they belong to', () => {
  const steps = '1. a\n\n   ```sh title="x"\n   b\n   ```\n   - c\n\n   | d |\n   |---|\n2. e\n\n## f';
  expect(paragraphs(steps)).toEqual([
    'ListNumber 2 a',
    'QuilletBlock b',
    'ListNumber 1 c',
    'DorvaneTableCell d',
    '',
    'ListNumber 2 e',
    'Heading2 f',
  ]);
  expect(
    bodyOf(steps)
      .replace(/<table.*/, '<table>')
      .split('\n'),
  ).toEqual([
    '<ol><li>a',
    '<pre dir="ltr"><code>b</code></pre>',
    '<ul><li>c</li></ul>',
    '<table>',
    '<li>e</li></ol>',
    '<h2 id="s0-f">f</h2>',
  ]);
});

it('sets figures to the right of their cells, and at the end what the writer set there', () => {
  const bill = '| v | a | b |\n|---|--:|---|\n| 4.1.0 | Total | $4 |';
  const sides = ['', 'end', 'num'];
  expect(Array.from(bodyOf(bill).matchAll(/<t[dh](?: class="(\w+)")?>/g), ([, side = '']) => side)).toEqual([
    ...sides,
    ...sides,
  ]);
  expect(wordParts(bill)('document.xml').match(/<w:jc w:val="right"/g)).toHaveLength(4);
  // There, the right is where a line begins.
  const arabic = '| البند | المبلغ |\n|---|--:|\n| دهان | 7,700 |\n| باب | 55 |';
  expect(wordParts(arabic)('document.xml')).not.toContain('<w:jc');
  expect(markdownToHtml(arabic)).toMatch(/td\.num \{ text-align: right;.*<td class="num">55</s);
});

it('opens in Word as a file of today, with every look that it names', () => {
  const part = wordParts('# A\n\n> B\n\n| `c` | [d](https://d.example) |\n|---|---|\n| 1 | 2 |');
  expect(part('settings.xml')).toMatch(/w:name="compatibilityMode"[^>]* w:val="15"/);
  expect(part('_rels/document.xml.rels')).toContain('Target="settings.xml"');
  const named = part('document.xml').matchAll(/<w:(?:p|r|tbl)Style w:val="(\w+)"/g);
  for (const [, name] of named) expect(part('styles.xml')).toContain(`w:styleId="${name}"`);
  expect(wordParts('a\n\n\\newpage\n\nb')('footer1.xml')).toMatch(/ NUMPAGES .*<w:t [^>]*>2</);
});

it('keeps every cell of a table, and turns the page for a wide one', () => {
  const cells = paragraphs('| a | b |\n|---|---|\n| 1 | x | y |\n| 2 |');
  expect(cells.map((cell) => cell.replace('DorvaneTableCell', '').trim()).join()).toBe('a,b,,1,x,y,2,,,');
  const year = ['Category', ...Array.from({ length: 13 }, () => '12,350')].join('|');
  const wide = `|${year}|\n${'|--'.repeat(14)}|\n|${year}|`;
  expect(wordParts(wide)('document.xml')).toContain('w:orient="landscape"');
  expect(markdownToHtml(wide)).toContain('size: 297mm 210mm');
  expect(markdownToHtml('Hello', { paper: 'A5' })).toContain('size: 148mm 210mm');
  expect(wordParts('Hello', { paper: 'A5' })('document.xml')).toContain('w:w="8391" w:h="11906"');
});

it('sets a column in the middle where its writer did', () => {
  const table = '| No | Who |\n| :-: | --- |\n| 1 | Anna |';
  expect(bodyOf(table)).toContain('<td class="middle">1</td><td>Anna</td>');
  expect(wordParts(table)('document.xml').match(/<w:jc w:val="\w+"/g)).toEqual(
    Array(2).fill('<w:jc w:val="center"'),
  );
});

it('draws every figure of a chart, and says what is none', () => {
  const chart = (type: string, ...lines: string[]) =>
    ['```Chart', `type: ${type}`, 'title: T<', ...lines, '```'].join('\n');
  const drawn = (text: string) =>
    Array.from(bodyOf(text).matchAll(/<text[^>]*>([^<]*)/g), ([, shown]) => shown);
  expect(drawn(chart('column', '2023: $1.2M', '2024: -$900k'))).toEqual(['$1.2M', '2023', '-$900k', '2024']);
  expect(drawn(chart('line', '09:00: 12', 'Week 1: 8:45'))).toEqual(['12', '09:00', '8:45', 'Week 1']);
  const line = bodyOf(chart('line', 'a: 100', 'b: 50', 'c: 100'));
  const base = Number(/<line .*?y1="([\d.]+)"/.exec(line)?.[1]);
  const points = Array.from(line.matchAll(/cy="([\d.]+)"/g), ([, y]) => base - Number(y));
  expect(points).toEqual([190, 95, 190]);
  // The line rises on both sides of the number in its valley.
  const valley = Number(/ y="([\d.]+)"[^>]*>50</.exec(line)?.[1]);
  expect(base - valley).toBeGreaterThan(95 + 8);
  const eight = Array.from({ length: 8 }, (_, at) => `L${at}: ${at + 1}`);
  expect(drawn(chart('pie', ...eight))).toHaveLength(8);
  expect(
    drawn(chart('pie', 'Food: 148500', 'Care: 52800', 'School: 41500', 'Coats: 36200', 'Office: 21000')),
  ).toEqual([
    'Food — 148,500 (49%)',
    'Care — 52,800 (18%)',
    'School — 41,500 (14%)',
    'Coats — 36,200 (12%)',
    'Office — 21,000 (7%)',
  ]);
  const arabic = bodyOf(`مبيعاتنا\n\n${chart('column', 'الأول: 5', 'الثاني: 7')}`);
  const [first = 0, second = 0] = Array.from(arabic.matchAll(/<text x="([\d.]+)"[^>]*>\d/g), ([, x]) =>
    Number(x),
  );
  expect(first).toBeGreaterThan(second);
  // What is owed is no part of a whole.
  expect(bodyOf(chart('pie', 'unit: $', 'Savings: 10', 'Debt: -5', 'Source: the bank'))).toMatch(
    /<rect.*>\$10<.*>-\$5<.*<p>Source: the bank<\/p>/,
  );
  expect(drawn(chart('bar', ...Array.from({ length: 30 }, (_, at) => `${at}: 5`)))).toHaveLength(60);
  const german = '# Was die Anlage der Firma bringt\n\n';
  expect(drawn(german + chart('bar', 'unit: €', 'Mai: 1071.55', 'Juni: 169.4'))).toEqual([
    'Mai',
    '1.071,55\u00A0€',
    'Juni',
    '169,40\u00A0€',
  ]);
  expect(bodyOf('```chart\nnothing\n```')).toBe('<pre dir="ltr"><code>nothing</code></pre>');
});

it('puts a chart into Word as a picture that says its values', async () => {
  const text = '- ```chart\n  title: مبيعات\n  القاهرة: 10\n  الجيزة: 5\n  ```';
  const pictures = await chartPictures(prepareDraft(text, {}));
  const parts = wordParts(text, { pictures });
  expect(parts('document.xml')).toMatch(/<w:drawing>.*descr="القاهرة: 10; الجيزة: 5"/);
  expect(Object.values(pictures)).toMatchObject([{ type: 'png', width: 1920 }]);
});

it('raises the mark of a footnote, which is no source', () => {
  const text = '# Rent\n\n- Up by 3%[^1], see [1]\n\n[^1]: By mail.\n[^b]: By phone. `[^c]`';
  expect(bodyOf(text)).toMatch(
    /3%<sup>1<\/sup>, see \[1\]<[^]*<p><sup>1<\/sup> By mail\.<\/p>\s*<p><sup>b<\/sup> By phone\. <code[^>]*>\[\^c\]</,
  );
});

it('counts the items of a list in the digits of its text', () => {
  const lists = ['1. ٣ أقلام', '١. أقلام\n٢. كتب[^1]', '1. 3 أقلام', '1. أقلام'];
  expect(lists.map((list) => bodyOf(list).includes('arabic-indic'))).toEqual([true, true, false, false]);
  // Word goes on counting by itself.
  expect(paragraphs('1. ٣ أقلام')).toEqual(['ListNumber 2 ٣ أقلام']);
});

it('shows the pictures that it is given, and the words of others', () => {
  const pictures = {
    'a.png': { bytes: Buffer.from('png'), type: 'png', width: 2000, height: 1000 },
  } as const;
  const text = '![A](a.png) ![B](b.png)';
  expect(bodyOf(text, { pictures })).toBe(
    '<p><img src="data:image/png;base64,cG5n" alt="A" style="width: 459pt"> <em>B</em></p>',
  );
  const widthOf = (picture: string) => /width: ([\d.]+)pt/.exec(bodyOf(picture, { pictures }))?.[1];
  // A logo, and pictures whose size the writer gives.
  expect(
    ['![Our logo](a.png)', '<img src="a.png" width="200">', '![A](a.png){width=50%}'].map(widthOf),
  ).toEqual(['112', '150', '229.5']);
  const named = { pictures: { 'My photos/yard (1).png': pictures['a.png'] } };
  for (const end of [')', ' "The yard")', '){width=50%}'])
    expect(bodyOf(`![A](My photos/yard (1).png${end} b`, named)).toMatch(/^<p><img [^>]*> b<\/p>$/);
  const square = { pictures: { 'a.png': { ...pictures['a.png'], width: 2000, height: 2000 } } };
  const figure = '![A](a.png)\n*The yard*';
  expect(bodyOf(figure, square)).toMatch(/^<p class="figure">.*width: 240pt/);
  expect(wordParts(`Text\n\n${figure}`, square)('document.xml')).toContain('<w:jc w:val="center"/>');
  const word = wordParts(text, { pictures });
  expect(word('media/picture1.png')).toBe('png');
  expect(word('_rels/document.xml.rels')).toContain('Target="media/picture1.png"');
  expect(word('document.xml')).toMatch(/r:embed="rIdPicture1".*<w:i\/>.*B/);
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
    'اتصل على \u200E+20\u202F100\u202F123\u202F4567\u200E',
    'All is well.',
    'QuilletBlock ./run.sh',
  ]);
  expect(wordParts(text)('document.xml')).not.toMatch(/"QuilletBlock"\/><w:bidi\/>/);
  expect(bodyOf(text)).toContain('<bdi dir="ltr"><span class="number">+20 100 123 4567</span></bdi>');
  expect(bodyOf(text)).toContain('<p dir="ltr">All is well.</p>');
  const list =
    '# تقرير عن العمل\n\n- نستخدم C++ و .NET.\n- Please fill a few bottles.\n\n| اللغة |\n|---|\n| C++ |';
  const page = bodyOf(list);
  expect(page).toContain('نستخدم <bdi dir="ltr">C++</bdi> و <bdi dir="ltr">.NET</bdi>.</li>');
  expect(page).toContain('<li><bdi dir="ltr">Please fill a few bottles.</bdi></li>');
  expect(page).toContain('<td><bdi dir="ltr">C++</bdi></td>');
  expect(paragraphs(list).slice(1)).toEqual([
    'ListBullet 1 نستخدم C++\u200E و \u200E.NET.',
    'ListBullet 1 \u200EPlease fill a few bottles.\u200E',
    'DorvaneTableCell اللغة',
    'DorvaneTableCell C++',
    '',
  ]);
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
  // Taller lines must not push the last ones onto another page.
  const lineOf = (written: string) => /w:line="(\d+)"/.exec(wordParts(written)('styles.xml'))?.[1];
  const paragraph = `${'نص قصير في هذه الفقرة. '.repeat(8)}\n\n`;
  expect([text, paragraph.repeat(8), paragraph.repeat(12)].map(lineOf)).toEqual(['320', '320', '288']);
});

it('shows where to cut between slips that are alike, and between no other parts', () => {
  const slip = (text: string, line = '____________') => `## Receipt\n\n${text}\n\nSigned: ${line}`;
  const isCut = (...parts: string[]) => {
    const text = `# Rent\n\n${parts.join('\n\n---\n\n')}`;
    return [bodyOf(text).includes('<hr class="cut">'), wordParts(text)('document.xml').includes('"dashed"')];
  };
  expect(isCut(slip('For **May**.'), slip('For **June**.'))).toEqual([true, true]);
  expect(isCut(slip('For May.', 'Ann'), slip('For June.', 'Ann'))).toEqual([false, false]);
  expect(isCut(slip('I agree.'), slip('أوافق على ذلك.'))).toEqual([false, false]);
});
