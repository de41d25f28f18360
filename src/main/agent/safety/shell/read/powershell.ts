// Reads the part of PowerShell in which people look at things and move files about: it finds every command in a script and hands
// its words to the judge, with the values that can be told. Where it cannot read on, the script asks.
import { resolve } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { homeFolder, knownFolder, KNOWN_FOLDERS } from '../../../../core/files/known-folders.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import type { Acts } from '../acts.ts';
import { variableWord } from '../environment.ts';
import { changes, isChange, isTransfer, transfers } from '../judge/effects.ts';
import { judge } from '../judge/judge.ts';
import { onlyLooks } from '../judge/roles.ts';
import { isElsewhere, mayLookAt } from '../may-look.ts';
import { METHODS, roleOf, TEXT_METHODS, VALUE_TYPES } from '../table/dotnet.ts';
import { type Call, isTold, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { CMDLETS } from '../table/cmdlets.ts';
import { givenBy } from './powershell-values.ts';

class Unreadable extends Error {}

/** Typographic quotes and dashes are quotes and dashes to PowerShell, and other blanks are blanks. */
const CONFUSING =
  /[\0-\x08\x0B-\x1F\x85\xA0\u1680\u2000-\u200F\u2013-\u2015\u2018-\u202F\u205F\u2060\u3000\uFEFF]/;

/** A backquote at the end of a line goes on with it. */
const BLANKS = /(?:[ \t]|`\n|<#[^]*?#>)+/y;
/** Within a word it is a letter like any other. */
const COMMENT = /(?<![^\s;|(){},])#[^\n]*/y;
const BREAKS = /(?:[ \t\n;]|`\n|<#[^]*?#>|(?<![^\s;|(){},])#[^\n]*)+/y;
const NEW_LINES = /(?:[ \t\n]|`\n|<#[^]*?#>|(?<![^\s;|(){},])#[^\n]*)+/y;
const REMARKS = new Set([BLANKS, COMMENT, BREAKS, NEW_LINES]);
const ENDS_WORD = /[\s;|(){},&<>]|$/y;

const KEYWORD = /(?:if|foreach|for|while|do|try|return|break|continue|exit|throw)(?=[\s({;)}]|$)/iy;
const OTHER_KEYWORD =
  /(?:switch|function|filter|param|begin|process|end|dynamicparam|clean|trap|data|class|enum|using|workflow|parallel|sequence|inlinescript|configuration)(?=[\s({;]|$)/iy;
const ASSIGNMENT = /(?:\[([\w.]+)(?:\[\])?\]\s*)?\$(\w+)\s*([-+*/%]?=)(?!=)\s*/y;
const ELEMENT = /\$(\w+)\[[\w$.'"]+\]\s*[-+*/%]?=(?!=)\s*/iy;
/** So that Arabic names come out whole. */
const OUTPUT_IN_UTF8 =
  /(?:\$OutputEncoding\s*=\s*)?\[(?:System\.)?Console\]::(?:Out|In)putEncoding\s*=\s*\[(?:System\.)?Text\.Encoding\]::UTF8(?=[\s;]|$)/iy;
/** Into nothing, or into the other stream. */
const REDIRECT = /[*\d]?>>?[ \t]*(?:&\d|\$null|nul|\/dev\/null)(?=[\s;|)}]|$)/iy;
const WRITES = /[*\d]?(>>?)[ \t]*(?!&)/y;
/** Runs what follows by its path, or in this very script. */
const CALLS = /(?:&[ \t]*|\.(?=["'$(])|\.[ \t]+)(?=["'$(\w\\/~.])/y;

const STARTS_EXPRESSION = /[$"'(@[{!+,]|-(?!-)|\.?\d/y;
const NUMBER = /(?:0x[\da-f]+|\d+(?:\.\d+)?|\.\d+)(?:[kmgtp]b|[dl])?(?![\w\\/])/iy;
const COMMAND_NAME = /(?:[a-z][\w-]*(?:\.exe)?|[?%])(?=[\s;|(){}]|$)/iy;
const PATH_NAME = /(?:\.{0,2}[\\/]|[a-z]:[\\/])[^\s;|(){},&<>"'$`]+/iy;
const PARAMETER = /-[a-z][a-z\d]*(:[ \t]*|(?=[\s;|(){},]|$))/iy;
const UNARY = /!|-(?:not|join|split|bnot)\b|[-+,]/iy;
const BINARY =
  /-[ci]?(?:eq|ne|gt|ge|lt|le|like|notlike|match|notmatch|contains|notcontains|in|notin|replace|split)\b|-(?:join|f|and|or|xor|is|isnot|as|band|bor)\b|\.\.|[-+*/%,]/iy;
const STEPS = /(?:\+\+|--)(?=[\s;)}]|$)/y;
const MEMBER = /(?:\.|::)([a-z_]\w*)(\()?/iy;
const TYPE = /\[([a-z][\w.]*)(?:\[\])?\]/iy;
const SINGLE_QUOTED = /'((?:[^']|'')*)'/y;
const VARIABLE = /\$(?:(env:|script:|local:|global:)?(\w+)(?!\w|:\w)|\{(env:)?([\w()]+)\})/iy;
/** A variable with more of a path behind it: $HOME\Downloads. */
const STARTS_PATH = /\$(?:\w+:)?(?:\w+(?!\w)|\{[^}]*\})[^\s;|(){},.[:]/y;
const TABLE_KEY = /(?:[\w-]+|'[^']*'|"[^"$`]*")\s*=\s*/y;
const BARE_TEXT = /[^\s;|(){},&<>"'$`]+|\$(?![\w({$^?])/y;
const QUOTED_TEXT = /[^"$`]+|\$(?![\w({$^?])/y;
const ESCAPED = /`([nrt0"'`$])/y;
const ESCAPES = new Map([
  ['n', '\n'],
  ['t', '\t'],
  ['r', '\r'],
  ['0', '\0'],
]);
/** Whoever sets these changes what later commands do. */
const STEERS = /^(?:ps|_$|home$|pwd$|host$|input$|args$|this$|matches$|executioncontext$|ofs$)/i;

const CMDLET_NAMES = new Set(CMDLETS.flatMap(([names]) => splitWords(names)));

const TEXT: Word = { ...UNKNOWN_WORD, isText: true };
const withoutSystem = (type: string) => type.toLowerCase().replace(/^system\./, '');
/** What [Environment]::GetFolderPath calls the user's own folders. */
function folderCalled(name: string): Word {
  const called = name.toLowerCase().replace('personal', 'mydocuments').replace('desktopdirectory', 'desktop');
  const folder = KNOWN_FOLDERS.find((each) => called === each || called === `my${each}`);
  if (called === 'userprofile') return plainWord(homeFolder());
  return folder ? plainWord(knownFolder(folder)) : UNKNOWN_WORD;
}

class Reader {
  private at = 0;
  /** Where each begins and ends. What runs several times is read as often. */
  private readonly remarks = new Map<number, number>();
  private readonly script: string;
  private readonly acts: Acts;
  private place: Place;
  /** Where .NET looks for what has no whole path, wherever the script goes. */
  private readonly start: Place;
  private readonly variables = new Map<string, Word>();
  /** What runs there may run more than once, or not at all. */
  private depth = 0;
  private writes: { to: Word; appends: boolean }[] = [];
  constructor(script: string, folder: string, acts: Acts) {
    this.script = script;
    this.acts = acts;
    this.start = { folder, windows: true };
    this.place = this.start;
  }

  /** What stands here, which is then passed by. */
  private take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.script);
    if (found && REMARKS.has(pattern) && found[0].includes('#')) this.remarks.set(this.at, pattern.lastIndex);
    if (found) this.at += found[0].length;
    return found;
  }

  withoutRemarks(): string {
    return [...this.remarks]
      .toSorted(([one], [other]) => other - one)
      .reduce((left, [from, to]) => `${left.slice(0, from)}\n${left.slice(to)}`, this.script);
  }

  private sees(pattern: RegExp): boolean {
    pattern.lastIndex = this.at;
    return pattern.test(this.script);
  }

  private takeSign(sign: string): boolean {
    const isHere = this.script.startsWith(sign, this.at);
    if (isHere) this.at += sign.length;
    return isHere;
  }

  private fail(): never {
    throw new Unreadable(this.script.slice(this.at, this.at + 20));
  }

  private expect(sign: string): void {
    if (!this.takeSign(sign)) this.fail();
  }

  private need(isHarmless: boolean, what: string): void {
    if (!isHarmless) this.acts.unknown(what);
  }

  private call(name: string, words: readonly Word[], place = this.place): Call {
    return { name, words, place, acts: this.acts, shell: 'powershell' };
  }

  private skipBlanks(): void {
    this.take(BLANKS);
    this.take(COMMENT);
  }

  /** Up to the closing sign, which is passed by; without one, to the end. Gives what they give. */
  statements(closing = ''): Word {
    const given: Word[] = [];
    for (let mayBeSkipped = false; ;) {
      this.take(BREAKS);
      if (closing ? this.takeSign(closing) : this.at >= this.script.length) break;
      if (this.at >= this.script.length) this.fail();
      const { place } = this;
      given.push(this.statement());
      // The rest would then run where the script already was.
      if (mayBeSkipped && place !== this.place) this.acts.unknown('cd');
      this.skipBlanks();
      mayBeSkipped = this.take(/&&|\|\|/y) !== null;
      if (!mayBeSkipped && !this.sees(/[\n;)}]|$/y)) this.fail();
    }
    const [only] = given;
    return only && given.length === 1 ? only : UNKNOWN_WORD;
  }

  private within(closing: string): Word {
    this.depth++;
    const given = this.statements(closing);
    this.depth--;
    return given;
  }

  /** Known where it is given once in the whole script, and before it is read. */
  private assign(name: string, value: Word): void {
    const sets = String.raw`\$\{?(?:\w+:)?${name}\}?\s*(?:[-+*/%]?=(?!=)|\+\+|--)|foreach\s*\(\s*\$${name}\b|(?:\+\+|--)\$${name}\b`;
    const isOnce = this.script.match(new RegExp(sets, 'gi'))?.length === 1;
    if (STEERS.test(name)) this.acts.unknown(`$${name}`);
    this.variables.set(name.toLowerCase(), isOnce ? value : UNKNOWN_WORD);
  }

  private statement(): Word {
    if (this.sees(OTHER_KEYWORD)) this.fail();
    if (this.take(OUTPUT_IN_UTF8)) return plainWord('');
    const element = this.take(ELEMENT);
    if (element) {
      // Elsewhere than in a table of its own, it may be something that exists outside of the script.
      this.need(this.variables.get(element[1]?.toLowerCase() ?? '')?.isTable === true, '[');
      return this.statement();
    }
    const keyword = this.take(KEYWORD)?.[0].toLowerCase();
    if (keyword) return this.controlled(keyword);
    const [, type, name, operator] = this.take(ASSIGNMENT) ?? [];
    if (!name) return this.pipeline();
    this.need(!type || VALUE_TYPES.has(withoutSystem(type)), `[${type}]`);
    this.take(NEW_LINES);
    const value = this.statement();
    this.assign(
      name,
      operator === '=' && !type
        ? value
        : { ...UNKNOWN_WORD, ...(type?.toLowerCase() === 'string' && { isText: true }) },
    );
    return UNKNOWN_WORD;
  }

  private controlled(keyword: string): Word {
    this.take(NEW_LINES);
    if (/^(?:return|exit|throw|break|continue)$/.test(keyword))
      return this.sees(/[;)}]|$/y) ? UNKNOWN_WORD : this.statement();
    if (keyword === 'foreach') {
      const name = this.take(/\(\s*\$(\w+)\s+in\s+/iy)?.[1] ?? this.fail();
      const of = this.within(')');
      this.assign(name, oneOf(of));
      this.body();
      return UNKNOWN_WORD;
    }
    if (keyword !== 'try' && keyword !== 'do') this.condition();
    this.body();
    for (;;) {
      const before = this.at;
      this.take(NEW_LINES);
      const next = this.take(/(?:elseif|else|catch|finally|while)(?=[\s({[])/iy)?.[0].toLowerCase();
      if (!next || (next === 'while') !== (keyword === 'do')) {
        this.at = before;
        return UNKNOWN_WORD;
      }
      this.take(NEW_LINES);
      if (next === 'elseif' || next === 'while') this.condition();
      if (next === 'while') return UNKNOWN_WORD;
      if (next === 'catch') this.take(/(?:\[[\w.]+\][\s,]*)+/y);
      this.withItem(UNKNOWN_WORD, () => this.body());
    }
  }

  private condition(): void {
    this.expect('(');
    this.within(')');
    this.take(NEW_LINES);
  }

  private body(): void {
    this.take(NEW_LINES);
    this.expect('{');
    this.within('}');
  }

  /** `$_` is what comes down the pipe, for as long as `run` takes. */
  private withItem<T>(item: Word, run: () => T): T {
    const around = this.variables.get('_') ?? UNKNOWN_WORD;
    this.variables.set('_', item);
    const result = run();
    this.variables.set('_', around);
    return result;
  }

  private pipeline(): Word {
    const around = this.writes;
    this.writes = [];
    let passed: Word | undefined;
    do {
      this.take(NEW_LINES);
      const isCommand = this.sees(CALLS) || !this.sees(STARTS_EXPRESSION);
      passed = isCommand ? this.command(passed) : this.expression();
      this.skipBlanks();
      while (this.redirect()) this.skipBlanks();
    } while (this.take(/\|(?!\|)/y));
    for (const { to, appends } of this.writes)
      changes(
        { ...this.call('', []), via: appends ? 'appending with >>' : 'writing with >' },
        appends ? 'adds' : 'writes',
        [to],
      );
    this.writes = around;
    return passed;
  }

  private redirect(): boolean {
    if (this.take(REDIRECT)) return true;
    const [found, arrow] = this.take(WRITES) ?? [];
    if (found) this.writes.push({ to: this.argumentItem(), appends: arrow === '>>' });
    return found !== undefined;
  }

  private command(passed: Word | undefined): Word {
    const isCalled = this.take(CALLS);
    const path = isCalled ? (this.sees(/["'(@{$]/y) ? this.primary() : this.bareWord()) : undefined;
    const written = path?.text ?? (this.take(COMMAND_NAME) ?? this.take(PATH_NAME))?.[0] ?? this.fail();
    const words = passed ? this.withItem(oneOf(passed), () => this.words()) : this.words();
    if (path && (!isTold(path) || !path.text)) {
      this.acts.unknown('&');
      return UNKNOWN_WORD;
    }
    const lower = written.toLowerCase();
    // With its ending it is no command of PowerShell's own.
    const name = /[\\/]/.test(written) ? written : lower.replace(/\.exe$/, '');
    const isOwn = CMDLET_NAMES.has(name) || /^(?:[a-z]+-[a-z]+|start|saps|ii)$/.test(name);
    const given = words.map((word) => (word.isSplit && !isOwn ? { ...word, unknown: true } : word));
    const call = { ...this.call(name, given), piped: passed ? [passed] : undefined };
    if (/^(?:cd|chdir|sl|set-location)$/.test(name)) this.moveTo(words, passed);
    else if (name.startsWith('convertto-') && passed?.isProcess) this.acts.unknown(name);
    else judge(lower.endsWith('.exe') ? { ...call, shell: 'prompt' } : call);
    return givenBy(call);
  }

  private words(): Word[] {
    const words: Word[] = [];
    for (;;) {
      this.skipBlanks();
      if (this.redirect()) continue;
      if (this.sees(/[\n;|)}]|&&|$/y)) return words;
      const [parameter, colon] = this.take(PARAMETER) ?? [];
      if (parameter) words.push(plainWord(parameter.replace(/:[ \t]*$/, '')));
      if (!parameter || colon) words.push(this.argument());
    }
  }

  /** "a, b" is one argument with two values. */
  private argument(): Word {
    const isQuoted = this.sees(/["'($@{]/y);
    const items = [this.argumentItem()];
    for (;;) {
      this.skipBlanks();
      if (!this.takeSign(',')) break;
      this.take(NEW_LINES);
      items.push(this.argumentItem());
    }
    const value =
      items.length === 1
        ? items[0]
        : {
            text: items.map(({ text }) => text).join(','),
            list: items,
            unknown: items.some(({ unknown }) => unknown),
          };
    // On its way to a program a quote inside a word is not escaped, and can split it in two.
    return {
      ...(value ?? this.fail()),
      ...(isQuoted && { isValue: true }),
      ...(/"|\s.*\\$/s.test(value?.text ?? '') && { isSplit: true }),
    };
  }

  private argumentItem(): Word {
    if (this.sees(/@\w/y)) this.fail();
    const item =
      this.sees(/["'(@{$]/y) && !this.sees(STARTS_PATH) ? this.withMembers(this.primary()) : this.bareWord();
    if (!this.sees(ENDS_WORD)) this.fail();
    return item;
  }

  private bareWord(): Word {
    const parts: Word[] = [];
    while (!this.sees(ENDS_WORD)) {
      const bare = this.take(BARE_TEXT)?.[0];
      parts.push(bare !== undefined ? plainWord(bare) : this.sees(/\$/y) ? this.variable() : this.quoted());
    }
    if (parts.length === 0 || parts[0]?.text === '--%') this.fail();
    return joined(parts);
  }

  private expression(): Word {
    const operands = [this.operand()];
    const operators: string[] = [];
    for (;;) {
      this.skipBlanks();
      const operator = this.take(BINARY)?.[0];
      if (!operator) break;
      operators.push(operator.toLowerCase());
      this.take(NEW_LINES);
      operands.push(this.operand());
    }
    const [first = UNKNOWN_WORD, second] = operands;
    if (!second) return first;
    if (operators.every((operator) => operator === ','))
      return { text: '', list: operands, unknown: operands.some(({ unknown }) => unknown) };
    if (operators.every((operator) => operator === '+')) return joined(operands);
    // `'trip-{0}.jpg' -f 1` ends as its form does, and `$_.Name -replace 'IMG', 'Rome'` as the name did.
    if (operators[0] === '-f' && isTold(first)) return { ...TEXT, ending: first.text.replace(/^.*\}/s, '') };
    if (
      operators[0] === '-replace' &&
      first.ending &&
      operands
        .slice(1)
        .every(
          (word) =>
            isTold(word) && /^[\w\s-]*$/.test(word.text) && !first.ending?.includes(word.text.toLowerCase()),
        )
    )
      return first;
    return /^-(?:[ci]?replace|join|f)$/.test(operators[0] ?? '') ? TEXT : UNKNOWN_WORD;
  }

  private operand(): Word {
    this.skipBlanks();
    const number = this.take(NUMBER)?.[0];
    if (number) return this.withMembers(plainWord(number));
    if (this.take(UNARY)) return (this.operand(), TEXT);
    const type = this.take(TYPE)?.[1];
    if (!type) return this.withMembers(this.primary());
    if (this.sees(/::/y)) return this.withMembers(this.ofType(withoutSystem(type)));
    this.need(VALUE_TYPES.has(withoutSystem(type)), `[${type}]`);
    // What it is cast to, or nothing, as in `-is [int]`.
    const value = this.sees(/[ \t]*(?:["'(@{$[]|\d|-\d)/y) ? this.operand() : UNKNOWN_WORD;
    return /^(?:string|void)$/i.test(type) ? { ...value, isText: true } : UNKNOWN_WORD;
  }

  private ofType(type: string): Word {
    const [, written = this.fail(), opens] = this.take(MEMBER) ?? [];
    const name = written.toLowerCase();
    const given = opens ? this.methodArguments() : [];
    const [first, second] = given;
    const role = roleOf(type, name);
    // .NET starts from where the script began, wherever that has gone since.
    const call = {
      ...this.call(name, given, this.start),
      via: `[${type === 'io.file' ? 'IO.File' : 'IO.Directory'}]::${written}`,
    };
    if (role && isTransfer(role))
      transfers(call, { does: role, from: first ? [first] : [], to: second ? [second] : [], keeps: false });
    else if (role && isChange(role)) changes(call, role, first ? [first] : []);
    // It is given nothing and only gives something, and a reader can tell what that shows.
    else if (!role && (!opens || (name.startsWith('get') && given.length === 0)))
      this.acts.strange(`[${type}]::${written}`);
    else
      this.need(
        role !== undefined &&
          (!first || onlyLooks(role, first, call, false)) &&
          !given.some(({ text }) => isElsewhere(text)),
        `[${type}]::${written}`,
      );
    if (name === 'getfolderpath') return folderCalled(first?.text ?? '');
    if (/^(?:combine|join)$/.test(name) && given.every(isTold))
      return plainWord(given.map(({ text }) => text).join('/'));
    return /^(?:string|io\.path|io\.file|convert|regex)$/.test(type) ? TEXT : UNKNOWN_WORD;
  }

  private primary(): Word {
    if (this.sees(/["']/y)) return this.quoted();
    if (this.takeSign('$(') || this.takeSign('@(') || this.takeSign('(')) return this.within(')');
    if (this.takeSign('@{')) return this.table();
    if (this.takeSign('{')) {
      const { place } = this;
      const given = this.within('}');
      if (place !== this.place) this.acts.unknown('cd');
      return { ...given, ...(!given.isText && { unknown: true }), isBlock: true };
    }
    return this.variable();
  }

  private variable(): Word {
    const [, drive = '', name, bracedDrive = '', braced] = this.take(VARIABLE) ?? this.fail();
    const called = (name ?? braced ?? '').toLowerCase();
    if (/^env:$/i.test(drive || bracedDrive)) {
      const value = variableWord(called, this.place);
      if (value.secret) this.acts.unknown(called);
      return value;
    }
    const own = this.variables.get(called === 'psitem' ? '_' : called);
    if (own) return own;
    if (called === 'home') return plainWord(homeFolder());
    return called === 'pwd' ? plainWord(this.place.folder) : UNKNOWN_WORD;
  }

  private table(): Word {
    for (;;) {
      this.take(BREAKS);
      if (this.takeSign('}')) return { ...UNKNOWN_WORD, isTable: true };
      if (!this.take(TABLE_KEY)) this.fail();
      this.statement();
      this.skipBlanks();
      if (!this.sees(/[\n;}]/y)) this.fail();
    }
  }

  /** Members follow without a blank between. */
  private withMembers(of: Word): Word {
    const [, written, opens] = this.take(MEMBER) ?? [];
    if (written)
      return this.withMembers(
        this.member(of, written.toLowerCase(), opens ? this.methodArguments() : undefined),
      );
    if (this.takeSign('[')) {
      this.expression();
      this.expect(']');
      return this.withMembers(of.list ? UNKNOWN_WORD : of);
    }
    return this.take(STEPS) ? UNKNOWN_WORD : of;
  }

  private member(of: Word, name: string, given: readonly Word[] | undefined): Word {
    const isText = of.isText === true || (isTold(of) && !of.list);
    if (!given) {
      // What a process was started with is, for lack of better, what this one was.
      if (/^(?:startinfo|environment)/.test(name)) this.acts.unknown(name);
      if (of.found && /^(?:fullname|pspath|group)$/.test(name)) return of;
      const ending = /^(?:name|extension)$/.test(name)
        ? /\.\w+$/.exec(of.found?.names[0] ?? '')?.[0]
        : undefined;
      return of.found && /^(?:name|basename|extension|directoryname)$/.test(name)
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

  private methodArguments(): Word[] {
    this.take(NEW_LINES);
    if (this.takeSign(')')) return [];
    const given = this.expression();
    this.take(NEW_LINES);
    this.expect(')');
    return [...(given.list ?? [given])];
  }

  private quoted(): Word {
    const single = this.take(SINGLE_QUOTED)?.[1];
    if (single !== undefined) return plainWord(single.replaceAll("''", "'"));
    this.expect('"');
    const parts: Word[] = [plainWord('')];
    for (;;) {
      const plain = this.take(QUOTED_TEXT)?.[0];
      const escaped = plain === undefined ? this.take(ESCAPED)?.[1] : undefined;
      if (plain !== undefined) parts.push(plainWord(plain));
      else if (escaped !== undefined) parts.push(plainWord(ESCAPES.get(escaped) ?? escaped));
      else if (this.takeSign('""')) parts.push(plainWord('"'));
      else if (this.takeSign('"')) return joined(parts);
      else parts.push(this.takeSign('$(') ? this.within(')') : this.variable());
    }
  }

  private moveTo(words: readonly Word[], passed: Word | undefined): void {
    const [to, ...more] = words.filter(({ text }) => !/^-(?:path|literalpath)$/i.test(text));
    const folder = resolve(this.place.folder, to?.text.replace(/^~(?=$|[\\/])/, homeFolder) ?? '');
    const isSure = to && more.length === 0 && !passed && this.depth === 0 && this.acts.list.length === 0;
    if (
      !isSure ||
      to.found ||
      !mayLookAt(to, this.place) ||
      /^\w{2,}:|[*?[]/.test(to.text) ||
      !isFolder(folder)
    )
      return this.acts.unknown('cd');
    this.place = { ...this.place, folder };
  }
}

/** Any of several values. */
const oneOf = (value: Word) => (value.list ? UNKNOWN_WORD : value);

/** One text of several, or nothing that can be told but its ending. */
function joined(parts: readonly Word[]): Word {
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

/** `folder` is where the script starts. */
export function readPowershell(written: string, folder: string, acts: Acts): string {
  const script = written.replaceAll('\r\n', '\n');
  const reader = new Reader(script, folder, acts);
  if (CONFUSING.test(script)) acts.unknown('a character that reads as another');
  try {
    if (!script.trim()) acts.unknown('nothing');
    reader.statements();
  } catch (error) {
    if (!(error instanceof Unreadable)) throw error;
    acts.unknown(error.message);
  }
  return reader.withoutRemarks();
}
