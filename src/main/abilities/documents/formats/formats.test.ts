import { expect, it } from 'vitest';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { readArchive } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { docxWithTabs, fromDocx } from './office.ts';
import { readableHtml } from './readable-page.ts';
import { READERS } from './readers.ts';
import { fromRtf } from './rtf.ts';
import { fromEpub, fromHtml } from './web-page.ts';
import { fillCellInDocx, swapCellsInDocx } from './word-cells.ts';
import { replaceInDocx } from './word-edit.ts';
import { tablesIn } from './word-places.ts';
import { appendToDocx } from './word-append.ts';
import { removeFromDocx } from './word-remove.ts';
import { missingInContents } from './word-references.ts';
import { addRowsToDocx } from './word-rows.ts';
import { settleInDocx } from './word-suggestions.ts';
import { fromXlsx } from './workbook.ts';
import { decodeEntities, elementsOf, textOfAll } from './xml.ts';

const zip = (parts: Record<string, string>) =>
  writeArchive(Object.entries(parts).map(([name, text]) => ({ name, data: Buffer.from(text) })));

it('names sheets by the relationships, and keeps cells in their columns', () => {
  const workbook = zip({
    'xl/workbook.xml':
      '<sheets><sheet name="Moved &amp; first" r:id="b"/><sheet name="Second" r:id="a"/></sheets>',
    'xl/_rels/workbook.xml.rels':
      '<Relationship Id="a" Target="worksheets/sheet1.xml"/><Relationship Target="/xl/worksheets/sheet2.xml" Id="b"/>',
    'xl/sharedStrings.xml': '<si><r><t>a|</t></r><r><t>b\nc</t></r></si>',
    'xl/worksheets/sheet1.xml':
      '<row><c r="A2" s="1"/><c r="B2" t="s"><v>0</v></c><c r="D2"><f>1+1</f><v>2</v></c></row>',
    'xl/worksheets/sheet2.xml': '<row/>',
  });
  expect(fromXlsx(workbook).text).toBe(
    '## Second\n| | a\\|b c | | 2 |\n| --- | --- | --- | --- |\n## Moved & first\n(empty)',
  );
  const asExcelWrites = ['19.989999999999998', '5.0000000000000003E-2', '4111111111111111', '0'].map(
    (written) => `<c><v>${written}</v></c>`,
  );
  const prices = zip({ 'xl/worksheets/sheet1.xml': `<row>${asExcelWrites.join('')}</row>` });
  expect(fromXlsx(prices).text).toContain('| 19.99 | 0.05 | 4111111111111111 | 0 |');
  const vast = zip({ 'xl/worksheets/sheet1.xml': '<row><c r="XFD1"><v>1</v></c></row>'.repeat(2000) });
  expect(() => fromXlsx(vast)).toThrow('too many cells');
});

it('reads Word paragraphs with their marks, breaks and text boxes, but not deleted text', () => {
  const styled = (style: string, content: string) =>
    `<w:p><w:pPr><w:pStyle w:val="${style}"/><w:tab w:pos="1"/></w:pPr>${content}</w:p>`;
  const xml =
    styled('Heading9', '<w:t>Deep</w:t>') +
    styled(
      'ListBullet2',
      '<w:t>a</w:t><w:tab/><w:t>b</w:t><w:delText>gone</w:delText><w:br w:type="page"/>',
    ) +
    '<w:p/><w:p><w:t>around </w:t><w:p><w:t>box</w:t></w:p><w:t>it</w:t></w:p>';
  expect(fromDocx(zip({ 'word/document.xml': xml })).text).toBe('###### Deep\n- a b\n\naround it\nbox');
  const box = '<w:p><w:t>box</w:t></w:p>';
  const twice = `<mc:Choice>${box}</mc:Choice><mc:Fallback>${box}</mc:Fallback>`;
  expect(fromDocx(zip({ 'word/document.xml': `<w:p><w:t>around</w:t>${twice}</w:p>` })).text).toBe(
    'around\nbox',
  );
});

it.each([
  [
    'docx',
    'word/document.xml',
    ['w:tbl', 'w:tr', 'w:tc'],
    (text: string) => `<w:p>${text && `<w:t>${text}</w:t>`}</w:p>`,
  ],
  [
    'pptx',
    'ppt/slides/slide1.xml',
    ['a:tbl', 'a:tr', 'a:tc'],
    (text: string) => `<a:p>${text && `<a:t>${text}</a:t>`}</a:p>`,
  ],
  [
    'odt',
    'content.xml',
    ['table:table', 'table:table-row', 'table:table-cell'],
    (text: string) => text && `<text:p>${text}</text:p>`,
  ],
] as const)('keeps the cells of a table in their columns (%s)', (kind, part, [table, row, cell], line) => {
  const tableOf = (...rows: string[][]) =>
    `<${table}>${rows.map((cells) => `<${row}>${cells.map((text) => `<${cell}>${text}</${cell}>`).join('')}</${row}>`).join('')}</${table}>`;
  const read = (xml: string) =>
    READERS.get(kind)?.(zip({ [part]: xml }), kind).text.replace('## Slide 1\n', '');
  const rows = [
    ['Item', 'Qty', 'Price'],
    ['Lamp', '', '35|40'],
  ];
  const grid = tableOf(...rows.map((cells) => cells.map(line)));
  expect(read(grid + line('Thanks'))).toBe(
    '| Item | Qty | Price |\n| --- | --- | --- |\n| Lamp | | 35\\|40 |\n\nThanks',
  );
  // What is only set in columns is read as a text, and so is what stands below each other.
  const lines = ['Jobs', 'a', 'b', 'c', 'd', 'e'];
  expect(read(tableOf([line('Ana'), lines.map(line).join('')], [line('x'), line('y')]))).toBe(
    ['Ana', ...lines, 'x', 'y'].join('\n'),
  );
  expect(read(tableOf([line('One')], [line('Two')]))).toBe('One\nTwo');
  const shifts = tableOf([line('Early'), line('Sara')], [line('Late'), line('Omar') + line('Ali')]);
  expect(read(shifts)).toContain('| Late | Omar; Ali |');
});

it('reads the sheets of an OpenDocument workbook by their names, with what is written once for several cells', () => {
  const cell = (text: string, more = '') =>
    `<table:table-cell ${more}><text:p>${text}</text:p></table:table-cell>`;
  const end = '<table:table-cell table:number-columns-repeated="16380"/>';
  const rows = [cell('Rent') + cell('900', 'table:number-columns-repeated="2"'), cell('Food') + cell('310')];
  const xml = `<table:table table:name="2026">${rows.map((row) => `<table:table-row>${row}${end}</table:table-row>`).join('')}</table:table>`;
  expect(READERS.get('ods')?.(zip({ 'content.xml': xml }), 'ods').text).toBe(
    '## 2026\n\n| Rent | 900 | 900 |\n| --- | --- | --- |\n| Food | 310 | |',
  );
});

it('reads an OpenDocument text as it stands, with its comments, and without what was deleted', () => {
  const comment =
    '<office:annotation><dc:creator>Lina</dc:creator><dc:date>2026-02-01</dc:date><text:p>Why?</text:p></office:annotation>';
  const note =
    '<text:note><text:note-citation>1</text:note-citation><text:note-body><text:p>Lane.</text:p></text:note-body></text:note>';
  const xml = `<text:tracked-changes><text:p>Gone</text:p></text:tracked-changes><text:p>${comment}Built in 1350${note}.</text:p>`;
  expect(READERS.get('odt')?.(zip({ 'content.xml': xml }), 'odt').text).toBe('Built in 1350.\nWhy?\nLane.');
});

it('reads slides in the order in which they are shown', () => {
  const slide = (text: string) => `<a:p><a:t>${text}</a:t></a:p>`;
  const parts = { 'ppt/slides/slide1.xml': slide('End'), 'ppt/slides/slide2.xml': slide('Start') };
  const order = {
    'ppt/presentation.xml': '<p:sldId id="257" r:id="rId3"/><p:sldId id="256" r:id="rId2"/>',
    'ppt/_rels/presentation.xml.rels':
      '<Relationship Id="rId2" Target="slides/slide1.xml"/><Relationship Id="rId3" Target="slides/slide2.xml"/>',
  };
  const read = (deck: Record<string, string>) => READERS.get('pptx')?.(zip(deck), 'pptx').text;
  expect(read({ ...parts, ...order })).toBe('## Slide 1\nStart\n## Slide 2\nEnd');
  expect(read(parts)).toBe('## Slide 1\nEnd\n## Slide 2\nStart');
});

it('names a picture and a chart where a Word document shows them, but not to a listener', () => {
  const report = zip({
    'word/document.xml':
      '<w:p><w:t>Sales</w:t><w:drawing><a:blip r:embed="rId4"/></w:drawing></w:p><w:p><w:drawing><c:chart r:id="rId5"/></w:drawing></w:p><w:p><w:t>End</w:t></w:p>',
    'word/_rels/document.xml.rels':
      '<Relationship Id="rId4" Target="media/image1.png"/><Relationship Id="rId5" Target="charts/chart1.xml"/>',
  });
  expect(fromDocx(report).text).toBe(
    'Sales\n(Picture: word/media/image1.png)\n\n(Picture: word/charts/chart1.xml)\nEnd',
  );
  expect(fromDocx(report, true).text).toBe('Sales\n\nEnd');
});

it('tells where a link leads whose text does not say so', () => {
  const link = (id: string, text: string) => `<w:hyperlink r:id="${id}"><w:t>${text}</w:t></w:hyperlink>`;
  const invitation = zip({
    'word/document.xml': `<w:p><w:t>Join </w:t>${link('rId1', 'here')}</w:p><w:p>${link('rId2', 'www.example.com')}</w:p><w:p>${link('rId3', 'sara@example.com')}<w:hyperlink w:anchor="_Toc1"><w:t> Rent</w:t></w:hyperlink></w:p>`,
    'word/_rels/document.xml.rels':
      '<Relationship Id="rId1" Target="https://meet.example.com/a?b=1&amp;c=2" TargetMode="External"/><Relationship Id="rId2" Target="http://www.example.com/" TargetMode="External"/><Relationship Id="rId3" Target="mailto:sara@example.com" TargetMode="External"/>',
  });
  expect(fromDocx(invitation).text).toBe(
    'Join here\n(Link: https://meet.example.com/a?b=1&c=2)\nwww.example.com\nsara@example.com Rent',
  );
  expect(fromDocx(invitation, true).text).toBe('Join here\nwww.example.com\nsara@example.com Rent');
});

it('reads the numbers that Word writes by itself, and notes behind their paragraph', () => {
  const levels = ['%1.', '%1.%2', '(%3)'].map((text, level) => {
    const format = level === 2 ? 'lowerLetter' : 'decimal';
    return `<w:lvl w:ilvl="${level}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/></w:lvl>`;
  });
  const kind = `<w:abstractNum w:abstractNumId="7">${levels.join('')}</w:abstractNum>`;
  const restart = '<w:lvlOverride w:ilvl="0"><w:startOverride w:val="1"/></w:lvlOverride>';
  const lists = ['', restart].map(
    (more, at) => `<w:num w:numId="${at + 1}"><w:abstractNumId w:val="7"/>${more}</w:num>`,
  );
  const clause = (text: string, level: number, list = 1) =>
    `<w:p><w:pPr><w:numPr><w:ilvl w:val="${level}"/><w:numId w:val="${list}"/></w:numPr></w:pPr><w:t>${text}</w:t></w:p>`;
  const heading = '<w:p><w:pPr><w:pStyle w:val="Heading2"/></w:pPr><w:t>Term</w:t></w:p>';
  const contract = zip({
    'word/numbering.xml': kind + lists.join(''),
    'word/styles.xml':
      '<w:style w:styleId="Clause"><w:numPr><w:ilvl w:val="0"/><w:numId w:val="1"/></w:numPr></w:style><w:style w:styleId="Heading2"><w:basedOn w:val="Clause"/></w:style>',
    'word/footnotes.xml': '<w:footnote w:id="2"><w:p><w:t>In cash.</w:t></w:p></w:footnote>',
    'word/document.xml': [
      clause('Rent', 0),
      clause('Due monthly<w:footnoteReference w:id="2"/>', 1).replace('<w:footnote', '</w:t><w:footnote'),
      clause('by hand', 2),
      clause('by post', 2),
      heading,
      clause('Ends in May', 1),
      clause('Anew', 0, 2),
    ].join(''),
  });
  expect(fromDocx(contract).text.split('\n')).toEqual([
    '1. Rent',
    '1.1 Due monthly',
    '(Note: In cash.)',
    '(a) by hand',
    '(b) by post',
    '## 2. Term',
    '2.1 Ends in May',
    '1. Anew',
  ]);
});

it.each([
  [
    String.raw`{\fonttbl{\f0 Arial;}}{\*\note a\par}caf\'e9\par \{x\}5\~km har\-bour`,
    'café\n{x}5 km harbour',
  ],
  [String.raw`\trowd Tea\cell 120\cell\row Rice\cell 45\cell\row`, 'Tea | 120\nRice | 45'],
  [String.raw`\u1575\'3f\u-4?b`, 'ا\uFFFCb'],
  [String.raw`\uc0\u8217 s \clNoWrap\trftsWidth3 cell`, '’s cell'],
  [String.raw`{\fonttbl{\f0 \'cb\'ce\'cc\'e5;}}don\rquote t \emdash  sch\'f6n\'85`, 'don’t — schön…'],
  [String.raw`\'e3\'d1\'cd\'c8\'c7 Omar`, 'مرحبا Omar'],
])('reads the RTF %s', (rtf, text) => expect(fromRtf(Buffer.from(`{\\rtf1 ${rtf}}`)).text).toBe(text));

it('reads a web page without its scripts, and entities only once', () => {
  const html =
    '<script src="a"/><STYLE>p{}</STYLE><h2 id="a">Title</h2><!-- no --><ul><li>a&lt;b&gt;<li>&amp;lt;&#x1F600;<li>Caf&eacute;&nbsp;?a=1&copy=2</ul><script>x';
  expect(fromHtml(html, 'html').text).toBe('## Title\n\n- a<b>\n- &lt;😀\n- Café ?a=1&copy=2');
  expect(decodeEntities(escapeXml('<"&amp;\'\0>'))).toBe('<"&amp;\'>');
  const table =
    '<ul><li>Tea</li></ul>Sold 10<sup>6</sup> in 1911<sup><a href="#n">12</a></sup><table><tr><td>120</td> <td>45</td></tr></table><pre>x</pre>y';
  expect(fromHtml(table, 'html').text).toBe('- Tea\nSold 10⁶ in 1911¹²\n120 | 45\n\nx\ny');
  const wrapped =
    '<p>Half a\n<b>line</b></p>\n<table><tr><td><p>One\r\nday</p>\n</td>\n<td>\n<p>May</p></td></tr></table><pre>a\nb</pre>';
  expect(fromHtml(wrapped, 'html').text).toBe('Half a line\n\nOne day | May\n\na\nb');
  const statement =
    '<title>May</title><table><tr><td><div>Rent</div></td><td><div>500</div></td></tr><tr><td><div>Food</div></td><td><div>20</div></td></tr></table>';
  expect(fromHtml(statement, 'html').text).toBe('May\nRent | 500\nFood | 20');
  const arabic = Buffer.from('<meta charset="windows-1256"><p>\xe3\xd1\xcd\xc8\xc7', 'latin1');
  expect(READERS.get('html')?.(arabic, 'html').text).toBe('مرحبا');
});

it('keeps a web page as Markdown, with the items of a list in a list', () => {
  const page =
    '<title>Wall</title><body><h1>Old wall</h1><ul><li>Open<ul><li>in <b>May</b></li></ul></li><li><p>Free.</p><p>Dogs too</p></li></ul><table><tr><td>m<sup>2</sup></td><td>a|b</td></tr></table>';
  expect(readableHtml(page)).toEqual({
    title: 'Wall',
    markdown: '## Old wall\n\n- Open\n- in **May**\n- Free. Dogs too\n\n| m² | a\\|b |\n| --- | --- |',
  });
});

it('reads an e-book in the order of its spine, or by name without one', () => {
  const pages = {
    'Text/a b.xhtml': '<head><title>The book</title></head><p>A</p>',
    'Text/c%.xhtml': '<p>C</p>',
  };
  const book = zip({
    ...pages,
    'META-INF/container.xml': '<rootfile full-path = "OPS/book.opf"/>',
    'OPS/book.opf':
      '<item id="a" href="../Text/a%20b.xhtml#x"/><item href="/Text/c%.xhtml" id="c"/><itemref idref="c"/><itemref idref="a"/>',
  });
  expect([fromEpub(book).pages, fromEpub(zip(pages)).pages]).toEqual([
    ['C', 'A'],
    ['A', 'C'],
  ]);
});

it('reads comments, suggestions, and what every page bears, and says what each is', () => {
  const document =
    '<w:p><w:t>Due </w:t><w:commentRangeStart w:id="0"/><w:t>in May.</w:t><w:commentRangeEnd w:id="0"/><w:commentReference w:id="0"/><w:ins w:author="Ruth"><w:r><w:t> No fires.</w:t></w:r></w:ins><w:del><w:r><w:delText>Pets</w:delText></w:r></w:del><w:moveFrom><w:r><w:t>Dogs</w:t></w:r></w:moveFrom></w:p>';
  const parts = {
    'word/document.xml': document,
    'word/comments.xml': '<w:comment w:id="0" w:author="Ruth"><w:p><w:t>June!</w:t></w:p></w:comment>',
    'word/header1.xml': '<w:p><w:t>Spring fair</w:t></w:p>',
    'word/header2.xml': '<w:p><w:t>Spring fair</w:t></w:p>',
    'word/footer1.xml': '<w:p><w:t>1</w:t></w:p>',
  };
  expect(fromDocx(zip(parts)).text.split('\n')).toEqual([
    'Due in May. No fires.',
    '(Comment by Ruth: June! [on "in May."])',
    '(Suggested by Ruth to add: "No fires.")',
    '(Suggested to leave out: "Pets", and to move from here: "Dogs")',
    '',
    '(Page header: Spring fair)',
  ]);
});

it.each([
  ['Zander D,G', 'Saibling D,G,H', ['Saibling', ' D,G,H', ' 23']],
  ['Zander', 'Roter Zander', ['Roter Zander', ' D,G', ' 23']],
  ['D,G', 'D', ['Zander', ' D', ' 23']],
  ['G 23', 'G 25', ['Zander', ' D,G', ' 25']],
  ['Zander D,G', 'Reh', ['Reh', ' 23']],
])('changes "%s" to "%s", and lets the words that stay keep their look', (find, replace, texts) => {
  const runs = ['Zander', ' D,G', ' 23'].map(
    (text, at) => `<w:r><w:rPr><w:sz w:val="${at}"/></w:rPr><w:t>${text}</w:t></w:r>`,
  );
  const book = zip({ 'word/document.xml': `<w:p>${runs.join('')}</w:p>` });
  const { bytes, count } = replaceInDocx(book, { find, replace, matchCase: true });
  const [part] = readArchive(bytes);
  expect([count, Array.from(elementsOf(String(part?.data), 'w:t'), ({ content }) => content)]).toEqual([
    1,
    texts,
  ]);
});

it('finds a tab where it reads as a space, and leaves it there', () => {
  const xml = '<w:p><w:r><w:t>Zander D,G</w:t><w:tab/><w:t>23,90</w:t></w:r></w:p>';
  const book = zip({ 'word/document.xml': xml });
  const find = { find: 'Zander D,G 23,90', replace: 'Saibling D,G 24,50', matchCase: true };
  expect(String(readArchive(replaceInDocx(book, find).bytes)[0]?.data).replace(/ xml:space="\w+"/g, '')).toBe(
    xml.replace('Zander', 'Saibling').replace('23,9', '24,5'),
  );
});

it('finds lines without the tabs that they begin with, which stay', () => {
  const line = (text: string) => `<w:t xml:space="preserve">${text}</w:t>`;
  const xml = `<w:p><w:r>${line('Ann')}<w:br/><w:tab/>${line('Elm Street')}</w:r></w:p>`;
  const find = { find: 'Ann\nElm Street', replace: 'Bo\nOak Street', matchCase: true };
  const { bytes } = replaceInDocx(zip({ 'word/document.xml': xml }), find);
  expect(String(readArchive(bytes)[0]?.data)).toBe(xml.replace('Ann', 'Bo').replace('Elm', 'Oak'));
});

it('leaves no mark of a stand-in on a field that was filled in, and no field or text box without its words', () => {
  const run = (text: string) => `<w:r><w:t xml:space="preserve">${text}</w:t></w:r>`;
  const field = (text: string) =>
    `<w:sdt><w:sdtPr><w:showingPlcHdr/></w:sdtPr><w:sdtContent>${run(text)}</w:sdtContent></w:sdt>`;
  const box = (text: string) => `<w:txbxContent><w:p>${run(text)}</w:p></w:txbxContent>`;
  const shape = `<w:r><mc:AlternateContent><mc:Choice><w:drawing>${box('Logo')}</w:drawing></mc:Choice><mc:Fallback><w:pict>${box('Logo')}</w:pict></mc:Fallback></mc:AlternateContent></w:r>`;
  const xml = `<w:p>${field('Name')}${field('State')}${run('!')}${shape}</w:p>`;
  const replaced = (find: string, replace: string) => {
    const { bytes } = replaceInDocx(zip({ 'word/document.xml': xml }), { find, replace, matchCase: true });
    return String(readArchive(bytes)[0]?.data);
  };
  const filled = field('Nour').replace('<w:showingPlcHdr/>', '');
  expect(replaced('Name', 'Nour')).toBe(xml.replace(field('Name'), filled));
  expect(replaced('State', '')).toBe(xml.replace(field('State'), ''));
  expect(replaced('Logo', '')).toBe(xml.replace(shape, '<w:r></w:r>'));
});

it('fills a field with the look that typing has there, not with that of its hint', () => {
  const run = (text: string, look: string) => `<w:r>${look}<w:t xml:space="preserve">${text}</w:t></w:r>`;
  const field = (own: string, mark: string, text: string) =>
    `<w:p><w:sdt><w:sdtPr>${own}${mark}</w:sdtPr><w:sdtContent>${text}</w:sdtContent></w:sdt></w:p>`;
  const grey = '<w:rPr><w:color w:val="808080"/><w:lang w:val="en-GB"/></w:rPr>';
  const bold = '<w:rPr><w:b/><w:lang w:val="en-GB"/></w:rPr>';
  const change = (own: string, replace: string) => {
    const xml = field(own, '<w:showingPlcHdr/>', run('Click here', grey));
    const { bytes } = replaceInDocx(zip({ 'word/document.xml': xml }), {
      find: 'Click here',
      replace,
      matchCase: true,
    });
    return String(readArchive(bytes)[0]?.data);
  };
  expect(change('', 'Priya')).toBe(field('', '', run('Priya', '')));
  expect(change(bold, 'Priya')).toBe(field(bold, '', run('Priya', bold)));
  expect(change(bold, 'نور')).toBe(field(bold, '', run('نور', bold.replace('<w:lang', '<w:rtl/><w:lang'))));
});

it('lets a paragraph run the way of its words once these are replaced by Arabic or by English ones', () => {
  const run = (text: string, look = '') =>
    `<w:r>${look && `<w:rPr>${look}</w:rPr>`}<w:t xml:space="preserve">${text}</w:t></w:r>`;
  const paragraph = (look: string, ...runs: string[]) => `<w:p><w:pPr>${look}</w:pPr>${runs.join('')}</w:p>`;
  const after = (xml: string, ...texts: [find: string, replace: string][]) =>
    texts.reduce((written, [find, replace]) => {
      const { bytes } = replaceInDocx(zip({ 'word/document.xml': written }), { find, replace });
      return String(readArchive(bytes)[0]?.data);
    }, xml);
  const look = (own: string) => `<w:pStyle w:val="A"/>${own}<w:jc w:val="both"/>`;
  const letters = (own: string) => `<w:b/>${own}<w:lang w:val="en-GB"/>`;
  const rent = paragraph(look('<w:bidi w:val="0"/>'), run('The rent is due. ', letters('')), run('Pay it.'));
  const half = after(rent, ['The rent is due.', 'الإيجار مستحق.']);
  expect(half).toBe(rent.replace('The rent is due.', 'الإيجار مستحق.'));
  expect(after(half, ['Pay it.', 'ادفعه.'])).toBe(
    paragraph(look('<w:bidi/>'), run('الإيجار مستحق. ', letters('<w:rtl/>')), run('ادفعه.', '<w:rtl/>')),
  );
  const name = paragraph('', run('Tenant: Ahmed'));
  expect(after(name, ['Ahmed', 'أحمد'])).toBe(name.replace('Ahmed', 'أحمد'));
  const cell = `<w:tbl>${paragraph('', run('Ahmed'))}</w:tbl>`;
  expect(after(cell, ['Ahmed', 'أحمد'])).toBe(cell.replace('Ahmed', 'أحمد'));
  const due = paragraph(look('<w:bidi/>'), run('الإيجار مستحق.', letters('<w:rtl/>')));
  expect(after(due, ['الإيجار مستحق.', 'The rent is due.'])).toBe(
    paragraph(look('<w:bidi w:val="0"/>'), run('The rent is due.', letters(''))),
  );
  const arabic = paragraph('', run('المستأجر: أحمد'));
  expect(after(arabic, ['أحمد', 'محمد'])).toBe(arabic.replace('أحمد', 'محمد'));
});

it('gives an Arabic paragraph the style that was asked for, also in an English document', () => {
  const style = '<w:style w:styleId="Heading1"><w:name w:val="heading 1"/></w:style>';
  const xml = '<w:body><w:p><w:r><w:rPr><w:b/></w:rPr><w:t>Trip</w:t></w:r></w:p></w:body>';
  const book = zip({ 'word/document.xml': xml, 'word/styles.xml': style });
  const paragraphs = [{ text: 'ملاحظات', style: 'Heading 1' }, { text: 'معطف' }];
  const added = String(readArchive(appendToDocx(book, { paragraphs }))[0]?.data);
  expect(added.slice(xml.length - '</w:body>'.length)).toBe(
    '<w:p><w:pPr><w:pStyle w:val="Heading1"/><w:bidi/></w:pPr><w:r><w:rPr><w:rtl/></w:rPr><w:t xml:space="preserve">ملاحظات</w:t></w:r></w:p><w:p><w:pPr><w:bidi/></w:pPr><w:r><w:rPr><w:b/><w:rtl/></w:rPr><w:t xml:space="preserve">معطف</w:t></w:r></w:p></w:body>',
  );
});

it('makes a line like another part by part, between their tabs', () => {
  const job = (title: string, dates: string) =>
    `<w:p><w:r><w:rPr><w:b/></w:rPr><w:t xml:space="preserve">${title}</w:t></w:r><w:r><w:rPr></w:rPr><w:tab/><w:t xml:space="preserve">${dates}</w:t></w:r></w:p>`;
  const xml = `<w:body>${job('Joiner', 'May 2021')}</w:body>`;
  const paragraphs = [{ text: 'Workshop Manager\tJan 2027', like: 'Joiner' }];
  const changed = appendToDocx(zip({ 'word/document.xml': xml }), { paragraphs });
  expect(String(readArchive(changed)[0]?.data)).toBe(
    xml.replace('</w:body>', `${job('Workshop Manager', 'Jan 2027')}</w:body>`),
  );
  expect(docxWithTabs(changed)).toBe('Joiner\tMay 2021\nWorkshop Manager\tJan 2027');
});

it('changes one cell of a table alone, which is named by its row and column', () => {
  const cell = (text: string, look = '') =>
    `<w:tc><w:tcPr>${look}</w:tcPr><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`;
  const rows = [
    cell('Time') + cell('Weekend', '<w:gridSpan w:val="2"/>'),
    cell('9:00', '<w:vMerge w:val="restart"/>') + cell('Yoga') + cell('Yoga'),
    cell('', '<w:vMerge/>') + cell('Tea') + cell('Yoga'),
  ];
  const xml = `<w:p><w:r><w:t>Yoga</w:t></w:r></w:p><w:tbl>${rows.map((row) => `<w:tr>${row}</w:tr>`).join('')}</w:tbl>`;
  const grid = [
    ['Time', 'Weekend'],
    ['9:00', 'Yoga', 'Yoga'],
    ['', 'Tea', 'Yoga'],
  ];
  expect(tablesIn(xml)).toEqual([grid]);
  const change = (column: number, row: number) => {
    const wanted = { find: 'Yoga', replace: 'Judo', matchCase: true, cell: { table: 1, column, row } };
    const { bytes, count } = replaceInDocx(zip({ 'word/document.xml': xml }), wanted);
    return { count, tables: tablesIn(String(readArchive(bytes)[0]?.data)) };
  };
  expect(change(3, 3)).toEqual({ count: 1, tables: [[grid[0], grid[1], ['', 'Tea', 'Judo']]] });
  expect(change(2, 3).count).toBe(0);
  expect(() => change(1, 3)).toThrow('table 1 has no cell A3');
});

it('gives a new row the look of the neighbour that has words where it has some', () => {
  const cell = (text: string, style: string) =>
    `<w:tc><w:p><w:pPr><w:pStyle w:val="${style}"/></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`;
  const row = (style: string, ...texts: string[]) =>
    `<w:tr>${texts.map((text) => cell(text, style)).join('')}</w:tr>`;
  const rows = [row('Name', 'Ann', ''), row('Head', 'Jobs', ''), row('Job', '2020', 'Baker')];
  const book = zip({ 'word/document.xml': `<w:tbl>${rows.join('')}</w:tbl>` });
  const styleOf = (texts: string[]) => {
    const changed = String(readArchive(addRowsToDocx(book, { rows: [texts], after: 'Jobs' }))[0]?.data);
    return /w:val="(\w+)"\/><\/w:pPr>(?:(?!<w:p>)[^])*(?:New)/.exec(changed)?.[1];
  };
  expect([styleOf(['New', 'Cook']), styleOf(['New', ''])]).toEqual(['Job', 'Head']);
});

it('lets the rows of a table that take turns go on doing so', () => {
  const row = (text: string, fill = '') =>
    `<w:tr><w:tc><w:tcPr>${fill && `<w:shd w:fill="${fill}"/>`}<w:vAlign/></w:tcPr><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc></w:tr>`;
  const rows = [row('Time', 'blue'), row('9'), row('10', 'grey'), row('11'), row('12', 'grey')];
  const book = zip({ 'word/document.xml': `<w:tbl>${rows.join('')}</w:tbl>` });
  const after = (words: string) => {
    const changed = String(readArchive(addRowsToDocx(book, { rows: [['Break']], after: words }))[0]?.data);
    return Array.from(elementsOf(changed, 'w:tc'), ({ content }) => /fill="(\w+)"/.exec(content)?.[1] ?? '');
  };
  for (const words of ['Time', '9', '10', '12'])
    expect(after(words), words).toEqual(['blue', '', 'grey', '', 'grey', '']);
});

it('gives a new row no colour and no strike that its neighbours lack', () => {
  const row = (text: string, ground: string, ink: string) =>
    `<w:tr><w:tc><w:tcPr><w:shd w:fill="${ground}"/></w:tcPr><w:p><w:r><w:rPr><w:b/>${ink}</w:rPr><w:t>${text}</w:t></w:r></w:p></w:tc></w:tr>`;
  const declined = '<w:strike/><w:color w:val="C00000"/>';
  const rows = [
    row('Name', 'blue', ''),
    row('Ann', 'white', ''),
    row('Ben', 'white', ''),
    row('Cem', 'red', declined),
  ];
  const newRow = (...all: string[]) => {
    const book = zip({ 'word/document.xml': `<w:tbl>${all.join('')}</w:tbl>` });
    const changed = String(readArchive(addRowsToDocx(book, { rows: [['Eva']], after: 'Cem' }))[0]?.data);
    return [...elementsOf(changed, 'w:tr')].at(-1)?.content;
  };
  expect(newRow(...rows)).toMatch(/<w:tcPr><\/w:tcPr><w:p><w:r><w:rPr><w:b\/><\/w:rPr>.*Eva/);
  const alike = ['Ann', 'Ben', 'Cem'].map((name) => row(name, 'grey', '<w:color w:val="333333"/>'));
  expect(newRow(row('Name', 'blue', ''), ...alike)).toMatch(/fill="grey".*<w:color w:val="333333"\/>.*Eva/);
});

it('changes the number that a reference shows in its place, and takes none out', () => {
  const edge = (kind: string) => `<w:r><w:fldChar w:fldCharType="${kind}"/></w:r>`;
  const text = (words: string) => `<w:r><w:t>${words}</w:t></w:r>`;
  const xml = `<w:p>${text('(see ')}${edge('begin')}${edge('separate')}${text('4')}${edge('end')}${text(')')}</w:p>`;
  const book = zip({ 'word/document.xml': xml });
  const change = (replace: string) => replaceInDocx(book, { find: '(see 4)', replace, matchCase: true });
  expect(String(readArchive(change('(see 5)').bytes)[0]?.data)).toContain(
    `${edge('separate')}<w:r><w:t xml:space="preserve">5</w:t></w:r>${edge('end')}`,
  );
  expect(() => change('')).toThrow('"4" there is a reference');
});

const cellOf = (text: string, fill = '') =>
  `<w:tc><w:tcPr>${fill && `<w:shd w:fill="${fill}"/>`}</w:tcPr><w:p>${text && `<w:r><w:rPr><w:i/></w:rPr><w:t>${text}</w:t></w:r>`}</w:p></w:tc>`;

it('exchanges two cells with their colours, and writes into one that is empty', () => {
  const xml = (...cells: string[]) => `<w:tbl><w:tr>${cells.join('')}</w:tr></w:tbl>`;
  const at = (column: number) => ({ table: 1, row: 1, column });
  const book = zip({ 'word/document.xml': xml(cellOf('Yoga', 'green'), cellOf('Tea'), cellOf('')) });
  const changed = (bytes: Buffer) => String(readArchive(bytes)[0]?.data).replace(/ xml:space="\w+"/g, '');
  const swapped = swapCellsInDocx(book, { cell: at(3), other: at(1) });
  expect(changed(swapped)).toBe(xml(cellOf(''), cellOf('Tea'), cellOf('Yoga', 'green')));
  expect(() => swapCellsInDocx(book, { cell: at(1), other: at(1) })).toThrow('two different cells');
  const filled = fillCellInDocx(fillCellInDocx(book, { cell: at(3), text: 'Judo' }), {
    cell: at(2),
    text: 'Milk',
  });
  expect(tablesIn(changed(filled))).toEqual([[['Yoga', 'Milk', 'Judo']]]);
  expect(changed(filled)).toContain(cellOf('Milk'));
});

it('accepts and rejects tracked changes of text, paragraphs, rows, moves and looks', () => {
  const by = (kind: string, author: string, inside = '') =>
    `<w:${kind} w:id="1" w:author="${author}">${inside}</w:${kind}>`;
  const run = (text: string) => `<w:r><w:t>${text}</w:t></w:r>`;
  const gone = (text: string) => `<w:r><w:delText>${text}</w:delText></w:r>`;
  const paragraph = (content: string, mark = '') =>
    `<w:p>${mark && `<w:pPr><w:rPr>${mark}</w:rPr></w:pPr>`}${content}</w:p>`;
  const row = (text: string, mark = '') =>
    `<w:tr><w:trPr>${mark}</w:trPr><w:tc><w:p>${run(text)}</w:p></w:tc></w:tr>`;
  const document = [
    paragraph(run('on the ') + by('del', 'Nora Blythe', gone('12')) + by('ins', 'Nora Blythe', run('19'))),
    paragraph(by('ins', 'Phil', run('New')), by('ins', 'Phil')),
    paragraph(by('del', 'Nora Blythe', gone('Old')), by('del', 'Nora Blythe')),
    paragraph(by('moveFrom', 'Phil', run('moved'))),
    paragraph(run('end ') + by('moveTo', 'Phil', run('moved'))),
    `<w:tbl>${row('kept')}${row('row', by('ins', 'Phil'))}</w:tbl>`,
    `<w:p><w:r><w:rPr><w:b/>${by('rPrChange', 'Phil', '<w:rPr><w:i/></w:rPr>')}</w:rPr><w:t>look</w:t></w:r></w:p>`,
  ].join('');
  const book = zip({ 'word/document.xml': `<w:body>${document}</w:body>` });
  const settle = (accept: boolean, author = '', find = '') => {
    const { bytes, left } = settleInDocx(book, { accept, author, find });
    const xml = String(readArchive(bytes)[0]?.data);
    const lines = xml.split('</w:p>').map((part) => textOfAll(part, 'w:t'));
    return { lines: lines.slice(0, -1), left, looks: xml.match(/<w:[bi]\/>/g) };
  };
  const accepted = ['on the 19', 'New', '', 'end moved', 'kept', 'row', 'look'];
  expect(settle(true)).toEqual({ lines: accepted, left: [], looks: ['<w:b/>'] });
  const rejected = ['on the 12', 'Old', 'moved', 'end ', 'kept', 'look'];
  expect(settle(false)).toEqual({ lines: rejected, left: [], looks: ['<w:i/>'] });
  expect(settle(true, 'nora').left).toEqual([['Phil', 5]]);
  expect(settle(false, '', '19').lines[0]).toBe('on the 12');
  expect(() => settle(true, 'Bob')).toThrow('only Nora Blythe and Phil');
  expect(settle(false, '', 'look').left).toEqual([
    ['Nora Blythe', 2],
    ['Phil', 4],
  ]);
  expect(fromDocx(book).text.match(/Suggested.*(?=\))/g)).toEqual([
    'Suggested by Nora Blythe to leave out: "12", and to add: "19"',
    'Suggested by Phil to add: "New"',
    'Suggested by Nora Blythe to leave out: "Old"',
    'Suggested by Phil to move from here: "moved"',
    'Suggested by Phil to move here: "moved"',
    'Suggested by Phil another look for: "look"',
  ]);
});

it('keeps the numbers right that refer to a heading, and tells what the contents page lacks', () => {
  const text = (words: string) => `<w:r><w:t>${words}</w:t></w:r>`;
  const field = (instruction: string, shown: string) =>
    `<w:r><w:fldChar w:fldCharType="begin"/></w:r><w:r><w:instrText> ${instruction} </w:instrText></w:r><w:r><w:fldChar w:fldCharType="separate"/></w:r>${shown}<w:r><w:fldChar w:fldCharType="end"/></w:r>`;
  const heading = (words: string, mark: string) =>
    `<w:p><w:pPr><w:pStyle w:val="Heading1"/></w:pPr><w:bookmarkStart w:name="${mark}"/>${text(words)}</w:p>`;
  const line = (mark: string, words: string) =>
    `<w:hyperlink w:anchor="${mark}">${text(words)}${field(`PAGEREF ${mark} \\h`, text('2'))}</w:hyperlink>`;
  const book = zip({
    'word/document.xml': `<w:body><w:p>${field('TOC \\o "1-1" \\h', line('_Toc1', '1. Money') + line('_Toc2', '2. Outlook'))}</w:p>${heading('Money', '_Toc1')}<w:p>${text('We keep 2 lorries, see chapter ')}${field('REF _Toc2 \\r \\h', text('2'))}</w:p>${heading('Outlook', '_Toc2')}</w:body>`,
    'word/styles.xml':
      '<w:style w:styleId="Heading1"><w:name w:val="heading 1"/><w:numPr><w:numId w:val="1"/></w:numPr></w:style>',
    'word/numbering.xml':
      '<w:abstractNum w:abstractNumId="0"><w:lvl w:ilvl="0"><w:numFmt w:val="decimal"/><w:lvlText w:val="%1."/></w:lvl></w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>',
  });
  const paragraphs = [{ text: 'Staff', style: 'heading 1' }];
  const parts = readArchive(appendToDocx(book, { paragraphs, after: 'see chapter 2' }));
  const xml = String(parts[0]?.data);
  expect(textOfAll(xml, 'w:t')).toBe('1. Money23. Outlook2MoneyWe keep 2 lorries, see chapter 3StaffOutlook');
  expect(missingInContents(xml, parts)).toEqual(['Staff']);
});

it('tells what a field in a form takes', () => {
  const field = (takes: string, words: string) =>
    `<w:p><w:sdt><w:sdtPr>${takes}</w:sdtPr><w:sdtContent><w:r><w:t>${words}</w:t></w:r></w:sdtContent></w:sdt></w:p>`;
  const list =
    '<w:dropDownList><w:listItem w:displayText="Choose" w:value=""/><w:listItem w:displayText="Judo" w:value="1"/><w:listItem w:value="Chess"/></w:dropDownList>';
  const date = '<w:date><w:dateFormat w:val="dd.MM.yyyy"/></w:date>';
  const form = zip({ 'word/document.xml': field(list, 'Choose') + field(date, 'Born on') });
  expect(fromDocx(form).text).toBe(
    'Choose\n(Choices: "Judo", "Chess")\nBorn on\n(A date, written as dd.MM.yyyy)',
  );
});

it('takes out a paragraph and a comment, with what was said about them, and nothing else', () => {
  const text = (words: string) => `<w:r><w:t>${words}</w:t></w:r>`;
  const said = (id: number, words: string) =>
    `<w:commentRangeStart w:id="${id}"/>${text(words)}<w:commentRangeEnd w:id="${id}"/><w:r><w:rPr><w:b/></w:rPr><w:commentReference w:id="${id}"/></w:r>`;
  const book = zip({
    'word/document.xml': `<w:body><w:p><w:bookmarkStart w:id="9" w:name="all"/>${said(0, 'Pool')}</w:p><w:p>${said(1, 'Bar')}<w:bookmarkEnd w:id="9"/></w:p><w:tbl><w:tr><w:tc><w:p>${text('Fish')}</w:p></w:tc></w:tr></w:tbl></w:body>`,
    'word/comments.xml':
      '<w:comments><w:comment w:id="0"><w:p><w:t>Nine!</w:t></w:p></w:comment><w:comment w:id="1"><w:p><w:t>Ten!</w:t></w:p></w:comment></w:comments>',
  });
  const nothing = { row: '', paragraph: '', comment: '', picture: 0 };
  const without = (part: Partial<typeof nothing>) =>
    readArchive(removeFromDocx(book, { ...nothing, ...part })).map(({ data }) => String(data));
  const [bar = '', ten] = without({ paragraph: 'Pool' });
  expect(bar).toMatch(/^<w:body><w:bookmarkStart w:id="9" w:name="all"\/><w:p><w:commentRangeStart w:id="1"/);
  expect(ten).toBe('<w:comments><w:comment w:id="1"><w:p><w:t>Ten!</w:t></w:p></w:comment></w:comments>');
  const [both = '', nine] = without({ comment: 'ten' });
  expect([textOfAll(both, 'w:t'), both.includes('w:id="1"'), both.includes('<w:r></w:r>')]).toEqual([
    'PoolBarFish',
    false,
    false,
  ]);
  expect(nine).toContain('Nine!');
  expect(without({ paragraph: 'Fish' })[0]).toContain('<w:tc><w:p/></w:tc>');
});
