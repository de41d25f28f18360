// As much XML as reading documents needs. It is forgiving, takes time in proportion to its input, and expands no
// entities but the predefined ones.

const TAG = /<(\/?)([^\s/<>]+)(?=[\s/>])([^<>]*)>/g;
const ENTITY = /&(?:(lt|gt|quot|apos|amp)|#(\d+)|#x([\da-fA-F]+));/g;
const NAMED: Record<string, string> = { lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' };
const MAX_CODE_POINT = 0x10ffff;

export interface XmlTag {
  name: string;
  kind: 'open' | 'close' | 'empty';
  attributes: string;
  start: number;
  end: number;
}

export interface Span {
  start: number;
  end: number;
}

export interface XmlElement {
  attributes: string;
  /** As it is written, with its tags. */
  content: string;
}

export function decodeEntities(text: string): string {
  return text.replace(ENTITY, (written, name?: string, decimal?: string, hex?: string) => {
    if (name) return NAMED[name] ?? written;
    const code = Number(decimal ?? `0x${hex}`);
    return code <= MAX_CODE_POINT ? String.fromCodePoint(code) : written;
  });
}

export function* tagsOf(xml: string): Generator<XmlTag> {
  for (const { 0: written, 1: slash, 2: name = '', 3: rest = '', index } of xml.matchAll(TAG)) {
    const isEmpty = rest.endsWith('/');
    const kind = slash ? 'close' : isEmpty ? 'empty' : 'open';
    yield {
      name,
      kind,
      attributes: (isEmpty ? rest.slice(0, -1) : rest).trim(),
      start: index,
      end: index + written.length,
    };
  }
}

/**
 * The elements of one name, which does not nest in itself. Without a prefix, the name matches any, and what has another prefix
 * inside one of them, such as the "x14:table" of a "table", is a part of that.
 */
export function* elementsOf(xml: string, name: string): Generator<XmlElement> {
  let opened: XmlTag | undefined;
  for (const tag of tagsOf(xml)) {
    if (tag.name !== name && !tag.name.endsWith(`:${name}`)) continue;
    if (opened && tag.name !== opened.name) continue;
    if (tag.kind === 'empty') yield { attributes: tag.attributes, content: '' };
    if (tag.kind === 'close' && opened)
      yield { attributes: opened.attributes, content: xml.slice(opened.end, tag.start) };
    opened = tag.kind === 'open' ? tag : undefined;
  }
}

/** Where the elements of one name stand, without those that lie in another one of them. */
export function* spansOf(xml: string, name: string): Generator<Span> {
  let depth = 0;
  let start = 0;
  for (const tag of tagsOf(xml)) {
    if (tag.name !== name) continue;
    if (tag.kind === 'open' && depth++ === 0) start = tag.start;
    if (tag.kind === 'close' && --depth === 0) yield { start, end: tag.end };
  }
}

/** What takes the place of a piece of a text. */
export interface Splice extends Span {
  text: string;
}

export function spliced(xml: string, splices: readonly Splice[]): string {
  const pieces: string[] = [];
  let from = 0;
  // Sorting keeps the order of those that go into the same place.
  for (const { start, end, text } of splices.toSorted((one, other) => one.start - other.start)) {
    pieces.push(xml.slice(from, start), text);
    from = end;
  }
  return pieces.join('') + xml.slice(from);
}

export function textOfAll(xml: string, name: string): string {
  return Array.from(elementsOf(xml, name), ({ content }) => decodeEntities(content)).join('');
}

/** By the name of their attribute. Making one takes longer than using it, and a sheet has a million. */
const ATTRIBUTES = new Map<string, RegExp>();

function attributePattern(name: string): RegExp {
  const known = ATTRIBUTES.get(name);
  if (known) return known;
  const pattern = new RegExp(String.raw`(?:^|\s)${name}\s*=\s*(?:"([^"]*)"|'([^']*)')`, 'i');
  ATTRIBUTES.set(name, pattern);
  return pattern;
}

/** Empty when it is absent. `name` may be a pattern. */
export function attribute({ attributes }: { attributes: string }, name: string): string {
  const [, double, single] = attributePattern(name).exec(attributes) ?? [];
  return decodeEntities(double ?? single ?? '');
}
