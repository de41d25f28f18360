// The parts of a Word document beside its text: styles, numbering, footer, relationships and properties.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { hasRtlLetter } from '../../../../shared/language/direction.ts';
import {
  contentTypes,
  DECLARATION,
  OFFICE_RELATIONS,
  PACKAGE,
  relationship,
  relationships,
} from '../../documents/formats/document-package.ts';
import type { Draft } from '../design/draft.ts';
import { hasTallLines } from '../design/fill.ts';
import { textRoom } from '../design/paper.ts';
import type { DocumentKind } from '../design/kinds.ts';
import { headingType, tableType, typeScale } from '../design/themes.ts';
import type { DocPicture } from './picture.ts';

const WORD = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main';
const CORE_TYPE = 'application/vnd.openxmlformats-package.core-properties+xml';
const OFFICE_TYPE = 'application/vnd.openxmlformats-officedocument';
const FORMULAS = 'http://schemas.openxmlformats.org/officeDocument/2006/math';
export const NAMESPACES = `xmlns:w="${WORD}" xmlns:r="${OFFICE_RELATIONS}" xmlns:m="${FORMULAS}"`;

/** Of the letters of an Arabic document. */
const ARABIC_FONT = 'Segoe UI';
/** For a number that stands among them: it runs from left to right, and is as large as they are. */
export const AMONG_ARABIC = '<w:cs/>';
const MONOSPACED = '<w:rFonts w:ascii="Consolas" w:hAnsi="Consolas"/>';
/** Of the text around, since its letters are wide. */
const CODE = 0.885;
const FOOTER_CHARS = 90;

/** In a point. Word measures lengths in them. */
export const TWIPS = 20;

const halfPoints = (points: number) => Math.round(points * 2);

function sizeXml(points: number): string {
  return `<w:sz w:val="${halfPoints(points)}"/><w:szCs w:val="${halfPoints(points)}"/>`;
}

export function border(side: string, style: string, size: number, space: number, color: string): string {
  return `<w:${side} w:val="${style}" w:sz="${size}" w:space="${space}" w:color="${color}"/>`;
}

export function shading(fill: string): string {
  return `<w:shd w:val="clear" w:color="auto" w:fill="${fill}"/>`;
}

/** As low as a line can be, since it only holds the next block off. */
export const BETWEEN_BLOCKS =
  '<w:p><w:pPr><w:spacing w:before="0" w:after="120" w:line="80" w:lineRule="exact"/></w:pPr></w:p>';

export function borders(side: string, style: string, size: number, space: number, color: string): string {
  return `<w:pBdr>${border(side, style, size, space, color)}</w:pBdr>`;
}

/** Of a paragraph's letters by its style, in points. */
export function typeOf(style: string, { theme, kind }: Draft): number {
  const { title, levels } = headingType(kind, theme.base);
  const { small, body, h4 } = typeScale(theme.base);
  const level = /^Heading(\d)$/.exec(style)?.[1];
  if (level) return levels[Number(level) - 1] ?? body;
  const others: Record<string, number> = {
    Title: title,
    Subtitle: h4,
    DocMeta: small,
    DorvaneTableCell: tableType(theme),
  };
  return others[style] ?? body;
}

const bold = '<w:b/><w:bCs/>';
const colour = (hex: string) => `<w:color w:val="${hex}"/>`;
const spacing = (before: number, after: number) => `<w:spacing w:before="${before}" w:after="${after}"/>`;

interface Style {
  id: string;
  name: string;
  basedOn?: string;
  next?: string;
  priority?: number;
  isQuick?: boolean;
  /** Of the paragraph and of its runs. The format fixes the order of what they hold. */
  paragraph?: string;
  run?: string;
}

function styleXml(type: 'paragraph' | 'character', style: Style): string {
  const { id, name, basedOn, next, priority, isQuick, paragraph, run } = style;
  const isDefault = id === 'Normal';
  const base = basedOn ?? (type === 'paragraph' && !isDefault ? 'Normal' : undefined);
  return [
    `<w:style w:type="${type}"${isDefault ? ' w:default="1"' : ''} w:styleId="${id}"><w:name w:val="${name}"/>`,
    base && `<w:basedOn w:val="${base}"/>`,
    next && `<w:next w:val="${next}"/>`,
    priority && `<w:uiPriority w:val="${priority}"/>`,
    isQuick && '<w:qFormat/>',
    paragraph && `<w:pPr>${paragraph}</w:pPr>`,
    run && `<w:rPr>${run}</w:rPr>`,
    '</w:style>',
  ]
    .filter(Boolean)
    .join('');
}

/** The part that is left of the room between lines and blocks, where that spares a page. */
const TIGHT = 0.65;

type HeadingLook = readonly [colour: 'ink' | 'accent' | 'muted', before: number, after: number];
const SMALL_HEADINGS: readonly HeadingLook[] = [
  ['muted', 200, 60],
  ['muted', 160, 40],
  ['muted', 160, 40],
];
/** By level, with the room around them. */
const HEADINGS: readonly HeadingLook[] = [
  ['ink', 360, 160],
  ['ink', 360, 120],
  ['accent', 260, 80],
  ...SMALL_HEADINGS,
];
const HEADINGS_OF: Partial<Record<DocumentKind, readonly HeadingLook[]>> = {
  letter: [['ink', 260, 80], ['ink', 240, 80], ['ink', 160, 40], ...SMALL_HEADINGS],
  cv: [['ink', 360, 160], ['accent', 200, 60], ['ink', 100, 20], ...SMALL_HEADINGS],
};

function headingStyles(
  { theme, kind, isTight, isCentred }: Draft,
  headingFonts: string,
  bidi: string,
): Style[] {
  const { levels } = headingType(kind, theme.base);
  const room = (twips: number) => Math.round(twips * (isTight ? TIGHT : 1));
  return (HEADINGS_OF[kind] ?? HEADINGS).map(([named, before, after], index) => {
    const [points = theme.base, color] = [levels[index], theme[named]];
    const line =
      index === 1 && kind !== 'letter' && !isCentred ? borders('bottom', 'single', 4, 3, theme.rule) : '';
    return {
      id: `Heading${index + 1}`,
      name: `heading ${index + 1}`,
      next: 'Normal',
      priority: 10 * (index + 1),
      isQuick: true,
      paragraph: `<w:keepNext/><w:keepLines/>${line}${bidi}${spacing(room(before), room(after))}<w:outlineLvl w:val="${index}"/>`,
      run: headingFonts + bold + colour(color) + sizeXml(points),
    };
  });
}

/** Lists, code and cells. Their looks hold for every theme. */
function plainStyles(cellSize: number, codeSize: number): Style[] {
  return [
    ...['Bullet', 'Number'].map((list) => ({
      id: `List${list}`,
      name: `List ${list}`,
      isQuick: true,
      paragraph: `<w:contextualSpacing/>`,
    })),
    {
      id: 'QuilletBlock',
      name: 'Code Block',
      paragraph:
        '<w:shd w:val="clear" w:color="auto" w:fill="F6F8FA"/><w:bidi w:val="0"/><w:ind w:left="200" w:right="200"/><w:contextualSpacing/>',
      run: MONOSPACED + sizeXml(codeSize),
    },
    {
      id: 'DorvaneTableCell',
      name: 'Table Cell',
      paragraph: '<w:spacing w:before="20" w:after="20" w:line="252" w:lineRule="auto"/>',
      run: sizeXml(cellSize),
    },
  ];
}

function paragraphStyles(draft: Draft, complexFont: string): Style[] {
  const { theme, rtl } = draft;
  const size = typeScale(theme.base);
  const { accent, muted, ink, rule, wordHeading } = theme;
  const bidi = rtl ? '<w:bidi/>' : '';
  const plainHeading = `<w:rFonts w:ascii="${wordHeading}" w:hAnsi="${wordHeading}"/>`;
  const heading = `<w:rFonts w:ascii="${wordHeading}" w:hAnsi="${wordHeading}" w:cs="${complexFont}"/>`;
  const start = rtl ? 'right' : 'left';
  const after = (twips: number) => `<w:spacing w:after="${twips}"/>`;
  return [
    { id: 'Normal', name: 'Normal', isQuick: true, paragraph: `<w:widowControl/>${bidi}` },
    {
      id: 'Title',
      name: 'Title',
      next: 'Subtitle',
      isQuick: true,
      paragraph: '<w:keepNext/><w:spacing w:after="80" w:line="240" w:lineRule="auto"/>',
      run: heading + bold + colour(ink) + sizeXml(headingType(draft.kind, theme.base).title),
    },
    {
      id: 'Subtitle',
      name: 'Subtitle',
      next: 'Normal',
      isQuick: true,
      paragraph: after(80),
      run: colour(muted) + sizeXml(size.h4),
    },
    {
      id: 'DocMeta',
      name: 'Document Date',
      next: 'Normal',
      paragraph: borders('bottom', 'single', 18, 10, accent) + after(360),
      run: colour(muted) + sizeXml(size.small),
    },
    {
      id: 'DocContents',
      name: 'Contents Entry',
      paragraph: borders('bottom', 'dotted', 4, 4, rule) + after(60),
    },
    {
      id: 'DocContentsSub',
      name: 'Contents Sub-entry',
      basedOn: 'DocContents',
      paragraph: '<w:ind w:left="360"/>',
      run: colour(muted),
    },
    ...headingStyles(draft, heading, bidi),
    {
      id: 'Quote',
      name: 'Quote',
      isQuick: true,
      paragraph: `${borders(start, 'single', 18, 12, accent)}<w:ind w:${start}="360"/>`,
      run: (rtl ? '' : '<w:i/>') + colour(muted),
    },
    {
      id: 'Callout',
      name: 'Callout',
      paragraph: '<w:keepLines/><w:contextualSpacing/>',
    },
    {
      id: 'ChartCaption',
      name: 'Chart Caption',
      paragraph: `<w:keepNext/>${spacing(200, 80)}`,
      run: plainHeading,
    },
    ...plainStyles(tableType(theme), theme.base * CODE),
  ];
}

export function stylesFor(draft: Draft): string {
  const { theme, rtl, isTight } = draft;
  // Of lines that stand close together: 240 is one line's own height.
  const line = hasTallLines(draft) ? 320 : Math.round(240 + 48 * (isTight ? TIGHT / 2 : 1));
  const { body } = typeScale(theme.base);
  // Names and numbers of other languages look like the Arabic around them.
  const font = rtl ? ARABIC_FONT : theme.wordBody;
  const characterStyles: Style[] = [
    {
      id: 'QuilletInline',
      name: 'Code',
      priority: 99,
      run: `${MONOSPACED}${sizeXml(body * CODE)}<w:shd w:val="clear" w:color="auto" w:fill="${theme.accentSoft}"/>`,
    },
    { id: 'Hyperlink', name: 'Hyperlink', priority: 99, run: `${colour(theme.accent)}<w:u w:val="single"/>` },
  ];
  return [
    `${DECLARATION}<w:styles ${NAMESPACES}><w:docDefaults><w:rPrDefault><w:rPr>`,
    `<w:rFonts w:ascii="${font}" w:hAnsi="${font}" w:cs="${font}"/>${colour(theme.ink)}`,
    `<w:sz w:val="${halfPoints(body)}"/><w:szCs w:val="${halfPoints(body + (rtl ? 1 : 0))}"/>`,
    '<w:lang w:val="en-GB" w:bidi="ar-EG"/></w:rPr></w:rPrDefault>',
    `<w:pPrDefault><w:pPr>${rtl ? '<w:bidi/>' : ''}<w:spacing w:after="${isTight ? 110 : 160}" w:line="${line}" w:lineRule="auto"/></w:pPr></w:pPrDefault></w:docDefaults>`,
    ...paragraphStyles(draft, font).map((style) => styleXml('paragraph', style)),
    ...characterStyles.map((style) => styleXml('character', style)),
    '</w:styles>',
  ].join('');
}

/** By level, with their fonts. */
const BULLETS: readonly [text: string, font: string][] = [
  ['\uF0B7', 'Symbol'],
  ['o', 'Courier New'],
  ['\uF0A7', 'Wingdings'],
  ['\uF0B7', 'Symbol'],
  ['o', 'Courier New'],
];
const NUMBER_FORMATS = ['decimal', 'lowerLetter', 'lowerRoman', 'decimal', 'lowerLetter'];

function levelXml(level: number, format: string, text: string, step: number, run = ''): string {
  return `<w:lvl w:ilvl="${level}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/><w:lvlJc w:val="left"/><w:pPr><w:ind w:left="${step * (level + 1)}" w:hanging="${step}"/></w:pPr>${run}</w:lvl>`;
}

export const BULLET_LIST = 1;
export const NUMBERED_LIST = 2;

/** A numbered list, each of which counts by itself. */
export interface OwnCount {
  instance: number;
  /** The level of its first item. */
  level: number;
  start: number;
}

/** `indent` is that of each level, in points. */
export function numberingXml(counts: readonly OwnCount[], indent: number): string {
  const step = indent * TWIPS;
  const bullets = BULLETS.map(([text, font], level) =>
    levelXml(
      level,
      'bullet',
      text,
      step,
      `<w:rPr><w:rFonts w:ascii="${font}" w:hAnsi="${font}" w:hint="default"/></w:rPr>`,
    ),
  );
  const numbers = NUMBER_FORMATS.map((format, level) => levelXml(level, format, `%${level + 1}.`, step));
  const instance = (id: number, abstract: number, overrides = '') =>
    `<w:num w:numId="${id}"><w:abstractNumId w:val="${abstract}"/>${overrides}</w:num>`;
  const ownCounts = counts.map((count) => {
    const starts = NUMBER_FORMATS.map(
      (_, level) =>
        `<w:lvlOverride w:ilvl="${level}"><w:startOverride w:val="${level === count.level ? count.start : 1}"/></w:lvlOverride>`,
    );
    return instance(count.instance, NUMBERED_LIST, starts.join(''));
  });
  return [
    `${DECLARATION}<w:numbering ${NAMESPACES}>`,
    `<w:abstractNum w:abstractNumId="1"><w:multiLevelType w:val="hybridMultilevel"/>${bullets.join('')}</w:abstractNum>`,
    `<w:abstractNum w:abstractNumId="2"><w:multiLevelType w:val="multilevel"/>${numbers.join('')}</w:abstractNum>`,
    instance(BULLET_LIST, BULLET_LIST),
    ...ownCounts,
    '</w:numbering>',
  ].join('');
}

/** Without a mode Word opens a file as one of its old versions would. The room below a paragraph adds to that above the next. */
export const SETTINGS = [
  `${DECLARATION}<w:settings ${NAMESPACES}><w:compat><w:doNotUseHTMLParagraphAutoSpacing/>`,
  '<w:compatSetting w:name="compatibilityMode" w:uri="http://schemas.microsoft.com/office/word" w:val="15"/>',
  '</w:compat></w:settings>',
].join('');

/** `pages` is the count that it bears until a program lays the document out. */
export function footerXml(title: string, draft: Draft, pages: number): string {
  const { theme, rtl } = draft;
  const end = textRoom(draft).width * TWIPS;
  const run = (content: string, more = '') =>
    `<w:r><w:rPr><w:color w:val="8A8F98"/><w:sz w:val="16"/><w:szCs w:val="16"/>${more}</w:rPr>${content}</w:r>`;
  const text = (written: string) => `<w:t xml:space="preserve">${escapeXml(written)}</w:t>`;
  const mark = (type: string) => run(`<w:fldChar w:fldCharType="${type}"/>`);
  const field = (name: string, result: number) =>
    [
      mark('begin'),
      run(`<w:instrText xml:space="preserve"> ${name} </w:instrText>`),
      mark('separate'),
      run(text(String(result))),
      mark('end'),
    ].join('');
  return [
    `${DECLARATION}<w:ftr ${NAMESPACES}><w:p><w:pPr>${borders('top', 'single', 4, 6, theme.rule)}`,
    `<w:tabs><w:tab w:val="right" w:pos="${end}"/></w:tabs>${rtl ? '<w:bidi/>' : ''}</w:pPr>`,
    run(text(title.slice(0, FOOTER_CHARS)), hasRtlLetter(title) ? '<w:rtl/>' : ''),
    run('<w:tab/>'),
    field('PAGE', 1),
    run(text(' / '), rtl ? '<w:rtl/>' : ''),
    field('NUMPAGES', pages),
    '</w:p></w:ftr>',
  ].join('');
}

export interface DocLink {
  id: string;
  target: string;
}

export const FOOTER_ID = 'rIdFooter1';

export function documentRels(links: readonly DocLink[], media: readonly DocPicture[]): string {
  return relationships([
    relationship('rId1', `${OFFICE_RELATIONS}/styles`, 'styles.xml'),
    relationship('rId2', `${OFFICE_RELATIONS}/numbering`, 'numbering.xml'),
    relationship('rId3', `${OFFICE_RELATIONS}/settings`, 'settings.xml'),
    relationship(FOOTER_ID, `${OFFICE_RELATIONS}/footer`, 'footer1.xml'),
    ...links.map(({ id, target }) =>
      relationship(id, `${OFFICE_RELATIONS}/hyperlink`, escapeXml(target), ' TargetMode="External"'),
    ),
    ...media.map(({ id, file }) => relationship(id, `${OFFICE_RELATIONS}/image`, file)),
  ]);
}

export const PACKAGE_RELS = relationships([
  relationship('rId1', `${OFFICE_RELATIONS}/officeDocument`, 'word/document.xml'),
  relationship('rId2', `${PACKAGE}/relationships/metadata/core-properties`, 'docProps/core.xml'),
  relationship('rId3', `${OFFICE_RELATIONS}/extended-properties`, 'docProps/app.xml'),
]);

export const CONTENT_TYPES = contentTypes({
  'word/document.xml': `${OFFICE_TYPE}.wordprocessingml.document.main+xml`,
  'word/styles.xml': `${OFFICE_TYPE}.wordprocessingml.styles+xml`,
  'word/numbering.xml': `${OFFICE_TYPE}.wordprocessingml.numbering+xml`,
  'word/settings.xml': `${OFFICE_TYPE}.wordprocessingml.settings+xml`,
  'word/footer1.xml': `${OFFICE_TYPE}.wordprocessingml.footer+xml`,
  'docProps/core.xml': CORE_TYPE,
  'docProps/app.xml': `${OFFICE_TYPE}.extended-properties+xml`,
});

export function coreProperties(title: string, author = ''): string {
  const creator = author.trim() && `<dc:creator>${escapeXml(author.trim())}</dc:creator>`;
  return `${DECLARATION}<cp:coreProperties xmlns:cp="${PACKAGE}/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/" xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"><dc:title>${escapeXml(title)}</dc:title>${creator}</cp:coreProperties>`;
}

export const APP_PROPERTIES = `${DECLARATION}<Properties xmlns="http://schemas.openxmlformats.org/officeDocument/2006/extended-properties"><Application>Dorvane</Application></Properties>`;
