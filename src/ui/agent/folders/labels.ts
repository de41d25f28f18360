// The words for a folder's kind and its items, and for what could not be done.
import type { FolderEntryView, FolderKind } from '../../../shared/folders/folder.ts';
import { asSaid, type Sayable } from '../../../shared/language/said.ts';
import { upperFirst } from '../../../shared/text/strings.ts';
import { localeFor } from '../../../shared/language/local-times.ts';
import { useUiLanguage } from '../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../kit/language/phrase.ts';

export const folderKindLabels: Record<FolderKind, string> = {
  client: phrase('Client'),
  project: phrase('Project'),
  other: phrase('Folder'),
};

export function useDateLabel(): (time: number) => string {
  const { code } = useUiLanguage();
  const format = new Intl.DateTimeFormat(localeFor(code, 'en-GB'), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  });
  return (time) => format.format(time);
}

/** Within its own file, a table need not be called one. */
const OF_TABLE: Readonly<Record<string, string | undefined>> = {
  'table, rows {from}-{to}': phrase('rows {from}-{to}'),
  'table, columns': phrase('columns'),
};

export function partLabel(label: Sayable, t: Translate): string {
  const { text, values } = asSaid(label);
  return t({ text: OF_TABLE[text] ?? text, values });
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
