// Accepts or rejects what people suggest in a Word document's own file: its tracked changes. All else stays as it is written.
import { listInWords, quotedList } from '../../../../shared/text/strings.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { partsToChange, TEXTS } from './word-edit.ts';
import { wordsOf } from './word-places.ts';
import { attribute, decodeEntities } from './xml.ts';
import { childOf, childrenOf, isNode, parseTree, writeTree, type XmlNode } from './xml-tree.ts';

export interface SuggestionsToSettle {
  accept: boolean;
  /** Whose. Left out, everybody's. */
  author: string;
  /** Words of those that are meant. Left out, all are. */
  find: string;
}

/** What one person suggests in one place: a word in the place of another is one. */
interface Suggestion {
  author: string;
  added: string;
  takenOut: string;
  /** What gets another look. */
  dressed: string;
  nodes: XmlNode[];
}

const ADDED = new Set(['w:ins', 'w:moveTo', 'w:cellIns']);
const TAKEN_OUT = new Set(['w:del', 'w:moveFrom', 'w:cellDel']);
/** It holds the look from before. */
const OLD_LOOK = /^w:\w+Change$/;
const HAS_LOOK = new Set(['w:r', 'w:p']);
const MOVE_BEGINS = /^w:move(?:From|To)RangeStart$/;
const TEXT = new Set(['w:t', 'w:delText']);
/** Where a paragraph's end, a row and a cell are marked as added or taken out. */
const OWN_MARK: Record<string, readonly string[]> = {
  'w:p': ['w:pPr', 'w:rPr'],
  'w:tr': ['w:trPr'],
  'w:tc': ['w:tcPr'],
};

const textOf = (node: XmlNode): string =>
  node.content.map((each) => (isNode(each) ? textOf(each) : decodeEntities(each))).join('');

const marksOf = (node: XmlNode): XmlNode[] => {
  const place = OWN_MARK[node.name]?.reduce<XmlNode | undefined>((at, name) => childOf(at, name), node);
  return place ? childrenOf(place).filter(({ name }) => ADDED.has(name) || TAKEN_OUT.has(name)) : [];
};

/** In the order of the text. What the same person changes right behind goes with it. */
function suggestionsIn(root: XmlNode): Suggestion[] {
  const all: Suggestion[] = [];
  let last: Suggestion | undefined;
  let lastLook: Suggestion | undefined;
  const suggestionOf = (node: XmlNode, before?: Suggestion): Suggestion => {
    const author = attribute(node, 'w:author');
    if (before?.author === author) {
      before.nodes.push(node);
      return before;
    }
    const made = { author, added: '', takenOut: '', dressed: '', nodes: [node] };
    all.push(made);
    return made;
  };
  /** `holder` is what has the look. The end of a paragraph goes with the letters before it. */
  function visitLook(node: XmlNode, holder: XmlNode | undefined): void {
    const isOfLetters = node.name === 'w:rPrChange';
    const own = suggestionOf(node, isOfLetters ? lastLook : undefined);
    if (isOfLetters) lastLook = own;
    if (holder && (holder.name === 'w:r' || !isOfLetters)) own.dressed += textOf(holder);
  }
  function visit(node: XmlNode, around?: Suggestion, isAdded = false, within?: XmlNode): void {
    const { name } = node;
    const holder = HAS_LOOK.has(name) ? node : within;
    if (TEXT.has(name)) {
      if (around) around[isAdded ? 'added' : 'takenOut'] += textOf(node);
      else last = undefined;
      if (!childOf(childOf(holder, 'w:rPr'), 'w:rPrChange')) lastLook = undefined;
    } else if (OLD_LOOK.test(name)) visitLook(node, holder);
    else if (ADDED.has(name) || TAKEN_OUT.has(name) || MOVE_BEGINS.test(name)) {
      const own = (last = suggestionOf(node, last));
      for (const each of childrenOf(node)) visit(each, own, ADDED.has(name), holder);
      last = own;
    } else {
      const isParagraph = name === 'w:p';
      const children = childrenOf(node);
      // A paragraph's traits are written before its text, and belong to its end.
      const inOrder = isParagraph
        ? children.toSorted((one, other) => +(one.name === 'w:pPr') - +(other.name === 'w:pPr'))
        : children;
      for (const each of inOrder) visit(each, around, isAdded, holder);
      if (isParagraph && marksOf(node).length === 0) last = undefined;
      if (isParagraph) lastLook = undefined;
    }
  }
  visit(root);
  return all;
}

/** "Nora" is enough where there is only one. */
function authorNamed(name: string, all: readonly Suggestion[]): string {
  const authors = [...new Set(all.map(({ author }) => author))];
  const words = wordsOf(name);
  const found = authors.filter((author) => ` ${wordsOf(author)} `.includes(` ${words} `));
  const exact = found.find((author) => wordsOf(author) === words) ?? found[0];
  if (!words || exact === undefined)
    throw new Error(`nobody called "${name}" suggests anything there, only ${listInWords(authors)}`);
  if (found.length > 1 && wordsOf(exact) !== words)
    throw new Error(`"${name}" may be ${quotedList(found, ' or ')}: say who`);
  return exact;
}

/** These belong to the place itself, and the old look does not hold them. */
const OF_ITS_PLACE =
  /^w:(?:headerReference|footerReference|rPr|sectPr|ins|del|move\w+|cell(?:Ins|Del|Merge))$/;
/** In these they stand before all others. */
const BEGINS_WITH_PLACE = new Set(['w:rPr', 'w:sectPr']);

function withOldLook(look: XmlNode, change: XmlNode): XmlNode['content'] {
  const [old] = childrenOf(change);
  if (!old) return look.content.filter((each) => each !== change);
  const own = childrenOf(look).filter(({ name }) => OF_ITS_PLACE.test(name));
  return BEGINS_WITH_PLACE.has(look.name) ? [...own, ...old.content] : [...old.content, ...own];
}

/** Text that was taken out is written under names of its own. */
function asText(node: XmlNode): void {
  node.open = node.open.replace(/^<w:del(Text|InstrText)/, (_, what) =>
    what === 'Text' ? '<w:t' : '<w:instrText',
  );
  node.close = node.close.replace('w:delText', 'w:t').replace('w:delInstrText', 'w:instrText');
  for (const each of childrenOf(node)) asText(each);
}

const isEmptyParagraph = (node: XmlNode) =>
  !childrenOf(node).some(({ name }) => !/^w:(?:pPr|bookmark\w+|proofErr)$/.test(name));

/** Carries the chosen suggestions out in a tree. */
class Settling {
  private readonly accept: boolean;
  private readonly chosen: ReadonlySet<XmlNode>;
  private readonly moves: ReadonlySet<string>;
  /** Paragraphs whose end is gone, so that the next one goes on in them. */
  private readonly endless = new Set<XmlNode>();

  constructor(accept: boolean, chosen: ReadonlySet<XmlNode>) {
    this.accept = accept;
    this.chosen = chosen;
    this.moves = new Set(
      [...chosen].filter(({ name }) => MOVE_BEGINS.test(name)).map((node) => attribute(node, 'w:id')),
    );
  }

  settle(node: XmlNode): void {
    const change = childrenOf(node).find((each) => OLD_LOOK.test(each.name) && this.chosen.has(each));
    if (change && !this.accept) node.content = withOldLook(node, change);
    const content = node.content.flatMap((each) => (isNode(each) ? this.settled(each) : [each]));
    node.content = this.endless.size > 0 ? this.joined(content) : content;
    // A cell cannot be without one.
    if (node.name === 'w:tc' && !childOf(node, 'w:p', 'w:tbl', 'w:sdt')) node.content.push('<w:p/>');
  }

  private stays({ name }: XmlNode): boolean {
    return ADDED.has(name) === this.accept;
  }

  private settled(node: XmlNode): XmlNode['content'] {
    const isChosen = this.chosen.has(node);
    const isMoveEnd = /^w:move\w+RangeEnd$/.test(node.name) && this.moves.has(attribute(node, 'w:id'));
    if (isMoveEnd || (isChosen && (OLD_LOOK.test(node.name) || MOVE_BEGINS.test(node.name)))) return [];
    const hadContent = node.content.length > 0;
    const losesItself = marksOf(node).some((mark) => this.chosen.has(mark) && !this.stays(mark));
    if (losesItself && node.name !== 'w:p') return [];
    if (losesItself && !childOf(childOf(node, 'w:pPr'), 'w:sectPr')) this.endless.add(node);
    this.settle(node);
    if (isChosen) {
      if (!this.stays(node)) return [];
      asText(node);
      return node.content;
    }
    const isUsedUp = ADDED.has(node.name) && hadContent && node.content.length === 0;
    return isUsedUp || (node.name === 'w:tbl' && !childOf(node, 'w:tr')) ? [] : [node];
  }

  private joined(content: XmlNode['content']): XmlNode['content'] {
    const done: XmlNode['content'] = [];
    for (const each of content) {
      const above = done.findLast(isNode);
      const goesOn = isNode(each) && above !== undefined && this.endless.has(above);
      if (!goesOn || each.name !== 'w:p') {
        done.push(each);
        continue;
      }
      const [look] = childrenOf(each).filter(({ name }) => name === 'w:pPr');
      if (isEmptyParagraph(above)) {
        done.splice(done.indexOf(above), 1);
        const kept = above.content.filter((own) => isNode(own) && own.name !== 'w:pPr');
        each.content.splice(look ? each.content.indexOf(look) + 1 : 0, 0, ...kept);
        done.push(each);
      } else {
        above.content.push(...each.content.filter((own) => own !== look));
        if (!this.endless.has(each)) this.endless.delete(above);
      }
    }
    return done.filter((each, at) => {
      if (!isNode(each) || !this.endless.has(each) || !isEmptyParagraph(each)) return true;
      const above = done.slice(0, at).findLast(isNode)?.name;
      const below = done.slice(at + 1).find(isNode)?.name;
      // Tables would grow together without a paragraph between them.
      return above !== 'w:p' && (below !== 'w:tbl' || above === 'w:tbl');
    });
  }
}

export interface SettledSuggestions {
  bytes: Buffer;
  count: number;
  /** Who still suggests how much. */
  left: [author: string, count: number][];
}

/** Writes no file. Throws a reason that the model can act on. */
export function settleInDocx(
  bytes: Buffer,
  { accept, author, find }: SuggestionsToSettle,
): SettledSuggestions {
  const parts = partsToChange(bytes);
  const trees = parts
    .filter(({ name }) => TEXTS.test(name))
    .map((part) => {
      const root = parseTree(part.data.toString());
      return { part, root, all: suggestionsIn(root) };
    });
  const all = trees.flatMap((each) => each.all);
  if (all.length === 0) throw new Error('nobody suggests a change in that document');
  const whose = author && authorNamed(author, all);
  const words = wordsOf(find);
  const says = (text: string) => ` ${wordsOf(text)} `.includes(` ${words} `);
  const theirs = all.filter((each) => !author || each.author === whose);
  const ofText = theirs.filter((each) => !words || says(each.added) || says(each.takenOut));
  const meant = ofText.length > 0 ? ofText : theirs.filter((each) => says(each.dressed));
  if (meant.length === 0)
    throw new Error(
      `no suggestion there has the words "${find}". A word and the one in its place are one, and both are settled with either`,
    );
  const isMeant = (each: Suggestion) => meant.includes(each);
  const changed = new Map(
    trees
      .filter((each) => each.all.some(isMeant))
      .map(({ part, root, all: own }) => {
        new Settling(accept, new Set(own.filter(isMeant).flatMap(({ nodes }) => nodes))).settle(root);
        return [part.name, Buffer.from(writeTree(root))];
      }),
  );
  const rest = Map.groupBy(
    all.filter((each) => !isMeant(each)),
    (each) => each.author,
  );
  return {
    bytes: writeArchive(parts.map((part) => ({ ...part, data: changed.get(part.name) ?? part.data }))),
    count: meant.length,
    left: Array.from(rest, ([name, own]) => [name, own.length]),
  };
}
