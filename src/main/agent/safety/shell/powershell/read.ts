// Reads a PowerShell script as it would run: its tree is followed, and the values that name places are worked out where that
// can be done. Each command, method and type that is not known is written down as such.
import { resolve } from 'node:path';
import { homeFolder, knownFolder } from '../../../../core/files/known-folders.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import type { Acts } from '../acts.ts';
import { environmentHoldsSecrets, variableWord } from '../environment.ts';
import { isElsewhere, mayLookAt, maySearch } from '../places.ts';
import { isKeyInFull, isRegistryKey, mayShowKey } from '../registry.ts';
import { packingCall } from '../programs/packing.ts';
import { pathsOf } from '../programs/call.ts';
import { notePacking } from '../programs/packed.ts';
import { runWindowsProgram } from '../programs/run-windows.ts';
import { DRIVES, isOnDrives, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { parse, Unreadable } from './parse.ts';
import type { Argument, Command, Expression, Statement } from './syntax.ts';
import {
  ABOUT_PLACES,
  ALIASES,
  COM_OBJECTS,
  METHODS,
  OTHER_PARAMETERS,
  OTHERS,
  PLACE_PARAMETERS,
  PRINT_FILES,
  PRIVATE,
  PROPERTIES,
  STATIC_MEMBERS,
  TELLS,
  TEXT_METHODS,
  USERS_FOLDERS,
  VALUE_PARAMETERS,
  VALUE_TYPES,
} from './vocabulary.ts';

/** The values of an expression, as far as they can be told. */
type Values = Word[];

const UNKNOWN: Values = [UNKNOWN_WORD];
const TEXT: Word = { ...UNKNOWN_WORD, isText: true };
const LINES: Values = [TEXT];
/** The content of a file that lies in an archive. */
const OPENED: Word = { ...UNKNOWN_WORD };
/** Of a file that was found, these still name it. */
const NAMES_FILE = /^(?:fullname|pspath|path)$/;
/** Of a drive, these say where it is. */
const NAMES_DRIVE = /^(?:name|root|rootdirectory|fullname|driveletter|deviceid)$/;
/** As many rounds of a loop are followed one by one. */
const MOST_ROUNDS = 20;
/** They hand on what comes down the pipe. */
const HANDS_ON = /^(?:where|sort|select|group)-object$/;

class Reading {
  private place: Place;
  /** Where .NET looks for what has no whole path, wherever the script goes. */
  private readonly start: Place;
  private readonly variables = new Map<string, Values>();
  private readonly functions = new Set<string>();
  /** The variables that held a table of the script's own. */
  private readonly tables = new Set<string>();
  /** What runs there may run more than once, or not at all. */
  private inBrackets = 0;
  /** How often a variable whose value was known got one that is not. */
  private forgotten = 0;
  /** It was judged by where it was written. Another place, and other values, would change what it reads. */
  private keepsBlock = false;
  private readonly acts: Acts;
  constructor(folder: string, acts: Acts) {
    this.start = { folder, windows: true };
    this.place = this.start;
    this.acts = acts;
  }

  private need(isHarmless: boolean, what: string): void {
    if (!isHarmless) this.acts.unknown(what);
  }

  /** All that they give. */
  statements(body: readonly Statement[]): Values {
    return body.flatMap((statement) => this.statement(statement));
  }

  private within(body: readonly Statement[]): Values {
    this.inBrackets++;
    const before = this.forgotten;
    const values = this.statements(body);
    // What one round changes, the next one reads.
    if (this.forgotten > before) this.statements(body);
    this.inBrackets--;
    return values;
  }

  /** A value is only known when it is given once, in a place that is passed once. */
  private assign(name: string, values: Values): void {
    const isKnown = this.variable(name).some(({ unknown }) => !unknown);
    const isLast = this.inBrackets === 0 && !this.variables.has(name);
    if (isKnown) this.forgotten++;
    this.need(!isKnown || !this.keepsBlock, `$${name}, which a block may read`);
    this.variables.set(name, isLast ? values : UNKNOWN);
  }

  /** One by one where a few values are written out, so that each round knows its own; else all as one round. */
  private roundsOf(values: Values): Values[] {
    const areWritten = values.every(({ unknown, found }) => !unknown && !found);
    const isFollowed = this.inBrackets === 0 && values.length <= MOST_ROUNDS && areWritten;
    return isFollowed && values.length > 0 ? values.map((value) => [value]) : [values];
  }

  private statement(statement: Statement): Values {
    switch (statement.kind) {
      case 'pipeline': {
        const values = this.pipeline(statement.parts);
        for (const { to, appends } of statement.writes ?? [])
          this.writesFile(
            appends ? 'add' : 'write',
            this.value(to),
            appends ? 'appending with >>' : 'writing with >',
          );
        return values;
      }
      case 'set':
        this.acts.unknown('=');
        this.value(statement.of);
        this.statement(statement.value);
        return [];
      case 'function':
        this.acts.unknown(`function ${statement.name}`);
        this.functions.add(statement.name);
        this.within(statement.body);
        return [];
      case 'assignment':
        if (isTable(statement.value)) this.tables.add(statement.name);
        this.assign(statement.name, this.statement(statement.value));
        return [];
      case 'element':
        this.need(this.tables.has(statement.name), `$${statement.name}[]`);
        this.value(statement.at);
        this.statement(statement.value);
        return [];
      case 'each': {
        const values = this.statements(statement.of);
        this.assign(statement.name, values);
        const rounds = this.roundsOf(values);
        for (const round of rounds) {
          if (rounds.length > 1) this.variables.set(statement.name, round);
          this.within(statement.body);
        }
        // It may end early, and then keeps any of them.
        if (rounds.length > 1) this.variables.set(statement.name, [UNKNOWN_WORD, ...values]);
        return UNKNOWN;
      }
      case 'group': {
        const around = this.variables.get('_');
        if (statement.hasItem) this.variables.set('_', UNKNOWN);
        this.within(statement.parts);
        if (statement.hasItem) this.variables.set('_', around ?? UNKNOWN);
        return UNKNOWN;
      }
    }
  }

  private pipeline(parts: readonly (Command | Expression)[]): Values {
    let passed: Values | null = null;
    for (const part of parts) {
      passed = part.kind === 'command' ? this.command(part, passed) : this.value(part);
    }
    return passed ?? [];
  }

  private command({ name: called, path, given }: Command, passed: Values | null): Values {
    const written = path ? this.calledBy(path) : called;
    if (written === null || this.functions.has(written)) {
      this.acts.unknown(called);
      for (const { value } of given) if (value) this.value(value);
      return UNKNOWN;
    }
    const name = ALIASES.get(written) ?? written;
    if (name === 'set-location') return this.moveTo(given, passed);
    if (name === 'add-type') return this.library(given);
    if (name === 'new-object') return this.newObject(given);
    const aboutPlaces = ABOUT_PLACES.has(name);
    const prints = PRINT_FILES.has(name);
    if (!aboutPlaces && !prints && !OTHERS.has(name)) return this.program(written, given, passed);

    const looksUp = /^test-\w*connection$/.test(name);
    for (const { parameter = '', value } of given) {
      const known =
        [PLACE_PARAMETERS, VALUE_PARAMETERS, OTHER_PARAMETERS].some((names) =>
          names.has(parameter.toLowerCase()),
        ) ||
        (looksUp &&
          /^(?:computername|cn|informationlevel|tcpport|commontcpport|timeoutseconds)$/i.test(parameter));
      this.need(!parameter || known, `-${parameter}`);
      // A word with a dash that is no parameter here may be one there.
      this.need(value?.kind !== 'text' || !/^-\D/.test(value.text), 'a parameter');
    }
    if (aboutPlaces || prints) return this.files(name, given, passed, prints);
    return this.others(name, given, passed);
  }

  /** The name of a program that is called by its path. Null where it could be any, or a script. */
  private calledBy(path: Expression): string | null {
    const [word, ...more] = this.value(path, { runs: true });
    const isPlain = word && !word.unknown && !word.found && more.length === 0 && /^[\w.-]+$/.test(word.text);
    return isPlain && !/\.ps1$/i.test(word.text) ? word.text.toLowerCase() : null;
  }

  private writesFile(change: 'write' | 'add', values: Values, via: string): void {
    const [word, ...more] = values;
    const [path, ...others] = (word && pathsOf(word, this.place)) ?? [];
    if (!path || more.length > 0 || others.length > 0 || word?.found) this.acts.untold('write', via);
    else this.acts.write(path, via, { edits: change === 'add' });
  }

  /** Blocks are run on what comes down the pipe. */
  private others(name: string, given: readonly Argument[], passed: Values | null): Values {
    const around = this.variables.get('_');
    const piped = passed ?? UNKNOWN;
    const values = (name === 'foreach-object' ? this.roundsOf(piped) : [piped]).flatMap((round) => {
      this.variables.set('_', round);
      return given.flatMap(({ value }) => (value ? this.value(value, { runs: true }) : []));
    });
    this.variables.set('_', around ?? UNKNOWN);
    this.need(!values.some(({ text }) => isElsewhere(text)), 'another computer');
    if (/^get-(?:ciminstance|wmiobject)$/.test(name)) {
      const isKnown = values.every(({ unknown, text }) => !unknown && !/environment/i.test(text));
      this.need(isKnown || !environmentHoldsSecrets(), 'the variables of the environment');
    }
    // What is looked up can carry what was read here out of the house.
    if (/^test-\w*connection$/.test(name))
      this.need(!values.some(({ unknown }) => unknown), 'an address that cannot be told');
    if (name === 'foreach-object') {
      // Given a name in place of a block, it calls the method of that name.
      const names = given.flatMap(({ value }) => (value && value.kind !== 'block' ? [value] : []));
      const isProperty = names.every(
        (each) => each.kind === 'text' && PROPERTIES.has(each.text.toLowerCase()),
      );
      this.need(isProperty, 'a method by its name');
      return names.length > 0 ? UNKNOWN : values;
    }
    if (name === 'write-output') return values;
    if (listsDrives(name, values)) return [DRIVES];
    if (/^(?:out-string|convertto-)/.test(name)) return LINES;
    if (name === 'get-process' && given.every(({ parameter }) => !parameter || /^name$/i.test(parameter)))
      return values.length > 0 ? values.map(({ text }) => ({ ...UNKNOWN_WORD, process: text })) : UNKNOWN;
    if (name === 'join-path') return joinedPath(values);
    // A count of files leaves them as they are, and a property made up here could name another.
    const keepsFiles =
      name !== 'select-object' || values.every(({ text }) => /^\d+$|^(?:fullname|pspath)$/i.test(text));
    return HANDS_ON.test(name) && keepsFiles ? (passed ?? UNKNOWN) : UNKNOWN;
  }

  /** The places are those that it names, or else those that come down the pipe, or else where it runs. */
  private files(name: string, given: readonly Argument[], passed: Values | null, prints: boolean): Values {
    const places: Word[] = [];
    const names: Word[] = [];
    let before = '';
    const hasPattern = given.some(({ parameter }) => /^pattern$/i.test(parameter ?? ''));
    let takesText = name === 'select-string' && !hasPattern;
    for (const { parameter = '', value } of given) {
      const option = (parameter || before).toLowerCase();
      const takesNext = !value && (VALUE_PARAMETERS.has(option) || PLACE_PARAMETERS.has(option));
      before = takesNext ? option : '';
      const values = value ? this.value(value) : [];
      if (VALUE_PARAMETERS.has(option)) {
        if (/^(?:filter|include)$/.test(option)) names.push(...values);
      } else if (takesText && value && !option) takesText = false;
      else places.push(...values);
    }
    // A search takes lines for what to look in, and everything else for the names of files.
    const piped = (passed ?? []).filter(({ isText }) => !isText || name !== 'select-string');
    if (name === 'select-string' && passed && piped.length === 0 && places.length === 0) return LINES;
    const named = [...piped, ...places];
    const all = named.length > 0 ? named : [plainWord('.')];
    const goesDeep = given.some(({ parameter }) => /^r/i.test(parameter ?? ''));
    const levels = name === 'get-childitem' ? (goesDeep ? Infinity : 1) : 0;
    this.need(
      all.every((word) => this.mayLookAt(word, levels)),
      name,
    );
    const found = all.flatMap((word) => word.found ?? []);
    // An `env:` drive is a folder of variables.
    if (prints)
      this.need(
        found.every((search) => maySearch(search, this.place)),
        name,
      );
    if (prints) return name === 'import-csv' ? UNKNOWN : LINES;
    if (!/^get-(?:childitem|item)$/.test(name)) return UNKNOWN;
    return [{ text: 'found', found: { ...foundBelow(all, names), ...(!goesDeep && { flat: true }) } }];
  }

  /** `levels`: how far below a key of the registry it shows what is there. */
  private mayLookAt(word: Word, levels = 0, place = this.place): boolean {
    const keys = [word.text, ...(word.found?.folders ?? [])].filter(isRegistryKey);
    if (!keys.every((key) => mayShowKey(key, word.found ? Infinity : levels))) return false;
    if (isKeyInFull(word.text)) return !word.unknown;
    const [, variable] = /^env:[\\/]?(.*)$/i.exec(word.text) ?? [];
    if (variable === undefined) return mayLookAt(word, place);
    return variable && !/[*?[]/.test(variable)
      ? !variableWord(variable, this.place).secret
      : !environmentHoldsSecrets();
  }

  private moveTo(given: readonly Argument[], passed: Values | null): Values {
    const isPlain = given.every(({ parameter = 'path' }) => PLACE_PARAMETERS.has(parameter.toLowerCase()));
    const isSure = isPlain && passed === null && this.acts.list.length === 0;
    this.need(
      isSure && this.inBrackets === 0 && !this.keepsBlock,
      'a move that may not happen, or not for all',
    );
    const values = given.flatMap(({ value }) => (value ? this.value(value) : []));
    const [to, ...more] = values;
    if (!to || more.length > 0 || to.found || !this.mayLookAt(to) || /^\w{2,}:|[*?[]/.test(to.text)) {
      this.acts.unknown('a place that cannot be told');
      return [];
    }
    const path = to.text.replace(/^~(?=$|[\\/])/, homeFolder);
    const folder = resolve(this.place.folder, path);
    // The script goes on where it was.
    this.need(isFolder(folder), 'a folder that is not there');
    this.place = { ...this.place, folder };
    return [];
  }

  /** Brings in a part of .NET itself. Whatever else it is given, it compiles and runs. */
  private library(given: readonly Argument[]): Values {
    const written = given.flatMap(({ parameter, value }) => [
      ...(parameter === undefined ? [] : [parameter]),
      ...(value ? this.value(value).map(({ text }) => text) : []),
    ]);
    const [named = '', ...libraries] = written;
    this.need(/^AssemblyName$/i.test(named) && areOwnLibraries(libraries), 'add-type');
    return [];
  }

  private newObject([first, ...others]: readonly Argument[]): Values {
    const [byName, hasType] = [/^com(?:object)?$/i, /^(?:type(?:name)?)?$/i].map((form) =>
      form.test(first?.parameter ?? ''),
    );
    // Of anything but an empty object, a property that is set can change the thing itself.
    const sets = others.some(({ parameter }) => /^property$/i.test(parameter ?? ''));
    const isKnown = others.every(({ parameter = '' }) =>
      /^(?:|arg(?:umentlist)?|property)$/i.test(parameter),
    );
    this.need(isKnown && (byName === true || hasType === true), 'new-object');
    const [type, ...values] = [first, ...others].flatMap((each) =>
      each?.value ? this.value(each.value) : [],
    );
    const name = withoutSystem(type?.text.toLowerCase() ?? '');
    if (byName) this.need(COM_OBJECTS.has(name) && values.length === 0, name);
    else if (name === 'io.streamreader') this.need(!sets && values[0] === OPENED, name);
    else if (name === 'io.driveinfo') this.need(!sets && values.every((word) => this.mayLookAt(word)), name);
    else if (others.length > 0 || PRIVATE.test(name))
      this.need(VALUE_TYPES.has(name) && (!sets || /^ps(?:custom)?object$/.test(name)), name);
    return name === 'io.driveinfo' ? [DRIVES] : UNKNOWN;
  }

  /** A program gets its words as text, with the dashes and the case in which they were written. */
  private program(written: string, given: readonly Argument[], passed: Values | null): Values {
    const around = this.variables.get('_');
    if (passed) this.variables.set('_', passed);
    const values = given.map(({ parameter, value }) => ({
      parameter,
      // A new name may be worked out for each file that comes down the pipe.
      values: value && this.value(value, { runs: /^(?:rename-item|rni|ren)$/.test(written) }),
    }));
    this.variables.set('_', around ?? UNKNOWN);
    const words = values.flatMap(({ parameter, values: list = [] }): Word[] => {
      const whole = list.length > 1 ? [plainWord(list.map(({ text }) => text).join(',')), ...list] : list;
      if (parameter === undefined) return whole;
      return list.length > 0 ? [{ ...UNKNOWN_WORD, text: `-${parameter}` }] : [plainWord(`-${parameter}`)];
    });
    // A quote inside an argument is not escaped on its way to a program, and can split it in two.
    const isSplit = words.some(({ text }) => text.includes('"') || /\s.*\\$/s.test(text));
    const name = written.replace(/\.exe$/, '');
    runWindowsProgram({
      name,
      words: isSplit ? words.map((word) => ({ ...word, isSplit })) : words,
      given: values.map(({ parameter, values: list }) => ({
        parameter: parameter?.toLowerCase(),
        values: list,
      })),
      place: this.place,
      acts: this.acts,
      piped: passed,
      builtIns: name !== written,
    });
    return LINES;
  }

  /** Every part is looked into. With `runs`, also what a block does and gives. */
  private value(expression: Expression, { runs = false } = {}): Word[] {
    switch (expression.kind) {
      case 'text':
        return [plainWord(expression.text)];
      case 'joined':
        return [joined(expression.parts.map((part) => this.value(part)))];
      case 'variable':
        return this.variable(expression.name);
      case 'list':
        return expression.items.flatMap((item) => this.value(item, { runs }));
      case 'result': {
        const values = this.within(expression.body);
        // In brackets, what is assigned is also given.
        const gives = expression.body.some(({ kind }) => kind === 'assignment' || kind === 'element');
        return gives ? [...values, UNKNOWN_WORD] : values;
      }
      case 'block': {
        // Whoever keeps a block can run it later, so it has to read also where nothing runs it here.
        const values = this.within(expression.body);
        this.keepsBlock ||= !runs;
        return runs ? values : UNKNOWN;
      }
      case 'table':
        this.within(expression.values);
        return UNKNOWN;
      case 'type':
        this.need(VALUE_TYPES.has(withoutSystem(expression.name)), expression.name);
        return UNKNOWN;
      case 'index':
        this.value(expression.at);
        return this.value(expression.of);
      case 'member':
        return this.member(expression);
      case 'operation':
        return this.operation(expression.operators, expression.operands);
    }
  }

  private variable(name: string): Values {
    if (name.startsWith('env:')) {
      const word = variableWord(name.slice(4), this.place);
      this.need(!word.secret, name);
      return [word];
    }
    const own = this.variables.get(name === 'psitem' ? '_' : name);
    if (own) return own;
    if (name === 'home') return [plainWord(homeFolder())];
    return name === 'pwd' ? [plainWord(this.place.folder)] : UNKNOWN;
  }

  /** .NET starts from where the script began, wherever that has gone since. */
  private changesFile(
    change: 'write' | 'add' | 'copy' | 'move' | 'delete' | 'folder',
    given: readonly Values[],
    via: string,
  ): Values {
    const { acts, start } = this;
    const pathOf = (values: Values = []) =>
      values.length === 1 && values[0] ? (pathsOf(values[0], start)?.[0] ?? null) : null;
    const [path, to] = given.slice(0, 2).map(pathOf);
    const isMove = change === 'copy' || change === 'move';
    const action = change === 'delete' || change === 'move' ? change : 'write';
    if (!path || (isMove && !to) || given.flat().some(({ found }) => found)) acts.untold(action, via);
    else if (isMove) acts[change]([path], to ?? '', { via });
    else if (change === 'delete') acts.delete(path, via);
    else if (change === 'folder') acts.folder(path);
    else acts.write(path, via, { edits: change === 'add' });
    return UNKNOWN;
  }

  private operation(operators: readonly string[], operands: readonly Expression[]): Values {
    const values = operands.map((operand) => this.value(operand));
    const [operator = ''] = operators;
    const [counted] = operands;
    if (/^(?:\+\+|--)$/.test(operator) && counted?.kind === 'variable') {
      this.assign(counted.name, [{ ...UNKNOWN_WORD, isNumber: true }]);
      return [{ ...UNKNOWN_WORD, isNumber: true }];
    }
    // `'trip-{0}.jpg' -f 1` ends as its form does.
    const [form] = values[0] ?? [];
    if (operator === '-f' && form && !form.unknown)
      return [{ ...TEXT, ending: form.text.replace(/^.*\}/s, '') }];
    if (/^-[ci]?replace$/.test(operator) && operators.length === 1) return [replaced(form, values[1] ?? [])];
    if (/^-(?:[ci]?replace|join|f)$/.test(operator)) return LINES;
    return operators.every((operator) => operator === '+') && operands.length > 1
      ? [joined(values)]
      : UNKNOWN;
  }

  private member({ of, name, written, given }: Extract<Expression, { kind: 'member' }>): Values {
    const each = given?.map((value) => this.value(value)) ?? [];
    const values = each.flat();
    const tells = !given || (given.length === 0 && TELLS.test(name));
    this.need(!PRIVATE.test(name), name);
    if (of.kind === 'type') {
      const type = withoutSystem(of.name);
      this.need(!PRIVATE.test(type), type);
      const packing =
        type === 'io.compression.zipfile' && packingCall(name, toldTexts(each.slice(0, 2).flat()));
      if (packing) {
        notePacking(packing, this.start, this.acts, name);
        return UNKNOWN;
      }
      const change = given && FILE_METHODS.get(`${type}.${name}`);
      if (change)
        return this.changesFile(
          change,
          each,
          `[${type === 'io.file' ? 'IO.File' : 'IO.Directory'}]::${written}`,
        );
      if (type === 'io.streamreader' && name === 'new' && values[0] === OPENED) return UNKNOWN;
      const isLibrary = /^reflection\.assembly$/.test(type) && name === 'loadwithpartialname';
      const isKnown = isLibrary ? areOwnLibraries(toldTexts(values)) : STATIC_MEMBERS.get(type)?.test(name);
      this.need(isKnown ?? tells, `[${type}]::${name}`);
      const text = values[0]?.text.toLowerCase() ?? '';
      // What follows the name of a file says how to read it.
      const isPlace = /^io\.(?:file|directory)$/.test(type);
      const places = isPlace ? (each[0] ?? []) : values;
      if (/^(?:io\.(?!path)|drawing\.)/.test(type))
        this.need(
          places.every((word) => this.mayLookAt(word, 0, this.start)),
          type,
        );
      if (type === 'io.file') this.need(places.length === 1 && !places[0]?.found, type);
      if (type === 'io.driveinfo') return [DRIVES];
      if (name === 'combine') return joinedPath(values);
      if (name !== 'getfolderpath') return UNKNOWN;
      const folder = USERS_FOLDERS.get(text);
      return folder
        ? [plainWord(knownFolder(folder))]
        : text === 'userprofile'
          ? [plainWord(homeFolder())]
          : UNKNOWN;
    }
    const owner = this.value(of);
    // A method is judged by what it is called on: of a text it gives another one, and of a file it may replace that.
    const isText = owner.length > 0 && owner.every(isTextual);
    this.need(tells || METHODS.has(name) || (isText && TEXT_METHODS.has(name)), `.${name}()`);
    // Without a way to open it, this is something in an archive, and only read.
    this.need(name !== 'open' || !given || given.length === 0, name);
    // A folder by its number is one of Windows' own, such as the Recycle Bin. A shortcut is made only once it is saved.
    if (name === 'namespace' || name === 'createshortcut')
      this.need(
        values.every((word) => this.mayLookAt(word)),
        name,
      );
    // What a process was started with is, for lack of better, what this one was.
    this.need(!name.startsWith('environment') || !environmentHoldsSecrets(), name);
    if (name === 'open' && given) return [OPENED];
    // The members of a group are what was put into it.
    const names = (word: Word) =>
      word.found && (name === 'group' || (isOnDrives(word) ? NAMES_DRIVE : NAMES_FILE).test(name));
    if (given) return isText || GIVES_TEXT.test(name) ? LINES : UNKNOWN;
    return owner.map((word) => {
      if (names(word)) return word;
      // The names of a file that was found end as its pattern does.
      const ending = /^(?:name|extension)$/.test(name) ? endingOf(word.found?.names) : undefined;
      return word.found && TEXT_PROPERTIES.test(name) ? { ...TEXT, ...(ending && { ending }) } : UNKNOWN_WORD;
    });
  }
}

/** What the methods of .NET's files do with the places that they are given first. */
const FILE_METHODS = new Map<string, 'write' | 'add' | 'copy' | 'move' | 'delete' | 'folder'>([
  ...['writealltext', 'writealllines', 'writeallbytes'].map((name) => [`io.file.${name}`, 'write'] as const),
  ...['appendalltext', 'appendalllines'].map((name) => [`io.file.${name}`, 'add'] as const),
  ['io.file.copy', 'copy'],
  ['io.file.move', 'move'],
  ['io.file.delete', 'delete'],
  ['io.directory.delete', 'delete'],
  ['io.directory.move', 'move'],
  ['io.directory.createdirectory', 'folder'],
]);

/** Of the files that were found, these are texts. */
const TEXT_PROPERTIES = /^(?:name|basename|extension|directoryname|versioninfo)$/;
const GIVES_TEXT =
  /^(?:to(?:string|lower|upper|short\w+|long\w+|titlecase)|trim\w*|substring|pad\w+|getstring|readtoend)$/;

/** Those that come with .NET. */
const areOwnLibraries = (names: readonly string[]) =>
  names.length > 0 && names.every((name) => /^(?:System\.[\w.]+|Presentation\w+|WindowsBase)$/i.test(name));

const withoutSystem = (type: string) => type.replace(/^system\./, '');

function isTable(statement: Statement): boolean {
  const [only, ...more] = statement.kind === 'pipeline' ? statement.parts : [];
  const cast = only?.kind === 'operation' && only.operators[0] === 'cast' ? only.operands[1] : only;
  return more.length === 0 && cast?.kind === 'table';
}

function listsDrives(name: string, values: Values): boolean {
  if (name === 'get-volume') return true;
  const drives = name === 'get-psdrive' ? /^filesystem$/i : /^win32_(?:logicaldisk|volume)$/i;
  return /^get-(?:psdrive|ciminstance|wmiobject)$/.test(name) && values.some(({ text }) => drives.test(text));
}

const isTextual = ({ unknown, found, isText, isNumber }: Word) => !found && (!unknown || isText || isNumber);

/** A pattern for names tells how they end, unless a star is the last of it. */
function endingOf(names: readonly string[] = []): string | undefined {
  return names.length === 1 ? /\.\w+$/.exec(names[0] ?? '')?.[0] : undefined;
}

/** `-replace 'IMG', 'Rome'` leaves the ending as it is, unless that holds what is replaced. */
function replaced(text: Word | undefined, given: Values): Word {
  const [from, to] = given.map((word) => (word.unknown || word.found ? undefined : word.text));
  const ending = text?.ending ?? (text && !text.unknown ? /\.\w+$/.exec(text.text)?.[0] : undefined);
  const isPlain = from !== undefined && /^[\w\s-]+$/.test(from) && /^[\w\s-]*$/.test(to ?? '');
  const isKept = isPlain && ending && !ending.toLowerCase().includes(from.toLowerCase());
  return { ...TEXT, ...(isKept && { ending }) };
}

/** One text of several, or nothing that can be told but its ending. */
function joined(parts: readonly Values[]): Word {
  const words = parts.map((part) => (part.length === 1 ? part[0] : undefined));
  const [drive, ...rest] = words;
  // Whatever follows the name of a drive lies on it.
  if (drive && isOnDrives(drive) && rest.every((word) => word && !word.unknown && !word.found)) return drive;
  if (words.some((word) => !word || word.unknown || word.found)) {
    const last = words.at(-1);
    const ending = last?.ending ?? (last && !last.unknown && !last.found ? last.text : undefined);
    return { ...TEXT, ...(ending && { ending }) };
  }
  return plainWord(words.map((word) => word?.text ?? '').join(''));
}

function joinedPath(parts: Values): Values {
  const isKnown = parts.length > 0 && parts.every((word) => !word.unknown && !word.found);
  return isKnown ? [plainWord(parts.map(({ text }) => text).join('/'))] : UNKNOWN;
}

/** What a listing gives: the files below its places that fit its patterns. */
function foundBelow(places: Values, names: Values): NonNullable<Word['found']> {
  const folders = places.flatMap(
    ({ text, found }) => found?.folders ?? text.replace(/[^\\/]*[*?[].*$/s, '') ?? '.',
  );
  const [pattern] =
    names.length === 0 && places.length === 1
      ? (/[^\\/]*[*?][^\\/]*$/.exec(places[0]?.text ?? '') ?? [])
      : [];
  return {
    folders: folders.map((folder) => folder || '.'),
    names: names.some(({ unknown }) => unknown) ? [] : pattern ? [pattern] : names.map(({ text }) => text),
  };
}

const toldTexts = (values: Values) =>
  values.some(({ unknown, secret, found }) => unknown || secret || found)
    ? []
    : values.map(({ text }) => text);

/** `folder` is where the script starts. */
export function readPowershell(script: string, folder: string, acts: Acts): void {
  try {
    const statements = parse(script);
    if (statements.length === 0) acts.unknown('nothing');
    new Reading(folder, acts).statements(statements);
  } catch (error) {
    if (!(error instanceof Unreadable)) throw error;
    acts.unknown(error.message);
  }
}
