// The words for a folder's kind, its items and their parts, and for what could not be done.
import type { FolderEntryView, FolderKind } from '../../../shared/folders/folder.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { upperFirst } from '../../../shared/text/strings.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { localeFor } from '../../kit/language/ui-language.ts';

export const folderKindLabels: Record<FolderKind, string> = {
  client: phrase('Client'),
  project: phrase('Project'),
  other: phrase('Folder'),
};

/** The units that a part's label can count. */
const UNITS = {
  page: phrase('page {n}'),
  part: phrase('part {n}'),
  slide: phrase('slide {n}'),
  chapter: phrase('chapter {n}'),
};

const SHEET_ROWS = /^sheet (?<name>.+), rows (?<from>\d+)-(?<to>\d+)$/s;
const SHEET_COLUMNS = /^sheet (?<name>.+), columns$/s;
const TABLE_ROWS = /^table, rows (?<from>\d+)-(?<to>\d+)$/;
const UNIT = /^(page|part|slide|chapter) (\d+)$/;

function isUnit(word: string | undefined): word is keyof typeof UNITS {
  return word !== undefined && Object.hasOwn(UNITS, word);
}

function sheetPartLabel(label: string, t: Translate): string {
  const sheetRows = SHEET_ROWS.exec(label)?.groups;
  if (sheetRows) return t('sheet {name}, rows {from}-{to}', sheetRows);
  const sheetColumns = SHEET_COLUMNS.exec(label)?.groups;
  if (sheetColumns) return t('sheet {name}, columns', sheetColumns);
  const tableRows = TABLE_ROWS.exec(label)?.groups;
  if (tableRows) return t('rows {from}-{to}', tableRows);
  if (label === 'table, columns') return t('columns');
  const [, unit, n = ''] = UNIT.exec(label) ?? [];
  return isUnit(unit) ? t(UNITS[unit], { n }) : t(label);
}

export function useSheetPartLabel(): (label: string) => string {
  const t = useTranslate();
  return (label) => sheetPartLabel(label, t);
}

export function useDateLabel(): (time: number) => string {
  const { code } = useUiLanguage();
  const format = new Intl.DateTimeFormat(localeFor(code, 'en-GB'), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  });
  return (time) => format.format(time);
}

/** A reason that stands alone. Most are written as the end of a sentence. */
export function reasonText(reason: Sayable, t: Translate): string {
  return upperFirst(t(reason));
}

export function filesText(count: number, t: Translate): string {
  return count === 1 ? t('1 file') : t('{n} files', { n: count });
}

export function sourceLabel({ origin, source }: FolderEntryView, t: Translate): string {
  if (origin === 'link') return source;
  if (origin === 'agent') return t('written by Dorvane');
  if (origin === 'paste') return t('pasted');
  if (origin === 'note') return t('written in the folder');
  return source.split(/[/\\]/).at(-1) ?? '';
}
