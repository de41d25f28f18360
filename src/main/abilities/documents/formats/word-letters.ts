// Changes how the letters of a Word document look, in its own file: those of some words, or the size of all.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { partText } from './document-package.ts';
import { MAIN_TEXT, paragraphsOf, partsToChange, patternFor, TEXTS } from './word-edit.ts';
import { attribute, elementsOf, textOfAll, type Span } from './xml.ts';

export interface TextFormat {
  bold?: boolean;
  italic?: boolean;
  /** In points. */
  size?: number;
  font?: string;
  /** "#C00000". */
  color?: string;
  highlight?: boolean;
}

export interface LettersToChange extends TextFormat {
  /** Empty for all of the document. `size` is then that of most of its text, and the rest keeps its distance to that. */
  find: string;
}

/** Word reads them in this order alone. */
const ORDER =
  'rStyle rFonts b bCs i iCs caps smallCaps strike dstrike outline shadow emboss imprint noProof snapToGrid vanish webHidden color spacing w kern position sz szCs highlight u effect bdr shd fitText vertAlign rtl cs em lang eastAsianLayout specVanish oMath rPrChange'.split(
    ' ',
  );
/** A tracked change holds the traits from before it. */
const LOOK = String.raw`<w:rPr>((?:<w:rPrChange\b[^]*?</w:rPrChange>|(?!</w:rPr>)[^])*)</w:rPr>`;
const RUN_HEAD = new RegExp(String.raw`^(<w:r(?:\s[^<>]*)?>)(?:${LOOK})?`);
const OF_LOOK = /<w:(\w+)(?:\s[^<>]*)?(?:\/>|(?<!\/)>.*?<\/w:\1>)/gs;

function propertiesOf({ bold, italic, size, font, color, highlight }: TextFormat): Map<string, string> {
  const made = new Map<string, string>();
  const put = (names: string, value: string | undefined) => {
    if (value !== undefined) for (const name of names.split(' ')) made.set(name, `<w:${name} ${value}/>`);
  };
  put('b bCs', bold === undefined ? undefined : `w:val="${Number(bold)}"`);
  put('i iCs', italic === undefined ? undefined : `w:val="${Number(italic)}"`);
  put('sz szCs', size === undefined ? undefined : `w:val="${Math.round(size * 2)}"`);
  const face = font && escapeXml(font);
  put('rFonts', face ? `w:ascii="${face}" w:hAnsi="${face}" w:cs="${face}"` : undefined);
  put('color', color ? `w:val="${color.replace('#', '').toUpperCase()}"` : undefined);
  put('highlight', highlight ? 'w:val="yellow"' : undefined);
  return made;
}

function withLook(run: string, look: ReadonlyMap<string, string>): string {
  const [head = '', opening = '', inside = ''] = RUN_HEAD.exec(run) ?? [];
  const all = new Map(Array.from(inside.matchAll(OF_LOOK), ([element, name = '']) => [name, element]));
  for (const [name, element] of look) all.set(name, element);
  const sorted = [...all].toSorted(([one], [other]) => ORDER.indexOf(one) - ORDER.indexOf(other));
  const properties = sorted.map(([, element]) => element).join('');
  return `${opening}<w:rPr>${properties}</w:rPr>${run.slice(head.length)}`;
}

/** A run with the hits in runs of their own. `pieces` are its texts and breaks, with their places in all of the part. */
function splitRun(
  xml: string,
  run: Span,
  pieces: readonly (Span & { text: string; from: number })[],
  hits: readonly Span[],
  look: ReadonlyMap<string, string>,
): string {
  const whole = xml.slice(run.start, run.end);
  const [head = ''] = RUN_HEAD.exec(whole) ?? [];
  const parts: { isHit: boolean; content: string }[] = [];
  const add = (isHit: boolean, content: string) => {
    const last = parts.at(-1);
    if (last?.isHit === isHit) last.content += content;
    else if (content) parts.push({ isHit, content });
  };
  let at = run.start + head.length;
  for (const { start, end, text, from } of pieces) {
    add(parts.at(-1)?.isHit ?? false, xml.slice(at, start));
    at = end;
    const edges = hits.flatMap((hit) => [hit.start - from, hit.end - from]);
    const cuts = [0, ...edges.filter((edge) => edge > 0 && edge < text.length), text.length];
    for (const [index, cut] of cuts.slice(0, -1).entries()) {
      const isHit = hits.some((hit) => hit.start <= from + cut && hit.end > from + cut);
      const own = cuts.length === 2;
      const cutOut = escapeXml(text.slice(cut, cuts[index + 1]));
      add(isHit, own ? xml.slice(start, end) : `<w:t xml:space="preserve">${cutOut}</w:t>`);
    }
  }
  add(parts.at(-1)?.isHit ?? false, xml.slice(at, run.end - '</w:r>'.length));
  return parts
    .map(({ isHit, content }) => {
      const made = `${head}${content}</w:r>`;
      return isHit ? withLook(made, look) : made;
    })
    .join('');
}

function formatIn(
  xml: string,
  pattern: RegExp,
  look: ReadonlyMap<string, string>,
): { xml: string; count: number } {
  let count = 0;
  const edits: (Span & { text: string })[] = [];
  for (const { pieces, start, end, isCopy } of paragraphsOf(xml)) {
    const text = pieces.map((piece) => piece.text).join('');
    const hits = Array.from(text.matchAll(pattern), ({ 0: found, index }) => ({
      start: index,
      end: index + found.length,
    }));
    if (hits.length === 0) continue;
    if (!isCopy) count += hits.length;
    let from = 0;
    const placed = pieces.map((piece) => ({
      ...piece,
      from: (from += piece.text.length) - piece.text.length,
    }));
    for (const { index, 0: run } of xml
      .slice(start, end)
      .matchAll(/<w:r(?:\s[^<>]*)?>(?:(?!<w:r[\s>]).)*?<\/w:r>/gs)) {
      const span = { start: start + index, end: start + index + run.length };
      const own = placed.filter((piece) => piece.start >= span.start && piece.end <= span.end);
      const isHit = own.some((piece) =>
        hits.some((hit) => hit.start < piece.from + piece.text.length && hit.end > piece.from),
      );
      if (isHit) edits.push({ ...span, text: splitRun(xml, span, own, hits, look) });
    }
  }
  let written = '';
  let at = 0;
  for (const edit of edits.toSorted((one, other) => one.start - other.start)) {
    if (edit.start < at) continue;
    written += xml.slice(at, edit.start) + edit.text;
    at = edit.end;
  }
  return { xml: written + xml.slice(at), count };
}

const sizeIn = (xml: string, name: string) =>
  Number(new RegExp(`<w:${name} w:val="(\\d+)"`).exec(xml)?.[1]) || 0;
/** Where nothing names a size, Word takes 10 points. */
const WORDS_OWN = 20;

/** The size of most of the text, in half points. */
function usualSize(text: string, styles: string): number {
  const name = isRtl(textOfAll(text, 'w:t')) ? 'szCs' : 'sz';
  const byId = new Map(
    Array.from(elementsOf(styles, 'w:style'), (style) => [attribute(style, 'w:styleId'), style]),
  );
  const plain = sizeIn(/<w:rPrDefault>.*?<\/w:rPrDefault>/s.exec(styles)?.[0] ?? '', name) || WORDS_OWN;
  const sizeOfStyle = (id: string, depth = 0): number => {
    const content = byId.get(id)?.content ?? '';
    const base = /<w:basedOn w:val="([^"]*)"/.exec(content)?.[1];
    return sizeIn(content, name) || (base && depth < 10 ? sizeOfStyle(base, depth + 1) : 0);
  };
  const [normal = ''] =
    [...byId].find(
      ([, style]) => attribute(style, 'w:default') === '1' && attribute(style, 'w:type') === 'paragraph',
    ) ?? [];
  const letters = new Map<number, number>();
  for (const [paragraph] of text.matchAll(/<w:p(?:\s[^<>]*)?(?<!\/)>.*?<\/w:p>/gs)) {
    const style = /<w:pStyle w:val="([^"]*)"/.exec(paragraph)?.[1] ?? normal;
    for (const [run] of paragraph.matchAll(/<w:r(?:\s[^<>]*)?>.*?<\/w:r>/gs)) {
      const size = sizeIn(run, name) || sizeOfStyle(style) || plain;
      letters.set(size, (letters.get(size) ?? 0) + textOfAll(run, 'w:t').length);
    }
  }
  const [[most] = [plain]] = [...letters].toSorted(([, one], [, other]) => other - one);
  return most;
}

const SIZED = /^word\/(?:document|styles|numbering|header\d*|footer\d*|footnotes|endnotes)\.xml$/;
const SIZES = /(<w:(?:sz|szCs) w:val=")(\d+)/g;
/** Lines and rows whose height does not follow their letters. */
const HEIGHTS = /<w:(?:spacing|trHeight)\s[^<>]*="exact"[^<>]*>/g;

function withAllSized(parts: readonly ArchivePart[], size: number): ArchivePart[] {
  const usual = usualSize(partText(parts, MAIN_TEXT), partText(parts, 'word/styles.xml'));
  const wanted = Math.round(size * 2);
  const larger = wanted / usual;
  // A title stays larger than the text by as much as it was, or it would fill the page.
  const sized = (old: number) => Math.round(old > usual ? wanted + old - usual : old * larger);
  return parts.map((part) => {
    if (!SIZED.test(part.name)) return part;
    const xml = part.data
      .toString()
      .replace(SIZES, (_, before: string, old: string) => before + sized(Number(old)))
      .replace(HEIGHTS, (tag) =>
        tag.replace(
          /(\sw:(?:line|val)=")(\d+)/,
          (_, before: string, old: string) => before + Math.round(Number(old) * larger),
        ),
      );
    const defaults = /<w:rPrDefault>.*?<\/w:rPrDefault>/s.exec(xml)?.[0];
    const isUnsized = part.name === 'word/styles.xml' && !sizeIn(defaults ?? '', 'sz');
    const own = `<w:sz w:val="${sized(WORDS_OWN)}"/><w:szCs w:val="${sized(WORDS_OWN)}"/>`;
    const whole = isUnsized
      ? xml.replace(/(<w:rPrDefault>\s*<w:rPr>.*?)(<w:(?:highlight|u|lang)\b|<\/w:rPr>)/s, `$1${own}$2`)
      : xml;
    return { ...part, data: Buffer.from(whole) };
  });
}

/** Writes no file. Throws a reason that the model can act on. */
export function formatDocx(bytes: Buffer, wanted: LettersToChange): { bytes: Buffer; count: number } {
  const parts = partsToChange(bytes);
  const isWhole = !wanted.find;
  const sized = isWhole && wanted.size ? withAllSized(parts, wanted.size) : parts;
  const look = propertiesOf(isWhole ? { ...wanted, size: undefined } : wanted);
  if (look.size === 0) return { bytes: writeArchive(sized), count: 1 };
  const pattern = isWhole ? /[^]+/gu : patternFor({ ...wanted, matchCase: false });
  let count = 0;
  const changed = sized.map((part) => {
    if (!TEXTS.test(part.name)) return part;
    const done = formatIn(part.data.toString(), pattern, look);
    count += done.count;
    return done.count > 0 ? { ...part, data: Buffer.from(done.xml) } : part;
  });
  return { bytes: count > 0 ? writeArchive(changed) : bytes, count };
}
