import { describe, expect, it, onTestFinished } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { saveMemory } from '../../../agent/memory/service/save.ts';
import { personalAccent } from './accent.ts';
import { brandColour } from './brand-colour.ts';
import { prepareDraft } from './draft.ts';
import { likelyPages } from './fill.ts';
import { fittingDraft } from './fitting.ts';
import { detectKind } from './kinds.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { anchorId, dateLine, layoutFor } from './layout.ts';
import {
  layOutTable,
  needsLandscape,
  numbersAtRight,
  numericColumns,
  sharedColumns,
} from './table-layout.ts';
import { textOf } from '../text/spans.ts';
import { headingType, themeFor, typeScale, withAccent } from './themes.ts';

useFakeHost();

/** Of the text, on A4. */
const WIDTH = { upright: 459, landscape: 706 };

it.each([
  ['', '', 'Plan ', 'plan'],
  ['', 'Hello team', '', 'letter'],
  ['## Skills', '', '', 'cv'],
  ['### Skills', '', '', 'report'],
  ['Hello team,\nHere it is.', '', 'poem', 'letter'],
  ['12 May 2025\n\nDear Mr Smith,\n\nThe boiler is broken.', '', '', 'letter'],
  ['Sara,\n\nThe boiler is broken.\n\nKind regards,\nOmar', '', '', 'letter'],
  ['## Customer wishes\n\n- Kind regards from all.', '', '', 'report'],
  ['السيد المحترم/ أحمد\nتحية طيبة وبعد،', '', '', 'letter'],
  ['# Sam\n## Experience\n### Skills', 'Sam', '', 'cv'],
  ['## Education\nSchools cost more.', 'Town budget', '', 'report'],
  ['Work will resume on Monday. Study the notes and the plan.', 'Building works', '', 'report'],
  ['', 'Work will resume on Monday', '', 'report'],
  ['', 'Invoice 31', '', 'report'],
  ['', 'Meeting notes', '', 'notes'],
  ['', 'Market study: e-bikes', '', 'report'],
  ['', 'Study notes: cells', '', 'notes'],
  ['', 'Lecture 4', '', 'notes'],
  ['', 'ملخص تنفيذي', '', 'report'],
  ['', 'Product launch, week 2', '', 'plan'],
  ['', 'خطة السفر', '', 'plan'],
  ['اجتمعنا مع السيد محمد', 'المبيعات', '', 'report'],
])('tells the kind of %j titled %j', (text, title, asked, kind) =>
  expect(detectKind(text, title, asked)).toBe(kind),
);

it('takes a short text for a notice where its file is called one', () => {
  const kindOf = (text: string) => detectKind(text, 'دورة برمجة', '', 'إعلان دورة');
  expect(['السبت 6 آذار', 'كلمة '.repeat(300), 'Dear Sam,\nHello.'].map(kindOf)).toEqual([
    'notice',
    'report',
    'letter',
  ]);
});

it('fits a table to its page: its type shrinks first, and then the page turns', () => {
  const table = (columns: number, cell: string) => [
    Array.from({ length: columns }, (_, at) => (at === 0 ? 'Category' : 'Month')),
    Array.from({ length: columns }, () => cell),
  ];
  const year = table(14, '12,350');
  expect([table(4, '1,250'), table(9, '1,250'), year].map((rows) => needsLandscape(rows, 9.4))).toEqual([
    false,
    false,
    true,
  ]);
  const { type, shares } = layOutTable(year, WIDTH.landscape, 9.4);
  expect(type).toBeGreaterThan(7);
  expect(shares.reduce((total, share) => total + share)).toBeCloseTo(1);
  expect(layOutTable([['No', 'What is to be done']], WIDTH.upright, 9.4).shares[1]).toBeGreaterThan(0.7);
});

it('lines the columns of a paper up from one table to the next', () => {
  const rows = (...cells: string[]) => [['When', 'What'], cells];
  const tables = [rows('2012 – 2017', 'School'), rows('10/2021 – 08/2022', 'Three years at the counter')];
  const layouts = sharedColumns(tables).map((columns, at) =>
    layOutTable(tables[at] ?? [], WIDTH.upright, 10, columns),
  );
  expect(layouts[0]).toEqual(layouts[1]);
});

it('sets a notice in the largest letters that its pages hold', () => {
  const sizeOf = (lines: number) =>
    prepareDraft(`# Soup\n\n${'- 9 litres of stock\n'.repeat(lines)}`, { kind: 'notice' }).theme.base;
  expect(sizeOf(3)).toBeGreaterThan(40);
  expect(sizeOf(20)).toBeGreaterThan(16);
  expect(sizeOf(60)).toBe(13.5);
  expect(prepareDraft('# Price list\n\n- Eggs', {}).theme.base).toBe(26);
  const closed = prepareDraft('# CLOSED', { kind: 'notice' });
  // As wide as the page, but in one piece.
  expect(headingType('notice', closed.theme.base).title * 'CLOSED'.length).toBeGreaterThan(WIDTH.upright);
  expect(headingType('notice', closed.theme.base).title * 'CLOSED'.length * 0.75).toBeLessThan(WIDTH.upright);
});

it.each([
  ['a name', 'Lavender soap 100 g', ['Product', 'Price', 'From 50\n10 % off', 'From 200 pieces\n18 % off']],
  ['words held together', 'Lavender\u00A0soap\u00A0100\u00A0g', ['Product', 'Price', 'From 50', 'From 200']],
  ['boxes to tick', '☐\u00A0☐\u00A0☐\u00A0☐\u00A0☐', ['Came', 'Name of the guest', 'Food', 'People']],
])('gives %s one line where other columns have room left', (_, text, names) => {
  const size = 15;
  const { type, padding, shares } = layOutTable(
    [names, [text, 'A remark', '€2.61', '€2.38']],
    WIDTH.upright,
    size,
  );
  expect(type).toBe(size);
  expect((shares[0] ?? 0) * WIDTH.upright - 2 * padding).toBeGreaterThan(
    text.replaceAll('☐', '☐☐').length * type * 0.5,
  );
});

it('keeps the names of an attendance sheet in one line, and leaves 4 cm for those added by hand', () => {
  const dates = Array.from({ length: 13 }, (_, at) => `${at + 1}\nMar`);
  const blank = dates.map(() => '');
  const sheet = [
    ['Name', ...dates],
    ['Christina Moreau', ...blank],
    ['', ...blank],
  ];
  expect(needsLandscape(sheet, 9.4)).toBe(false);
  const { shares } = layOutTable(sheet, WIDTH.upright, 9.4);
  expect((shares[0] ?? 0) * WIDTH.upright).toBeGreaterThanOrEqual(113);
  expect(needsLandscape([['Name', ...dates, ...dates], ...sheet.slice(1)], 9.4)).toBe(true);
});

it('gives a notice one title for both of its languages', () => {
  const text = '# مغلق · CLOSED\n\n## الخميس\n\n---\n\n## Thursday 7 January\n\nStocktaking';
  expect(prepareDraft(text, { kind: 'notice' }).titles.size).toBe(0);
});

it('gives up the large letters of a notice where it would take too many pages', () => {
  const sizeOf = (closeness: number) =>
    prepareDraft(`# Soup\n\n${'- 9 litres of stock\n'.repeat(12)}`, { kind: 'notice', closeness }).theme.base;
  const sizes = [0, 1, 2, 3, 4, 5].map(sizeOf);
  expect(sizes).toEqual(sizes.toSorted((one, other) => other - one));
  expect([new Set(sizes).size, sizes.at(-1)]).toEqual([6, 9.5]);
});

it('sets a certificate with names to sign above in the middle, and a speech from its start on each page', () => {
  const names = '| __________ | __________ |\n|:---:|:---:|\n| Ann Lee | Bo Roth |';
  const certificate = `# Certificate\n\nWell done,\n\n## Zofia Marek\n\nfor 50 metres\n\n${names}`;
  expect(prepareDraft(certificate, { kind: 'notice' }).isCentred).toBe(true);
  const card = 'Dear Rosa,\n\nthank you for the cake.\n\nWith love,\nMia';
  expect([true, false].map((frame) => prepareDraft(card, { frame }).isCentred)).toEqual([true, false]);
  const said = 'For thirty-two years you stood up for us in every weather, and knew all our names. ';
  const speech = `# For Dilys\n\nHello!\n\n\\newpage\n\n${said.repeat(3)}\n\n${said.repeat(3)}\n\n\\newpage\n\nTo Dilys!`;
  const draft = prepareDraft(speech, { kind: 'notice' });
  expect([draft.subtitle, ...draft.pages.map(({ isCentred }) => isCentred)]).toEqual([
    [],
    false,
    false,
    false,
  ]);
});

it('keeps the letters of a notice that fits where its pages are limited', () => {
  const text = `# Soup\n\n${'- 9 litres of stock\n'.repeat(20)}`;
  const sizeOf = (pages?: number) => fittingDraft(text, { kind: 'notice', pages }).theme.base;
  expect(sizeOf(1)).toBe(sizeOf());
});

it('leaves no line of a speech alone on its last page', () => {
  const said = `${'For thirty-two years you stood up for us in every weather. '.repeat(4)}\n\n`;
  const draft = prepareDraft(`# Speech\n\n${said.repeat(6)}`, { kind: 'notice' });
  expect([likelyPages(draft), draft.theme.base > 20]).toEqual([[2, 2], true]);
});

it('begins each page of a notice in its own manner, and each language with a title', () => {
  const text = `# Lift\n\nStands still.\n\n\\newpage\n\n# More\n\n${'- Take the stairs, please\n'.repeat(20)}`;
  const [first, second] = prepareDraft(text, { kind: 'notice' }).pages;
  expect([first?.isCentred, second?.isCentred]).toEqual([true, false]);
  const both = prepareDraft('# No water\n\nToday\n\n---\n\n## لا ماء\n\nاليوم\n\n## من', { kind: 'notice' });
  const placesOf = ({ titles, body }: typeof both) => Array.from(titles, (title) => body.indexOf(title));
  expect(placesOf(both)).toEqual([2]);
  const three =
    '# Lift\n\nIt is out of order from today.\n\n## Aufzug\n\nEr ist bis Montag nicht in Betrieb.\n\n## مصعد\n\nمعطل';
  expect(placesOf(prepareDraft(three, { kind: 'notice' }))).toEqual([1, 3]);
  const german = '# Fest\n\nSamstag\n\n## Essen\n\nWir grillen, und für den Salat ist gesorgt.';
  expect(placesOf(prepareDraft(german, { kind: 'notice' }))).toEqual([]);
});

it('turns a notice whose many columns would keep its letters small, and gives its boxes room to tick', () => {
  const names = '| Day | Ramipril, morning | Metformin, morning | Metformin, noon | Metformin, evening |';
  const chart = (rows: number, landscape?: boolean) => {
    const text = `${names}\n|${' --- |'.repeat(5)}\n${`| Wednesday |${' ☐ |'.repeat(4)}\n`.repeat(rows)}`;
    return prepareDraft(text, { kind: 'notice', landscape });
  };
  const week = chart(7);
  expect([week.landscape, chart(30).landscape, chart(7, false).landscape]).toEqual([true, false, false]);
  expect(week.theme.base).toBeGreaterThan(chart(7, false).theme.base);
  expect(week.writingRow).toBeGreaterThanOrEqual(35);
});

it('keeps a notice with several tables upright on one page, in letters as large as closer lines allow', () => {
  const rows = '| Kaspressknödelsuppe | 6,20 € |\n'.repeat(4);
  const menu = `# Alm\n\n${`## Essen\n\n| Speise | Preis |\n| --- | ---: |\n${rows}\n`.repeat(3)}`;
  for (const pages of [undefined, 1]) {
    const draft = fittingDraft(menu, { kind: 'notice', pages });
    expect([draft.landscape, likelyPages(draft)]).toEqual([false, [1, 1]]);
    expect(draft.theme.base).toBeGreaterThan(12);
  }
});

it('gives those who write by hand the room that the page has left', () => {
  const rowOf = (rows: number) =>
    prepareDraft(`| Sum | Answer |\n| --- | --- |\n${'| 2 + 3 | |\n'.repeat(rows)}`, {}).writingRow;
  expect([rowOf(5), rowOf(26)]).toEqual([75, 25]);
  const sizeOf = (lines: string) => prepareDraft(`# Sums\n\n${lines}`, {}).theme.base;
  expect([sizeOf('1. 3 + 4 = ____\n2. 4 + 4 = ____'), sizeOf('Signed: ____\n\n- One\n- Two')]).toEqual([
    14, 10.5,
  ]);
});

it.each([
  ['one who signs', 'Trainer: ____', true],
  ['nobody', '', true],
  ['a form', 'Name: ____\n\nPhone: ____\n\nAge: ____', false],
])('sets a certificate in the middle of its page, but not a form: with %s', (_, lines, isCentred) => {
  const text = `# Certificate\n\nThis is for\n\n## Maya Okafor\n\nwho has learnt first aid.\n\n${lines}`;
  expect(prepareDraft(text, {})).toMatchObject({ kind: 'notice', isCentred });
});

it('keeps each line to write on in one, however large its letters are', () => {
  const lines = (count: number) => '_'.repeat(count).replaceAll('_', '\\_');
  const { theme } = prepareDraft(`# Quiz\n\nName: ${lines(70)}\n\n${lines(120)}`, {});
  expect('Name: '.length + 70).toBeLessThan(WIDTH.upright / (theme.base * 0.5));
});

it('sets a paper closer, with smaller pictures, where it may only take so many pages', () => {
  const pictures = { 'a.png': { bytes: new Uint8Array(), type: 'png' as const, width: 900, height: 600 } };
  const text = `# Corner\n\n![Corner](a.png)\n\n${'It is liked by all of those who were asked in the hall. '.repeat(75)}`;
  const [usual, asked, never] = [undefined, 1, 0].map((pages) => fittingDraft(text, { pictures, pages }));
  expect([usual, asked].map((draft) => draft && likelyPages(draft)[1])).toEqual([2, 1]);
  expect(asked?.pictureShare).toBeLessThan(1);
  expect(never?.isTight).toBe(false);
});

it('writes a date with the digits and the months of the text below it', () => {
  const day = new Date(2026, 11, 30);
  const dated = (text: string) => prepareDraft(text, { kind: 'letter', date: day }).date;
  expect(['في ٣ أيام', 'في 3 أيام', 'حتى 13 شباط'].map(dated)).toEqual([
    '٣٠ ديسمبر ٢٠٢٦',
    '30 ديسمبر 2026',
    '30 كانون الأول 2026',
  ]);
  const both =
    '# Elternabend\n\nLiebe Eltern,\n\nwir laden Sie ein.\n\n## دعوة\n\nأدعوكم إلى اجتماع أولياء الأمور.';
  expect(dated(both)).toBe('30. Dezember 2026');
  const invitations = [
    'Liebe Eltern,\n\nbitte kommen Sie.',
    'Ann Lee\nPark 2\n\nLiebe Frau Lee,\n\nbitte kommen Sie.',
  ];
  expect(invitations.map((text) => dated(`# Einladung\n\n${text}`))).toEqual(['', '30. Dezember 2026']);
});

it.each([
  ['![Logo](a.png)\n\n# Price list\n\n- Eggs', 'Price list', ['Price list', 1, 2]],
  ['Hill Farm\n\n# Price list\n\n- Eggs', 'Price list', ['Price list', 1, 2]],
  ['We met.\n\n# One\n\nText', 'Minutes', ['Minutes', 0, 3]],
])('takes the first heading for the title, where it stands: %j', (text, title, expected) => {
  const draft = prepareDraft(text, { title, kind: 'notice' });
  expect([textOf(draft.title), draft.titleAfter, draft.body.length]).toEqual(expected);
});

it('makes an accent dark enough for white text', () => {
  const accents = ['#1F6FEB', 'ffffff', 'FF0000', 'blue'].map((accent) => {
    const theme = withAccent(themeFor('report'), accent);
    return `${theme.accent} ${theme.accentSoft}`;
  });
  expect(accents).toEqual(['1F6FEB E9F1FD', '767676 F1F1F1', 'E00000 FCE6E6', '1F4E79 EAF1F8']);
  expect(typeScale(11)).toEqual({
    small: 9.4,
    body: 11,
    h4: 12.3,
    h3: 13.8,
    h2: 17.2,
    h1: 21.5,
    title: 28.7,
  });
});

it('lays a document out by its letters, its length and its columns', () => {
  expect(['ب'.repeat(30) + 'a'.repeat(70), 'ب'.repeat(29) + 'a'.repeat(71), '12'].map(isRtl)).toEqual([
    true,
    false,
    false,
  ]);
  const sections = (count: number) => Array.from({ length: count }, () => ({ level: 2, text: '' }));
  expect(layoutFor('report', { words: 1250, sections: sections(4) })).toEqual({
    cover: true,
    contents: true,
  });
  expect(layoutFor('plan', { words: 800, sections: sections(6) })).toEqual({ cover: true, contents: true });
  expect(layoutFor('letter', { words: 5000, sections: sections(9) })).toEqual({
    cover: false,
    contents: false,
  });
  const rows = [
    ['1,234.5', '-$12', 'EUR', ''],
    ['45 %', '3.2M', '12', ''],
    ['', '5 EUR'],
  ];
  expect(numericColumns(rows, 4)).toEqual([true, true, false, false]);
  expect(numericColumns([['WE 1', 'EUR 40']], 2)).toEqual([false, true]);
  const sums = ['7 × 4', '28', '6 × 9', '54'];
  expect(numbersAtRight([['Sum', 'Result', 'Next', 'Last'], sums])).toEqual([false, true, false, true]);
  const pairs = [['Sum', 'Result', 'Sum', 'Result'], sums];
  expect(numbersAtRight(pairs)).toEqual([false, false, false, false]);
  const [sum = 0, result = 0] = layOutTable(pairs, WIDTH.upright, 10).shares;
  expect(result).toBeGreaterThan(2 * sum);
  expect(anchorId('Résumé & Goals', 2)).toBe('s2-résumé-goals');
  expect(anchorId('…', 3)).toBe('s3-section');
  const day = new Date(2025, 11, 21);
  expect([dateLine(day, 'en-GB'), dateLine(day, 'ar-EG')]).toEqual(['21 December 2025', '٢١ ديسمبر ٢٠٢٥']);
});

describe("the user's colour", () => {
  const remember = (...texts: string[]) => saveMemory(texts.map((text) => ({ text, source: 'typed' })));

  it('is the one asked for, else a remembered one, else that of the brand', () => {
    expect(personalAccent('#abc')).toEqual({ hex: 'AABBCC', from: 'asked' });
    expect(personalAccent('in dark green please')).toEqual({ hex: '1E5B3A', from: 'asked' });
    expect(personalAccent('كحلي')).toEqual({ hex: '1F2A5A', from: 'asked' });
    expect(personalAccent('a nice one')).toBeNull();
    onTestFinished(brandColour.override(() => '#0f766e'));
    remember('I like teal', 'The sky has a blue colour');
    expect(personalAccent()).toEqual({ hex: '0F766E', from: 'brand kit' });
    remember('Our brand colour is orange');
    expect(personalAccent('a nice one')).toEqual({ hex: 'C2410C', from: 'memory' });
  });

  it('is left out when its sources fail', () => {
    onTestFinished(
      brandColour.override(() => {
        throw new Error('locked');
      }),
    );
    expect(personalAccent()).toBeNull();
  });
});

it('takes what stands below a title for its other half where the paper says everything twice', () => {
  const titleOf = (about: string, text: string) =>
    textOf(prepareDraft(`# Menu\n\n${about}\n\n${text}`, {}).title);
  const menu = '| Tea | شاي |\n|---|---|\n| Coffee | قهوة |';
  expect(titleOf('قائمة الطعام', menu)).toBe('Menu\nقائمة الطعام');
  expect(titleOf('قائمة الطعام', 'Tea\n\nCoffee\n\nSoup\n\nRice')).toBe('Menu');
  expect(titleOf('For the garden', menu)).toBe('Menu');
});
