// What a text leaves behind when it is changed: the mark of a template's field that it is only a stand-in, and boxes
// that have lost all their words.
import { isRtl } from '../../../../shared/language/direction.ts';
import { lettersRunning, RUN_LOOK } from './word-direction.ts';
import { type Span, spliced, tagsOf, textOfAll } from './xml.ts';

/** It holds a text box once more, for programs that cannot show the first. */
export const COPY = 'mc:Fallback';
const STAND_IN = /<w:showingPlcHdr\b[^<>]*\/>/;
const LOOK_OF_STAND_IN = /<w:rStyle w:val="[^"]*placeholder[^"]*"\/>/gi;
const HOLDERS = new Set(['mc:AlternateContent', 'w:drawing', 'w:pict']);
/** Of a shape in a group of them. */
const IN_GROUP = 'wps:wsp';

interface Element extends Span {
  name: string;
  /** Where what it holds begins and ends. */
  inside: Span;
  parents: Element[];
}

/** Those of one name, in their order, also where they lie in each other. */
function elementsIn(xml: string, name: string): Element[] {
  const found: Element[] = [];
  const open: Element[] = [];
  let copies = 0;
  for (const tag of tagsOf(xml)) {
    if (tag.name === COPY) copies += { open: 1, close: -1, empty: 0 }[tag.kind];
    if (copies > 0 || (tag.name !== name && tag.name !== IN_GROUP && !HOLDERS.has(tag.name))) continue;
    if (tag.kind === 'open') {
      const element = {
        name: tag.name,
        start: tag.start,
        end: tag.end,
        inside: { start: tag.end, end: tag.end },
        parents: [...open],
      };
      open.push(element);
      if (tag.name === name) found.push(element);
    } else if (tag.kind === 'close') {
      const element = open.pop();
      if (element)
        Object.assign(element, { end: tag.end, inside: { start: element.inside.start, end: tag.start } });
    }
  }
  return found;
}

const contentOf = (xml: string, { inside }: Element) => xml.slice(inside.start, inside.end);
const without = (xml: string, { start, end }: Span, instead = '') =>
  spliced(xml, [{ start, end, text: instead }]);

/** `before` is the same text as it was. From the end, since that moves nothing above it. */
function eachChanged(
  before: string,
  after: string,
  name: string,
  settle: (xml: string, element: Element, old: string) => string,
): string {
  const were = elementsIn(before, name).map((element) => contentOf(before, element));
  let elements = elementsIn(after, name);
  return were.reduceRight((xml, old, at) => {
    const element = elements[at];
    if (!element || textOfAll(contentOf(xml, element), 'w:t') === textOfAll(old, 'w:t')) return xml;
    const settled = settle(xml, element, old);
    if (settled !== xml) elements = elementsIn(settled, name);
    return settled;
  }, after);
}

/** As when a person types it there: of the hint's look nothing stays. */
function typedIn(field: string, properties: string): string {
  const isTurned = isRtl(textOfAll(field, 'w:t'));
  const own = /<w:rPr>([^]*?)<\/w:rPr>/.exec(properties)?.[1] ?? '';
  const look = lettersRunning(own, isTurned);
  return field
    .replace(RUN_LOOK, (_, run: string) => run + (look && `<w:rPr>${look}</w:rPr>`))
    .replace(STAND_IN, '')
    .replace(LOOK_OF_STAND_IN, '');
}

/** A field that was filled in is none that waits for it, and one that was emptied goes. */
function settleField(xml: string, field: Element, old: string): string {
  const [properties = ''] = /^\s*<w:sdtPr>[^]*?<\/w:sdtPr>/.exec(old) ?? [];
  if (!STAND_IN.test(properties)) return xml;
  const now = contentOf(xml, field);
  if (textOfAll(now, 'w:t').trim()) return without(xml, field.inside, typedIn(now, properties));
  const [, content = ''] = /<w:sdtContent>([^]*)<\/w:sdtContent>/.exec(now) ?? [];
  // Its paragraphs or cells belong to what is around it.
  return without(xml, field, /<w:(?:p|tc|tr)[ >]/.test(content) ? content : '');
}

function settleBox(xml: string, box: Element): string {
  const now = contentOf(xml, box);
  if (textOfAll(now, 'w:t').trim() || /<w:(?:drawing|pict|object)\b/.test(now)) return xml;
  const shape = box.parents.findLast(({ name }) => name === IN_GROUP);
  const holder = box.parents.findLast(({ name }) => name === 'mc:AlternateContent') ?? box.parents.at(0);
  if (!holder) return xml;
  const whole = xml.slice(holder.start, holder.end);
  const isInGroup = shape && whole.split(`<${IN_GROUP}>`).length > 2;
  if (!isInGroup) return without(xml, holder);
  const rest = without(xml, shape).slice(holder.start, holder.end - (shape.end - shape.start));
  return without(xml, holder, rest.replace(/<mc:Fallback>[^]*<\/mc:Fallback>/, ''));
}

/** The changed text without them. */
export function withoutLeftovers(before: string, after: string): string {
  if (before === after) return after;
  const settled = eachChanged(before, after, 'w:sdt', settleField);
  return eachChanged(before, settled, 'w:txbxContent', settleBox);
}
