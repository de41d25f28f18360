// Reads Markdown release notes into releases and their sections, line by line.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { Release, ReleaseSection } from '../../../../shared/updates/release.ts';

const VERSION = String.raw`\d+\.[A-Za-z0-9.+-]*[A-Za-z0-9]`;
const DATE = String.raw`\s+[—–(-]?\s*(.*?)\)?`;
const RELEASE_HEADING = new RegExp(String.raw`^#{1,2}\s+v?(${VERSION})(?:${DATE})?$`);
const HEADING = /^#{1,2}(?!#)/;
const SUB_HEADING = /^#{3,}\s*(.*)$/;
const BULLET = /^\s{0,8}[-*+]\s+(.*)$/;
const BREAK = /^\s{0,3}(?:-{3,}|\*{3,}|_{3,})$/;
const FENCE = /^\s*(```|~~~)/;

const LINK = /\[([^\]]*)\]\([^)]*\)/g;
const INLINE_MARKS = [LINK, /\*\*(.+?)\*\*/g, /__(.+?)__/g, /`([^`]+)`/g, /\*([^*\n]+)\*/g];

function strip(text: string): string {
  const bare = INLINE_MARKS.reduce((rest, mark) => rest.replace(mark, '$1'), text);
  return collapseSpaces(bare);
}

function emptySection(heading = ''): ReleaseSection {
  return { heading, bullets: [], prose: [] };
}

class NotesParser {
  readonly releases: Release[] = [];
  /** While none is open, whatever is read is dropped with its section. */
  #release: Release | undefined;
  #section = emptySection();
  #text: { kind: 'bullets' | 'prose'; lines: string[] } | undefined;
  #code: { marker: string; lines: string[] } | undefined;

  read(rawLine: string): void {
    if (this.#code) {
      if (rawLine.trimStart().startsWith(this.#code.marker)) this.#endCode();
      else this.#code.lines.push(rawLine);
      return;
    }
    const line = rawLine.trimEnd();
    const [marker, subHeading, item] = [FENCE, SUB_HEADING, BULLET].map((pattern) => pattern.exec(line)?.[1]);
    if (marker) this.#beginCode(marker);
    else if (HEADING.test(line)) this.#beginRelease(line);
    else if (subHeading !== undefined) this.#beginSection(strip(subHeading));
    else if (line === '' || BREAK.test(line)) this.#endText();
    else if (item !== undefined) this.#beginBullet(item);
    else (this.#text ??= { kind: 'prose', lines: [] }).lines.push(line);
  }

  end(): void {
    this.#endCode();
    this.#beginSection();
  }

  #beginRelease(heading: string): void {
    this.#beginSection();
    const [, version, date = ''] = RELEASE_HEADING.exec(heading) ?? [];
    this.#release = version ? { version, date: date.trim(), sections: [] } : undefined;
    if (this.#release) this.releases.push(this.#release);
  }

  #beginSection(heading = ''): void {
    this.#endText();
    const ended = this.#section;
    if (ended.bullets.length > 0 || ended.prose.length > 0) this.#release?.sections.push(ended);
    this.#section = emptySection(heading);
  }

  #beginBullet(item: string): void {
    this.#endText();
    this.#text = { kind: 'bullets', lines: [item] };
  }

  #beginCode(marker: string): void {
    this.#endText();
    this.#code = { marker, lines: [] };
  }

  #endText(): void {
    const text = strip(this.#text?.lines.join(' ') ?? '');
    if (this.#text && text) this.#section[this.#text.kind].push(text);
    this.#text = undefined;
  }

  #endCode(): void {
    const code = this.#code?.lines.join('\n').trimEnd();
    this.#code = undefined;
    if (!code) return;
    this.#section.prose.push(code);
    (this.#section.code ??= []).push(code);
  }
}

export function parseChangelog(text: unknown): Release[] {
  if (typeof text !== 'string') return [];
  const parser = new NotesParser();
  for (const line of text.split(/\r?\n/)) parser.read(line);
  parser.end();
  return parser.releases;
}
