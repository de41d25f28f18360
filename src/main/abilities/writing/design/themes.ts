// The looks that documents have: fonts, colours and sizes, the same in Word, PDF and HTML.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { DocumentKind } from './kinds.ts';

/** Colours are six upper-case hexadecimal digits. */
export interface DocTheme {
  id: 'classic' | 'editorial' | 'fresh';
  /** For pages. */
  bodyFont: string;
  headingFont: string;
  /** Word takes one name. */
  wordBody: string;
  wordHeading: string;
  ink: string;
  /** Secondary text. */
  muted: string;
  accent: string;
  accentSoft: string;
  /** Lines and borders. */
  rule: string;
  /** Every other row of a table. */
  zebra: string;
  /** Of the body, in points. */
  base: number;
  /** Tables are read from afar too, as the prices of a notice are. */
  hasLargeTables?: boolean;
}

/** Also of Arabic papers, whose names and numbers in other letters look like the Arabic around them. */
export const SANS = '"Segoe UI", "Segoe UI Variable Text", Calibri, Arial, sans-serif';
const SANS_HEADING = '"Segoe UI Semibold", "Segoe UI Variable Display", "Segoe UI", Calibri, sans-serif';

const THEMES: Record<DocTheme['id'], DocTheme> = {
  classic: {
    id: 'classic',
    bodyFont: SANS,
    headingFont: SANS_HEADING,
    wordBody: 'Calibri',
    wordHeading: 'Segoe UI Semibold',
    ink: '1D2433',
    muted: '5B6475',
    accent: '1F4E79',
    accentSoft: 'EAF1F8',
    rule: 'D5DCE6',
    zebra: 'F6F8FB',
    base: 10.5,
  },
  editorial: {
    id: 'editorial',
    bodyFont: 'Cambria, Georgia, "Times New Roman", serif',
    headingFont: '"Segoe UI Semibold", "Segoe UI", Calibri, sans-serif',
    wordBody: 'Cambria',
    wordHeading: 'Segoe UI Semibold',
    ink: '1F1F1F',
    muted: '5E5E5E',
    accent: '3A4A5C',
    accentSoft: 'F1F3F5',
    rule: 'D9DCE0',
    zebra: 'F7F7F8',
    base: 11,
  },
  fresh: {
    id: 'fresh',
    bodyFont: SANS,
    headingFont: SANS_HEADING,
    wordBody: 'Calibri',
    wordHeading: 'Segoe UI Semibold',
    ink: '17232B',
    muted: '52606B',
    accent: '0F766E',
    accentSoft: 'E8F5F3',
    rule: 'D3E3E0',
    zebra: 'F4FAF9',
    base: 10.5,
  },
};

const THEME_OF: Record<DocumentKind, DocTheme['id']> = {
  report: 'classic',
  plan: 'fresh',
  letter: 'editorial',
  cv: 'editorial',
  notes: 'fresh',
  notice: 'classic',
};

export function themeFor(kind: DocumentKind): DocTheme {
  return THEMES[THEME_OF[kind]];
}

const SCALE = 1.25;

/** Sizes in points. */
export function typeScale(base: number) {
  const size = (factor: number) => roundTo(base * factor, 1);
  return {
    small: size(0.85),
    body: base,
    h4: size(SCALE ** 0.5),
    h3: size(SCALE),
    h2: size(SCALE ** 2),
    h1: size(SCALE ** 3),
    title: size(SCALE ** 4.3),
  };
}

/** Of the title and the headings by their level, in points. A letter's subject is its largest line. */
export function headingType(kind: DocumentKind, base: number): { title: number; levels: number[] } {
  const { body, h4, h3, h2, h1, title } = typeScale(base);
  if (kind === 'letter') return { title: h3, levels: [h3, h4, body, body, body, body] };
  if (kind === 'cv') return { title, levels: [h1, body + 1, body + 0.5, body, body, body] };
  return { title: kind === 'notice' ? h1 : title, levels: [h1, h2, h3, h4, body, body] };
}

/** Of a table that fits its page, in points. */
export const tableType = ({ base, hasLargeTables }: DocTheme) =>
  hasLargeTables ? base : roundTo(typeScale(base).small + 0.5, 1);

const MIN_CONTRAST = 4.5;
const DARKER = 0.88;
const MAX_STEPS = 20;
const SOFT_SHARE = 0.1;

function contrastWithWhite(channels: readonly number[]): number {
  const [red = 0, green = 0, blue = 0] = channels.map((channel) => {
    const share = channel / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 1.05 / (0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05);
}

const hex = (channels: readonly number[]) =>
  channels
    .map((channel) => channel.toString(16).padStart(2, '0'))
    .join('')
    .toUpperCase();

/** In the user's own colour, made dark enough for white text to be read on it. */
export function withAccent(theme: DocTheme, accent = ''): DocTheme {
  const digits = accent.trim().replace(/^#/, '');
  if (!/^[\da-f]{6}$/i.test(digits)) return theme;
  let channels = [0, 2, 4].map((at) => Number.parseInt(digits.slice(at, at + 2), 16));
  for (let step = 0; step < MAX_STEPS && contrastWithWhite(channels) < MIN_CONTRAST; step++)
    channels = channels.map((channel) => Math.round(channel * DARKER));
  const soft = channels.map((channel) => Math.round(255 - (255 - channel) * SOFT_SHARE));
  return { ...theme, accent: hex(channels), accentSoft: hex(soft) };
}

/** How far in a list's text stands, in points: behind its mark, which is as large as its letters. */
export const listIndent = (base: number) => Math.max(18, Math.round(typeScale(base).body * 1.6));
