// Goes through a PowerShell script as PowerShell itself reads it, finds every command in it and hands its words to the judge, with
// the values that can be told. What it does not follow is written down as unknown.
import { resolve } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { homeFolder, knownFolder, KNOWN_FOLDERS } from '../../../../core/files/known-folders.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import type { Acts } from '../acts.ts';
import { variableWord } from '../environment.ts';
import { changes, isChange, isTransfer, redirects, transfers } from '../judge/effects.ts';
import { judge } from '../judge/judge.ts';
import { isShown } from '../judge/line.ts';
import { isElsewhere, mayLookAt } from '../may-look.ts';
import { CMDLETS } from '../table/cmdlets.ts';
import { METHODS, PROPERTIES, roleOf, TEXT_METHODS, VALUE_TYPES } from '../table/dotnet.ts';
import { type Call, isTold, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { askedOfTime, timeIn, timeWord } from './moments.ts';
import { givenBy } from './powershell-values.ts';
import { isPart, type Part, partOf, partsOf, textOf, treeOf } from './trees.ts';

/** Whoever sets these changes what later commands do. */
const STEERS = /^(?:ps|_$|home$|pwd$|host$|input$|args$|this$|matches$|executioncontext$|ofs$)|:/i;
/** They do nothing but what the statements in them do. */
const ONLY_HOLDS = /^(?:If|For|While|DoWhile|DoUntil|Try|Return|Exit|Throw|Break|Continue)Statement$/;
const CMDLET_NAMES = new Set(CMDLETS.flatMap(([, names]) => splitWords(names)));
/** What `$null` stands for. */
const NOTHING = 'nul';
const TEXT: Word = { ...UNKNOWN_WORD, isText: true };

const withoutSystem = (type: string) => type.toLowerCase().replace(/^system\./, '');
/** Without the scope, in which it is the same for a script that runs once. */
const variableOf = (part: Part) =>
  textOf(part, 'VariablePath')
    .toLowerCase()
    .replace(/^(?:script|local|global):/, '');

/** What [Environment]::GetFolderPath calls the user's own folders. */
function folderCalled(name: string): Word {
  const called = name.toLowerCase().replace('personal', 'mydocuments').replace('desktopdirectory', 'desktop');
  const folder = KNOWN_FOLDERS.find((each) => called === each || called === `my${each}`);
  if (called === 'userprofile') return plainWord(homeFolder());
  return folder ? plainWord(knownFolder(folder)) : UNKNOWN_WORD;
}

/** A part with all that lies in it. */
function within(value: unknown): Part[] {
  if (Array.isArray(value)) return value.flatMap(within);
  return isPart(value) ? [value, ...Object.values(value).flatMap(within)] : [];
}

/** The variables that a part sets. */
function setBy(part: Part): string[] {
  const isStep = part.is === 'UnaryExpression' && /PlusPlus|MinusMinus/.test(textOf(part, 'TokenKind'));
  const target = partOf(part, isStep ? 'Child' : part.is === 'ForEachStatement' ? 'Variable' : 'Left');
  const isSet = isStep || /^(?:AssignmentStatement|ForEachStatement)$/.test(part.is);
  return isSet && target && !/^(?:Index|Member)/.test(target.is)
    ? within(target).flatMap((each) => (each.is === 'VariableExpression' ? variableOf(each) : []))
    : [];
}

class Reader {
  private readonly acts: Acts;
  private place: Place;
  /** Where .NET looks for what has no whole path, wherever the script goes. */
  private readonly start: Place;
  private readonly variables = new Map<string, Word>();
  /** As often as each is set in the whole script. */
  private readonly set: readonly string[];
  /** What runs there may run more than once, or not at all. */
  private depth = 0;
  constructor(root: Part, folder: string, acts: Acts) {
    this.acts = acts;
    this.start = { folder, windows: true };
    this.place = this.start;
    this.set = within(root).flatMap(setBy);
  }

  private need(isHarmless: boolean, what: string): void {
    if (!isHarmless) this.acts.unknown(what);
  }

  private call(name: string, words: readonly Word[], place = this.place): Call {
    return { name, words, place, acts: this.acts, shell: 'powershell' };
  }

  /** A script, or a block of it. Gives what that gives. */
  block(part: Part): Word {
    const { BeginBlock, ProcessBlock, DynamicParamBlock, CleanBlock, ParamBlock } = part;
    this.need(!(BeginBlock || ProcessBlock || DynamicParamBlock || CleanBlock || ParamBlock), 'param');
    return this.statements(partOf(part, 'EndBlock'));
  }

  private statements(block: Part | undefined): Word {
    if (block?.Traps) this.acts.unknown('trap');
    const given = partsOf(block, 'Statements').map((statement) => this.statement(statement));
    return given.length === 1 ? (given[0] ?? UNKNOWN_WORD) : UNKNOWN_WORD;
  }

  /** What may run several times, or never. What it sets is not known afterwards. */
  private maybe(part: Part | undefined): Word {
    const before = new Map(this.variables);
    this.depth++;
    const given = part?.is === 'StatementBlock' ? this.statements(part) : this.statement(part);
    this.depth--;
    for (const [name, value] of this.variables)
      if (before.get(name) !== value) this.variables.set(name, UNKNOWN_WORD);
    return given;
  }

  /** Known where it is given once in the whole script, and before it is read. */
  private assign(name: string, value: Word): void {
    if (STEERS.test(name)) this.acts.unknown(`$${name}`);
    const isOnce = this.set.filter((each) => each === name).length === 1;
    this.variables.set(name, isOnce ? value : UNKNOWN_WORD);
  }

  private statement(part: Part | undefined): Word {
    if (!part) return UNKNOWN_WORD;
    switch (part.is) {
      case 'ScriptBlock':
        return this.block(part);
      case 'Pipeline':
        this.need(!part.Background, '&');
        return this.pipeline(partsOf(part, 'PipelineElements'));
      case 'CommandExpression':
        return this.pipeline([part]);
      case 'PipelineChain': {
        this.statement(partOf(part, 'LhsPipelineChain'));
        const { place } = this;
        this.statement(partOf(part, 'RhsPipeline'));
        // The rest would then run where the script already was.
        if (place !== this.place) this.acts.unknown('cd');
        return UNKNOWN_WORD;
      }
      case 'AssignmentStatement':
        return this.assignment(part);
      case 'ForEachStatement':
        this.assign(
          variableOf(partOf(part, 'Variable') ?? part),
          oneOf(this.maybe(partOf(part, 'Condition'))),
        );
        return (this.maybe(partOf(part, 'Body')), UNKNOWN_WORD);
      case 'CatchClause':
        return this.withItem(UNKNOWN_WORD, () => this.maybe(partOf(part, 'Body')));
      default:
        this.need(ONLY_HOLDS.test(part.is), part.is);
        for (const each of Object.values(part).flat(2)) if (isPart(each)) this.maybe(each);
        return UNKNOWN_WORD;
    }
  }

  private assignment(part: Part): Word {
    const [written, right] = [partOf(part, 'Left'), partOf(part, 'Right')];
    const type = written?.is === 'ConvertExpression' ? this.typeOf(written) : '';
    const left = type && written ? partOf(written, 'Child') : written;
    this.need(!type || VALUE_TYPES.has(type), `[${type}]`);
    const value = this.statement(right);
    if (left?.is === 'VariableExpression')
      this.assign(
        variableOf(left),
        part.Operator === 'Equals' && !type
          ? value
          : { ...UNKNOWN_WORD, ...(type === 'string' && { isText: true }) },
      );
    else this.need(left !== undefined && (this.isOwnElement(left) || this.isEncoding(left)), '=');
    return UNKNOWN_WORD;
  }

  /** People set it so that Arabic names come out whole. */
  private isEncoding(left: Part): boolean {
    const [of, member] = [partOf(left, 'Expression'), partOf(left, 'Member')];
    const isConsole = of?.is === 'TypeExpression' && this.typeOf(of) === 'console';
    return isConsole && member !== undefined && /^(?:in|out)putencoding$/i.test(textOf(member, 'Value'));
  }

  /** Elsewhere than in a table of its own, it may be something that exists outside of the script. */
  private isOwnElement(left: Part): boolean {
    const of = partOf(left, 'Target');
    if (left.is !== 'IndexExpression' || of?.is !== 'VariableExpression') return false;
    this.expression(partOf(left, 'Index'));
    return this.variables.get(variableOf(of))?.isTable === true;
  }

  private typeOf(part: Part): string {
    const type = partOf(part, 'Type') ?? part;
    return withoutSystem(textOf(type, 'TypeName')).replace(/\[\]$/, '');
  }

  /** `$_` is what comes down the pipe, for as long as `run` takes. */
  private withItem<T>(item: Word, run: () => T): T {
    const around = this.variables.get('_') ?? UNKNOWN_WORD;
    this.variables.set('_', item);
    const result = run();
    this.variables.set('_', around);
    return result;
  }

  private pipeline(elements: readonly Part[]): Word {
    let passed: Word | undefined;
    const writes: Part[] = [];
    for (const element of elements) {
      passed =
        element.is === 'Command'
          ? this.command(element, passed)
          : this.expression(partOf(element, 'Expression'));
      writes.push(...partsOf(element, 'Redirections').filter(({ is }) => is === 'FileRedirection'));
    }
    for (const write of writes) {
      redirects(this.call('', []), this.expression(partOf(write, 'Location')), write.Append === true);
    }
    return passed ?? UNKNOWN_WORD;
  }

  private command(part: Part, passed: Word | undefined): Word {
    const [first, ...others] = partsOf(part, 'CommandElements');
    const called = this.expression(first);
    const words = this.withItem(oneOf(passed ?? this.variables.get('_') ?? UNKNOWN_WORD), () =>
      this.words(others),
    );
    if (!isTold(called) || !called.text || called.list || part.InvocationOperator === 'Dot') {
      this.acts.unknown('&');
      return UNKNOWN_WORD;
    }
    const lower = called.text.toLowerCase();
    // With its ending it is no command of PowerShell's own.
    const name = /[\\/]/.test(lower) ? called.text : lower.replace(/\.exe$/, '');
    const isOwn = CMDLET_NAMES.has(name) || /^(?:[a-z]+-[a-z]+|start|saps|ii)$/.test(name);
    const given = words.map((word) => (word.isSplit && !isOwn ? { ...word, unknown: true } : word));
    const call = { ...this.call(name, given), piped: passed ? [passed] : undefined };
    // Given a name in place of a block, it asks for that, or calls it.
    const isEach = /^(?:foreach-object|foreach|%)$/.test(name);
    const isAsked = ({ isBlock, text }: Word) =>
      isBlock || PROPERTIES.test(text) || /^-(?:begin|process|end)$/i.test(text);
    if (/^(?:cd|chdir|sl|set-location)$/.test(name)) this.moveTo(words, passed);
    else if ((isEach && !words.every(isAsked)) || (name.startsWith('convertto-') && passed?.isProcess))
      this.acts.unknown(name);
    else judge(lower.endsWith('.exe') ? { ...call, shell: 'prompt' } : call);
    return givenBy(call);
  }

  private words(elements: readonly Part[]): Word[] {
    return elements.flatMap((element) => {
      if (element.is === 'CommandParameter') {
        const value = partOf(element, 'Argument');
        return [plainWord(`-${textOf(element, 'ParameterName')}`), ...(value ? [this.word(value)] : [])];
      }
      if (element.Splatted) this.acts.unknown('@');
      return this.word(element);
    });
  }

  private word(part: Part): Word {
    const value = this.expression(part);
    if (value.text === '--%') this.acts.unknown('--%');
    const isBare = part.StringConstantType === 'BareWord';
    // On its way to a program a quote inside a word is not escaped, and can split it in two.
    const isSplit = /"|\s.*\\$/s.test(value.text);
    return { ...value, ...(!isBare && { isValue: true }), ...(isSplit && { isSplit }) };
  }

  private expression(part: Part | undefined): Word {
    if (!part) return UNKNOWN_WORD;
    const inner = (name: string) => this.expression(partOf(part, name));
    switch (part.is) {
      case 'StringConstantExpression':
      case 'ConstantExpression':
        return plainWord(textOf(part, 'Value'));
      case 'ExpandableStringExpression':
        return this.filledIn(part);
      case 'VariableExpression':
        return this.variable(part);
      case 'ParenExpression':
        return this.statement(partOf(part, 'Pipeline'));
      case 'SubExpression':
      case 'ArrayExpression':
        return this.statements(partOf(part, 'SubExpression'));
      case 'ArrayLiteral': {
        const list = partsOf(part, 'Elements').map((element) => this.expression(element));
        const text = list.map((each) => each.text).join(',');
        return { text, list, ...(list.some(({ unknown }) => unknown) && { unknown: true }) };
      }
      case 'Hashtable': {
        const pairs = Array.isArray(part.KeyValuePairs) ? part.KeyValuePairs.flat().filter(isPart) : [];
        const list = pairs.map((each, at) => (at % 2 ? this.statement(each) : this.expression(each)));
        return { text: '@{}', list, isTable: true, unknown: list.some(({ unknown }) => unknown) };
      }
      case 'ScriptBlockExpression': {
        const { place } = this;
        const given = this.maybe(partOf(part, 'ScriptBlock'));
        if (place !== this.place) this.acts.unknown('cd');
        return { ...given, ...(!given.isText && { unknown: true }), isBlock: true };
      }
      case 'IndexExpression': {
        const of = inner('Target');
        inner('Index');
        return of.list ? UNKNOWN_WORD : of;
      }
      case 'TypeExpression':
        return UNKNOWN_WORD;
      case 'ConvertExpression': {
        const type = this.typeOf(part);
        this.need(VALUE_TYPES.has(type), `[${type}]`);
        const value = inner('Child');
        return /^(?:string|void)$/.test(type) ? { ...value, isText: true } : UNKNOWN_WORD;
      }
      case 'UnaryExpression': {
        const child = partOf(part, 'Child');
        const isStep = /PlusPlus|MinusMinus/.test(textOf(part, 'TokenKind'));
        if (isStep && child?.is !== 'VariableExpression')
          this.need(Boolean(child && this.isOwnElement(child)), '++');
        return (this.expression(child), isStep ? UNKNOWN_WORD : TEXT);
      }
      case 'BinaryExpression':
        return this.combined(part, inner('Left'), inner('Right'));
      case 'TernaryExpression':
        for (const name of ['Condition', 'IfTrue', 'IfFalse']) inner(name);
        return UNKNOWN_WORD;
      case 'MemberExpression':
      case 'InvokeMemberExpression':
        return this.member(part);
      default:
        return (this.acts.unknown(part.is), UNKNOWN_WORD);
    }
  }

  private combined(part: Part, left: Word, right: Word): Word {
    const operator = textOf(part, 'Operator').replace(/^[IC](?=[a-z]+$)/, '');
    switch (operator.toLowerCase()) {
      case 'plus':
        return joined([left, right]);
      // `'trip-{0}.jpg' -f 1` ends as its form does, and `$_.Name -replace 'IMG', 'Rome'` as the name did.
      case 'format': {
        const [, lead = '', form, end = ''] = /^([^{}]*)\{0:([^{}]+)\}([^{}]*)$/.exec(left.text) ?? [];
        if (isTold(left) && right.time && form)
          return joined([plainWord(lead), timeIn(form, right.time), plainWord(end)]);
        return isTold(left) ? { ...TEXT, ending: left.text.replace(/^.*\}/s, '') } : TEXT;
      }
      case 'replace': {
        const keepsEnding =
          left.ending &&
          (right.list ?? [right]).every(
            (word) =>
              isTold(word) && /^[\w\s-]*$/.test(word.text) && !left.ending?.includes(word.text.toLowerCase()),
          );
        return keepsEnding ? left : TEXT;
      }
      case 'join':
        return TEXT;
      case 'as':
        this.need(VALUE_TYPES.has(this.typeOf(partOf(part, 'Right') ?? part)), '-as');
        return UNKNOWN_WORD;
      default:
        return UNKNOWN_WORD;
    }
  }

  /** A text in double quotes, with its variables put in. */
  private filledIn(part: Part): Word {
    let rest = textOf(part, 'Value');
    const pieces: Word[] = [];
    for (const nested of partsOf(part, 'NestedExpressions')) {
      const source = textOf(nested, 'Text');
      const at = rest.indexOf(source);
      if (at > 0) pieces.push(plainWord(rest.slice(0, at)));
      pieces.push(at < 0 ? UNKNOWN_WORD : this.expression(nested));
      rest = rest.slice(at + source.length);
    }
    return joined([...pieces, plainWord(rest)]);
  }

  private variable(part: Part): Word {
    const name = variableOf(part);
    const [, inherited] = /^env:(.+)$/.exec(name) ?? [];
    if (inherited) {
      const value = variableWord(inherited, this.place);
      if (value.secret) this.acts.unknown(inherited);
      return value;
    }
    if (name === 'null') return plainWord(NOTHING);
    const own = this.variables.get(name === 'psitem' ? '_' : name);
    if (own) return own;
    if (name === 'home') return plainWord(homeFolder());
    if (name.includes(':')) this.acts.unknown(name);
    return name === 'pwd' ? plainWord(this.place.folder) : UNKNOWN_WORD;
  }

  /** What is asked of an object, or of a type of .NET. */
  private member(part: Part): Word {
    const of = partOf(part, 'Expression');
    const named = this.expression(partOf(part, 'Member'));
    const opens = part.is === 'InvokeMemberExpression';
    const given = partsOf(part, 'Arguments').map((argument) => this.expression(argument));
    this.need(isTold(named), '.');
    const name = named.text.toLowerCase();
    if (part.Static && of?.is === 'TypeExpression')
      return this.ofType(this.typeOf(of), named.text, given, opens);
    const value = this.expression(of);
    this.need(!part.Static, '::');
    const asked = value.time && askedOfTime(value.time, name, given);
    if (asked) return asked;
    const isText = value.isText === true || (isTold(value) && !value.list);
    if (!opens) {
      // What a process was started with is, for lack of better, what this one was.
      if (/^(?:startinfo|environment)/.test(name)) this.acts.unknown(name);
      if (value.found && /^(?:fullname|pspath|group)$/.test(name)) return value;
      const ending = /^(?:name|extension)$/.test(name)
        ? /\.\w+$/.exec(value.found?.names[0] ?? '')?.[0]
        : undefined;
      return value.found && /^(?:name|basename|extension|directoryname)$/.test(name)
        ? { ...TEXT, ...(ending && { ending }) }
        : UNKNOWN_WORD;
    }
    const isPlace = /^(?:namespace|createshortcut)$/.test(name);
    const isOpening = name === 'open' && given.length === 0;
    this.need(
      METHODS.has(name) ||
        isOpening ||
        (isText && TEXT_METHODS.has(name)) ||
        (isPlace && given.every((word) => mayLookAt(word, this.place))),
      `.${name}()`,
    );
    return isText || /^(?:to\w+|trim\w*|substring|pad\w+|getstring|readtoend)$/.test(name)
      ? TEXT
      : UNKNOWN_WORD;
  }

  private ofType(type: string, written: string, given: readonly Word[], opens: boolean): Word {
    const name = written.toLowerCase();
    const [first, second] = given;
    const role = roleOf(type, name);
    // .NET starts from where the script began, wherever that has gone since.
    const call = {
      ...this.call(name, given, this.start),
      via: `[${type === 'io.file' ? 'IO.File' : 'IO.Directory'}]::${written}`,
    };
    const isNear = !given.some(({ text }) => isElsewhere(text));
    if (role && isTransfer(role))
      transfers(call, { does: role, from: first ? [first] : [], to: second ? [second] : [], keeps: false });
    else if (role && isChange(role)) changes(call, role, first ? [first] : []);
    // It is given nothing and only gives something, and a reader can tell what that shows.
    else if (!role && type !== 'environment' && (!opens || (name.startsWith('get') && given.length === 0)))
      this.acts.strange(`[${type}]::${written}`);
    else
      this.need(
        role !== undefined && isNear && (!first || isShown(first, role, call)),
        `[${type}]::${written}`,
      );
    if (type === 'datetime' && /^(?:now|today)$/.test(name)) return timeWord();
    if (name === 'getfolderpath') return folderCalled(first?.text ?? '');
    if (/^(?:combine|join)$/.test(name) && given.every(isTold))
      return plainWord(given.map(({ text }) => text).join('/'));
    return /^(?:string|io\.path|io\.file|convert|regex)$/.test(type) ? TEXT : UNKNOWN_WORD;
  }

  private moveTo(words: readonly Word[], passed: Word | undefined): void {
    const [to, ...more] = words.filter(({ text }) => !/^-(?:path|literalpath)$/i.test(text));
    const folder = resolve(this.place.folder, to?.text.replace(/^~(?=$|[\\/])/, homeFolder) ?? '');
    const isSure = to && more.length === 0 && !passed && this.depth === 0 && this.acts.list.length === 0;
    const isPlain = to && isTold(to) && !/^\w{2,}:|[*?[]/.test(to.text);
    if (!isSure || !isPlain || !mayLookAt(to, this.place) || !isFolder(folder))
      return this.acts.unknown('cd');
    this.place = { ...this.place, folder };
  }
}

/** Any of several values. */
const oneOf = (value: Word) => (value.list ? UNKNOWN_WORD : value);

/** One text of several, or nothing that can be told but its ending. */
function joined(all: readonly Word[]): Word {
  const parts = all.map((part) => (part.time ? TEXT : part));
  const [only, ...others] = parts.filter((part) => part.unknown || part.found || part.text !== '');
  if (only && others.length === 0 && (parts.length === 1 || isTold(only))) return only;
  if (parts.every((part) => isTold(part) && !part.list))
    return plainWord(parts.map(({ text }) => text).join(''));
  const last = parts.findLast((part) => part.text !== '' || part.unknown || part.found);
  const ending = last?.ending ?? (last && isTold(last) ? last.text : undefined);
  const lead = only && isTold(only) ? only.text : '';
  return {
    ...TEXT,
    text: lead,
    ...(ending && { ending }),
    ...(parts.some(({ secret }) => secret) && { secret: true }),
  };
}

/** `folder` is where the script starts. Gives the script without its comments. */
export function readPowershell(script: string, folder: string, acts: Acts): string {
  const tree = script.trim() ? treeOf(script) : undefined;
  if (!tree?.bare.trim()) acts.unknown('a script that cannot be read');
  if (tree) new Reader(tree.root, folder, acts).block(tree.root);
  return tree?.bare ?? script;
}
