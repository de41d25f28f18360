// The marks by which the model cites documents, such as "[S1 p4]". People are given the file's name instead.
import { isRtl } from '../../../shared/language/direction.ts';
import { isSameName } from '../../../shared/language/names.ts';
import { escapeRegExp } from '../../../shared/text/strings.ts';

/** A document that a tool showed under a mark. */
export interface CitedSource {
  /** "S1" */
  id: string;
  /** The folder that counts its own documents from S1: "[Acme, S1 p2]". */
  folder?: string;
  name: string;
  /** Its numbers are those of real pages. */
  paged: boolean;
}

const MARK = /\s*\[([^[\]\n]*\bS\d+\b[^[\]\n]*)\]/gi;
const PLACE = /(?:([^;,]+),\s*)?\b(S\d+)\b(?:[\s,]+(?:p|pp|pg|page)?\.?\s*(\d+))?/gi;
/** A name this shortly before a mark need not be said again. */
const NAMED_BEFORE_CHARS = 120;

/** Adds those that are not there yet. */
export function noteCited(known: CitedSource[], cited: readonly CitedSource[] = []): void {
  for (const source of cited) {
    const { id, folder, name } = source;
    if (!known.some((other) => other.id === id && other.folder === folder && other.name === name))
      known.push(source);
  }
}

/** The documents that a mark can mean: several where two folders count from S1 and it names neither. */
function sourcesOf(sources: readonly CitedSource[], id: string, folder = ''): CitedSource[] {
  const ofId = sources.filter((source) => isSameName(source.id, id));
  const exact = ofId.filter((source) => isSameName(source.folder ?? '', folder));
  return exact.length > 0 ? exact : ofId;
}

/** "Haus Frisch asks for 2,950 €" names "Haus Frisch.txt" as well. */
function isNamedIn(text: string, { name }: CitedSource): boolean {
  const called = escapeRegExp(name.replace(/(?<=.)\.\w+$/, ''));
  return new RegExp(String.raw`(?<![\p{L}\p{N}])${called}(?![\p{L}\p{N}])`, 'u').test(text);
}

/** Puts the names and pages of the sources in the place of their marks. A mark that may mean several is left out. */
export function nameSources(text: string, sources: readonly CitedSource[]): string {
  if (sources.length === 0) return text;
  const page = isRtl(text) ? 'صفحة' : 'page';
  return text.replace(MARK, (mark, inside: string, at: number) => {
    const before = text.slice(Math.max(0, at - NAMED_BEFORE_CHARS), at);
    let isKnown = false;
    const places = Array.from(inside.matchAll(PLACE), ([, folder, id = '', number]) => {
      const [source, another] = sourcesOf(sources, id, folder);
      isKnown ||= source !== undefined;
      if (!source || another) return '';
      const name = isNamedIn(before, source) ? [] : [source.name];
      return [...name, ...(source.paged && number ? [`${page} ${number}`] : [])].join(
        isRtl(text) ? '، ' : ', ',
      );
    });
    const named = [...new Set(places)].filter(Boolean).join('; ');
    return isKnown ? named && ` (${named})` : mark;
  });
}
