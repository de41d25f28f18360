// Whether a Python program that stands in a command only reads and prints, or makes new files as well. Its grammar is
// CodeMirror's; what it may use is listed in vocabulary.ts, and the files that it opens have to be told from its text.
import { existsSync, readdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import type { SyntaxNode } from '@lezer/common';
import { parser } from '@lezer/python';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { homeFolder } from '../../../../core/files/known-folders.ts';
import { matchesOf, mayLookAt } from '../places.ts';
import type { Place, Word } from '../words.ts';
import {
  KNOWN_MEMBERS,
  KNOWN_MODULES,
  KNOWN_PARTS,
  PLAIN_MEMBERS,
  READS_PATH,
  REACHES_OUT,
  WRITES_PATH,
} from './vocabulary.ts';

/** Other letters can mean the same name to Python, and other blanks end a line. */
const PLAIN_NAME = /^(?:_|[A-Za-z]\w*)$/;
const CONFUSING = /[\0-\x08\x0B-\x1F\x7F\u2028\u2029]/;
const PLAIN_TEXT = /^(?:'([^'\\]*)'|"([^"\\]*)")$/;
/** "{0.name}" and "{0[name]}" ask something of a value, and an escape can stand for a brace. */
const FIELD_ASKS = /\{[^{}:!]*[.[]|\\[^nt'"\\]/;
const READING_MODE = /^(?:r[bt]?|[bt]r)$/;
const WRITING_MODE = /^(?:[wx][bt]?|[bt][wx])$/;
const HOW_TEXT_IS_READ = wordSet('encoding newline errors');
const MAX_TEXTS = 500;

type MayWrite = (path: string) => boolean;

/** The program of `python3 -c "…"`. It may also write the files that `mayWrite` says. */
export function pythonReads(
  [option, program, ...others]: readonly Word[],
  place: Place,
  mayWrite: MayWrite = () => false,
): boolean {
  if (option?.text !== '-c' || !program || program.unknown || others.length > 0) return false;
  if (CONFUSING.test(program.text) || holdsModules(place.folder)) return false;
  return new Reader(program.text, place, mayWrite).readsOnly();
}

/** Python looks for its modules in the folder that it starts in first. */
export function holdsModules(folder: string): boolean {
  const entries = orElse(() => readdirSync(folder), []);
  return entries.some(
    (name) => /\.(?:py\w?|so)$/.test(name) || existsSync(join(folder, name, '__init__.py')),
  );
}

function childrenOf(node: SyntaxNode): SyntaxNode[] {
  const children: SyntaxNode[] = [];
  for (let child = node.firstChild; child; child = child.nextSibling) children.push(child);
  return children;
}

/** What stands between a "for" and its "in". */
function loopTargets(children: readonly SyntaxNode[]): SyntaxNode[] {
  return children.filter((_, at) => {
    const word = children.slice(0, at).findLast(({ name }) => name === 'for' || name === 'in');
    return word?.name === 'for';
  });
}

/** What a statement or an expression gives a value. */
function targetsOf(node: SyntaxNode): SyntaxNode[] {
  const children = childrenOf(node);
  const before = (sign: string) =>
    children.slice(
      0,
      children.findLastIndex(({ name }) => name === sign),
    );
  if (node.name === 'AssignStatement') return before('AssignOp');
  if (node.name === 'ParamList') return children;
  if (/^(?:NamedExpression|UpdateStatement)$/.test(node.name)) return children.slice(0, 1);
  if (/^(?:With|Try)Statement$/.test(node.name))
    return children.filter((_, at) => children[at - 1]?.name === 'as');
  return loopTargets(children);
}

class Reader {
  private readonly source: string;
  private readonly place: Place;
  private readonly mayWrite: MayWrite;
  /** What the names stand for that are imported: "os", or "os.path.join". */
  private readonly imported = new Map<string, string>();
  /** Where each name is given a value. */
  private readonly given = new Map<string, SyntaxNode[]>();
  /** What names were found to stand for. One that is still being worked out stands for nothing known. */
  private readonly known = new Map<string, string[] | null>();

  constructor(source: string, place: Place, mayWrite: MayWrite) {
    this.source = source;
    this.place = place;
    this.mayWrite = mayWrite;
  }

  readsOnly(): boolean {
    const program = parser.parse(this.source).topNode;
    if (!this.takeNames(program)) return false;
    const fixed = ['open', 'sorted', ...this.imported.keys()];
    return fixed.every((name) => !this.given.has(name)) && this.reads(program);
  }

  private textOf({ from, to }: SyntaxNode): string {
    return this.source.slice(from, to);
  }

  /** False with a part that is not known. */
  private takeNames(node: SyntaxNode): boolean {
    if (node.type.isError) return false;
    if (node.name === 'Comment') return true;
    if (!KNOWN_PARTS.has(node.name)) return false;
    if (/^(?:VariableName|PropertyName)$/.test(node.name))
      return PLAIN_NAME.test(this.textOf(node)) || this.textOf(node) === '__version__';
    if (node.name === 'ImportStatement' && !this.takeImport(node)) return false;
    if (/^Format(?:String|Spec)$/.test(node.name) && this.hidesBrace(node)) return false;
    return (
      targetsOf(node).every((target) => this.takeTarget(target, node)) &&
      childrenOf(node).every((child) => this.takeNames(child))
    );
  }

  /** A brace that is no part of the tree may still begin an expression. */
  private hidesBrace(node: SyntaxNode): boolean {
    const text = childrenOf(node).reduceRight(
      (left, { from, to }) => left.slice(0, from - node.from) + left.slice(to - node.from),
      this.textOf(node),
    );
    return (node.name === 'FormatString' ? text.replaceAll('{{', '') : text).includes('{');
  }

  /** False for a member, which could belong to a module. */
  private takeTarget(target: SyntaxNode, by: SyntaxNode): boolean {
    if (target.name === 'PropertyName') return false;
    if (target.name === 'VariableName') {
      const name = this.textOf(target);
      this.given.set(name, [...(this.given.get(name) ?? []), by]);
    }
    return childrenOf(target).every((child) => this.takeTarget(child, by));
  }

  /** A module that is only asked for may be any: it was installed to be loaded. */
  private takeImport(node: SyntaxNode): boolean {
    const [, from, list = ''] =
      /^(?:from\s+([\w.]+)\s+)?import\s+\(?([\w\s.,]+)\)?$/.exec(this.textOf(node)) ?? [];
    return list.split(',').every((entry) => {
      const [, name = '', alias] = /^\s*([\w.]+)(?:\s+as\s+(\w+))?\s*$/.exec(entry) ?? [];
      const whole = from ? `${from}.${name}` : name;
      const [first = ''] = name.split('.');
      const [as, means] = [alias ?? first, from || alias ? whole : first];
      if ((this.imported.get(as) ?? means) !== means) return false;
      this.imported.set(as, means);
      const isKnown = KNOWN_MEMBERS.has(whole) || KNOWN_MODULES.has(whole) || OPENS.has(whole);
      return isKnown || (!from && PLAIN_NAME.test(name));
    });
  }

  /** Of something imported, its whole name. */
  private wholeName(node: SyntaxNode): string | null {
    if (node.name === 'VariableName') return this.imported.get(this.textOf(node)) ?? null;
    const [object, dot, property] = childrenOf(node);
    if (node.name !== 'MemberExpression' || !object || dot?.name !== '.' || !property) return null;
    const owner = this.wholeName(object);
    return owner && `${owner}.${this.textOf(property)}`;
  }

  private reads(node: SyntaxNode): boolean {
    switch (node.name) {
      case 'ImportStatement':
        return true;
      case 'VariableName':
        return this.isPlainValue(node);
      case 'MemberExpression':
        return this.readsMember(node);
      case 'CallExpression':
        return this.readsCall(node);
      default:
        return childrenOf(node).every((child) => this.isArgumentName(child) || this.reads(child));
    }
  }

  private isArgumentName(node: SyntaxNode): boolean {
    return node.parent?.name === 'ArgList' && node.nextSibling?.name === 'AssignOp';
  }

  private isPlainValue(node: SyntaxNode): boolean {
    const name = this.textOf(node);
    const whole = this.imported.get(name);
    return whole ? KNOWN_MEMBERS.has(whole) : !REACHES_OUT.has(name);
  }

  private readsMember(node: SyntaxNode): boolean {
    const [object, dot, property] = childrenOf(node);
    if (!object || !dot) return false;
    if (dot.name !== '.' || !property) return this.reads(object) && this.reads(dot);
    const whole = this.wholeName(node);
    const member = this.textOf(property);
    if (whole && (KNOWN_MEMBERS.has(whole) || member === '__version__')) return true;
    const path = this.pathOf(object);
    if (path)
      return WRITES_PATH.has(member) ? this.mayMake(path) : READS_PATH.has(member) && this.mayOpen(path);
    if (!PLAIN_MEMBERS.has(member) || !this.reads(object)) return false;
    return member !== 'format' || (object.name === 'String' && !FIELD_ASKS.test(this.textOf(object)));
  }

  private readsCall(node: SyntaxNode): boolean {
    const [called, list] = childrenOf(node);
    if (!called || !list) return false;
    const name = this.wholeName(called) ?? this.textOf(called);
    const opens = OPENS.get(name);
    if (!opens) return this.reads(called) && this.reads(list);
    const [place, ...others] = argumentsOf(list);
    if (opens === 'lists') {
      const folder = place ? this.textsOf(place) : ['.'];
      return others.length === 0 && this.mayLookAtAll(folder);
    }
    const mode = opens === 'reads' ? this.modeOf(others) : '';
    if (READING_MODE.test(mode)) return this.mayOpen(place);
    return WRITING_MODE.test(mode) && this.mayMake(place);
  }

  /** `Path("list.txt")`, of which only what is asked of it is judged. */
  private pathOf(node: SyntaxNode): SyntaxNode | undefined {
    const [called, list] = childrenOf(node);
    if (node.name !== 'CallExpression' || !called || !list) return undefined;
    const [place, ...others] = argumentsOf(list);
    return this.wholeName(called) === 'pathlib.Path' && others.length === 0 ? place : undefined;
  }

  /** How a file is opened. Empty with an argument that could do more. */
  private modeOf(args: readonly SyntaxNode[]): string {
    let mode = 'r';
    for (const argument of args) {
      const isNamed = argument.nextSibling?.name === 'AssignOp';
      const value = isNamed ? argument.nextSibling?.nextSibling : argument;
      const name = isNamed ? this.textOf(argument) : 'mode';
      if (name === 'mode') mode = (value && this.plainText(value)) ?? '';
      else if (!HOW_TEXT_IS_READ.has(name) || !/^(?:None|String)$/.test(value?.name ?? '')) return '';
    }
    return mode;
  }

  private mayOpen(place: SyntaxNode | undefined): boolean {
    return place !== undefined && this.mayLookAtAll(this.textsOf(place));
  }

  private mayMake(place: SyntaxNode | undefined): boolean {
    const texts = place ? this.textsOf(place) : null;
    return texts?.every((text) => this.mayWrite(resolve(this.place.folder, text))) ?? false;
  }

  private mayLookAtAll(texts: readonly string[] | null): boolean {
    const { place } = this;
    // To Python, "~" is a name like others.
    return texts?.every((text) => mayLookAt({ text: resolve(place.folder, text) }, place)) ?? false;
  }

  private plainText(node: SyntaxNode): string | null {
    const [whole, single, double] = PLAIN_TEXT.exec(this.textOf(node)) ?? [];
    return whole === undefined ? null : (single ?? double ?? null);
  }

  /** All texts that an expression can stand for. Null when that cannot be told. */
  private textsOf(node: SyntaxNode): string[] | null {
    if (this.isArgumentName(node)) return null;
    if (node.name === 'String') {
      const text = this.plainText(node);
      return text === null ? null : [text];
    }
    if (node.name === 'VariableName') {
      const name = this.textOf(node);
      if (!this.known.has(name)) {
        this.known.set(name, null);
        this.known.set(name, this.textsOfName(node));
      }
      return this.known.get(name) ?? null;
    }
    const call = this.callOf(node);
    if (call?.name === 'os.path.expanduser' && call.given.length === 1)
      return call.given[0]?.map((text) => text.replace(/^~(?=\/|$)/, homeFolder)) ?? null;
    if (call?.name !== 'os.path.join') return null;
    return call.given.reduce<string[] | null>(
      (starts, ends) => {
        if (!starts || !ends || starts.length * ends.length > MAX_TEXTS) return null;
        return starts.flatMap((start) => ends.map((end) => resolve(start || this.place.folder, end)));
      },
      [''],
    );
  }

  private callOf(node: SyntaxNode): { name: string | null; given: (string[] | null)[] } | null {
    const [called, list] = childrenOf(node);
    if (node.name !== 'CallExpression' || !called || !list) return null;
    const given = argumentsOf(list).map((argument) => this.textsOf(argument));
    return { name: this.wholeName(called), given };
  }

  /** Of a name that is given a value once: that value, or each that a loop gives it. */
  private textsOfName(node: SyntaxNode): string[] | null {
    const [by, ...others] = this.given.get(this.textOf(node)) ?? [];
    if (!by || others.length > 0) return null;
    const children = childrenOf(by);
    if (by.name === 'AssignStatement') {
      const [, , value] = children;
      return children.length === 3 && value ? this.textsOf(value) : null;
    }
    const at = children.findIndex(
      (child) => this.textOf(child) === this.textOf(node) && child.prevSibling?.name === 'for',
    );
    const [target, word, list, next] = at < 0 ? [] : children.slice(at);
    if (target?.name !== 'VariableName' || word?.name !== 'in' || !list || next?.name === ',') return null;
    return this.itemsOf(list);
  }

  private itemsOf(node: SyntaxNode): string[] | null {
    if (/^(?:Array|Tuple)Expression$/.test(node.name)) {
      const items = childrenOf(node).filter(({ name }) => !/^[[\](),]$/.test(name));
      const texts = items.map((item) => this.textsOf(item));
      return texts.every((each) => each !== null) ? texts.flat() : null;
    }
    const [called, list] = childrenOf(node);
    if (node.name !== 'CallExpression' || !called || !list) return null;
    const [first, ...others] = argumentsOf(list);
    if (others.length > 0) return null;
    if (this.textOf(called) === 'sorted') return first ? this.itemsOf(first) : null;
    const places = first ? this.textsOf(first) : ['.'];
    const name = this.wholeName(called);
    if (!places || !/^(?:glob\.glob|os\.listdir)$/.test(name ?? '')) return null;
    const found = places.map((text) =>
      name === 'os.listdir'
        ? orElse(() => readdirSync(resolve(this.place.folder, text)), null)
        : text.includes('**')
          ? null
          : matchesOf(text, this.place),
    );
    return found.every((each) => each !== null) ? found.flat() : null;
  }
}

/** What is called with a place: it opens the file, or lists what is there. */
const OPENS = new Map<string, 'reads' | 'lists' | 'path'>([
  ['open', 'reads'],
  ['io.open', 'reads'],
  ['os.listdir', 'lists'],
  ['os.walk', 'lists'],
  ['glob.glob', 'lists'],
  ['pathlib.Path', 'path'],
]);

/** The first node of each: the name of one that is named. */
function argumentsOf(list: SyntaxNode): SyntaxNode[] {
  return childrenOf(list).filter(
    ({ name }, at, all) => !/^[(),]$/.test(name) && /^[(,]$/.test(all[at - 1]?.name ?? ''),
  );
}
