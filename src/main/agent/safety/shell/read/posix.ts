// Reads a command line of a POSIX shell: where each program starts, with which words, and what is written where. Each has to pass
// by itself, whether or not it would run. What cannot be followed is written down as unknown, and the rest is read all the same.
import { resolve } from 'node:path';
import {
  type Assignment,
  type Command,
  type For,
  type HereDocBody,
  type Word as Written,
  forEachChild,
  parse,
  type ParsedScript,
  type Pipeline,
  type Redirection,
  type SyntaxNode,
} from 'unbash';
import { homeFolder } from '../../../../core/files/known-folders.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import type { Acts } from '../acts.ts';
import { redirects } from '../judge/effects.ts';
import { judge } from '../judge/judge.ts';
import { isElsewhere, mayLookAt } from '../may-look.ts';
import { isTold, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { expand, type Runs } from './posix-words.ts';
import { printedBy } from './printed.ts';

/** Of a loop. A longer one is not followed. */
const MAX_ROUNDS = 100;
/** In front of a program, these only say how it shows things. */
const SHAPES_OUTPUT = /^(?:LANG|LC_\w+|TZ|(?:NO|FORCE|CLI)_?COLOR|COLUMNS)=(?!\/)[\w./:+-]*$/;

/** What is only a text there can run later on, "x='a[$(rm b)]'; echo $((x))", and a value is read once more: "${x@P}", "${!x}". */
const HIDES_COMMAND = /'[^']*(?:\$\(|`)|\\[$`]|^\$\{!|@[A-Z]\}$/;

/** Whoever sets these changes what the shell or a program does. */
const STEERS =
  /^(?:BASH|CDPATH|COLUMNS|COMP|DIRSTACK|ENV$|EPOCH|EUID|EXECIGNORE|FCEDIT|FIGNORE|FUNC|GIT_|GLOB|GROUPS|HIST|HOME|HOST|IFS|IGNORE|INPUTRC|LANG|LC_|LD_|LINE|MACHTYPE|MAIL|MAPFILE|OLDPWD|OPT|OSTYPE|PATH|PIPE|POSIX|PPID|PROMPT|PS\d|PWD|RANDOM|READLINE|REPLY|SECONDS|SHELL|SHLVL|SRANDOM|TIME|TMOUT|TMP|UID)/;
const isOwnVariable = (name: string) =>
  /^[a-z]\w*$/i.test(name) && !STEERS.test(name) && !(name in process.env);

/** The variables that lie in a part of a script and are set there. */
function setWithin(node: SyntaxNode): string[] {
  const names = node.type === 'Assignment' ? [node.name] : node.type === 'For' ? [node.name.value] : [];
  if (node.type === 'Command' && node.name?.value === 'read')
    names.push(...node.args.map(({ text }) => text));
  forEachChild(node, (child) => void names.push(...setWithin(child)));
  return names;
}

class Reader implements Runs {
  place: Place;
  private variables = new Map<string, Word>();
  /** As often as each is set in the whole line. */
  private set: readonly string[] | undefined;
  private readonly acts: Acts;
  /** What the last command prints, where that is known. */
  private printed: Word | undefined;
  private rounds = 1;
  constructor(place: Place, acts: Acts) {
    this.place = place;
    this.acts = acts;
  }

  strange(what: string): void {
    if (HIDES_COMMAND.test(what)) this.acts.unknown(what);
    else this.acts.strange(what);
  }

  script({ commands, errors }: ParsedScript): void {
    if (errors?.length) this.acts.unknown(errors[0]?.message ?? '');
    this.set ??= commands.flatMap(setWithin);
    this.nodes(commands, true);
  }

  /** In a shell of its own, which changes nothing in this one. */
  private apart(run: () => void): void {
    const { place, variables } = this;
    this.variables = new Map(variables);
    run();
    Object.assign(this, { place, variables });
  }

  substitute(script: ParsedScript | undefined): Word {
    if (!script) return UNKNOWN_WORD;
    this.printed = undefined;
    this.apart(() => this.script(script));
    return (script.commands.length === 1 && this.printed) || UNKNOWN_WORD;
  }

  valueOf(name: string): Word | undefined {
    return this.variables.get(name);
  }

  private nodes(nodes: readonly SyntaxNode[], isSure: boolean): void {
    for (const node of nodes) this.node(node, isSure);
  }

  /** `isSure`: it runs once and in any case, so a `cd` moves all that follows. */
  private node(node: SyntaxNode, isSure: boolean): void {
    switch (node.type) {
      case 'Statement':
        return node.background
          ? this.apart(() => this.node(node.command, true))
          : this.node(node.command, isSure);
      case 'Command':
        return this.command(node, isSure);
      case 'AndOr':
        return node.commands.forEach((command, at) => this.node(command, isSure && at === 0));
      case 'Pipeline':
        return this.pipeline(node, isSure);
      case 'Subshell':
        return this.apart(() => this.nodes(node.body.commands, true));
      case 'BraceGroup':
        return this.nodes(node.body.commands, isSure);
      case 'Redirected':
        this.redirects(node.redirects);
        return this.node(node.command, isSure);
      case 'For':
        return this.loop(node);
      case 'If':
      case 'While':
      case 'Elif':
      case 'CompoundList':
        return forEachChild(node, (child) => this.node(child, false));
      default:
        this.strange(node.type);
        return forEachChild(node, (child) => {
          if (child.type !== 'Word') return this.node(child, false);
          if (expand(child, this).some(({ text }) => /\$\(|`/.test(text))) this.acts.unknown(child.text);
        });
    }
  }

  private pipeline({ commands }: Pipeline, isSure: boolean): void {
    const [only, ...others] = commands;
    if (only && others.length === 0) return this.node(only, isSure);
    let piped: Word | undefined;
    for (const command of commands) {
      this.printed = undefined;
      this.apart(() =>
        command.type === 'Command'
          ? this.command(command, true, piped ? [piped] : [])
          : this.node(command, true),
      );
      piped = command.type === 'Command' ? this.printed : undefined;
    }
  }

  /** `for name in words; do …; done`, gone through round by round. */
  private loop({ name: { value: name }, wordlist, body }: For): void {
    const values = wordlist?.flatMap((word) => expand(word, this)) ?? [UNKNOWN_WORD];
    const around = this.rounds;
    this.rounds *= values.length;

    if (!isOwnVariable(name)) this.acts.unknown(`for ${name}`);
    if (this.rounds > MAX_ROUNDS) this.strange(`for ${name}`);
    for (const value of this.rounds > MAX_ROUNDS ? [UNKNOWN_WORD] : values) {
      this.variables.set(name, value);
      this.nodes(body.commands, false);
    }
    this.variables.set(name, UNKNOWN_WORD);
    this.rounds = around;
  }

  private command(
    { name, prefix, args, redirects }: Command,
    isSure: boolean,
    piped?: readonly Word[],
  ): void {
    this.printed = undefined;
    // Those in front of it are set for the program, and any other for what follows.
    for (const part of prefix) {
      if (part.type !== 'Assignment' || (name && this.shapesOutput(part))) continue;
      const partsFields = part.name === 'IFS' && name?.text === 'read';
      if (name ? !partsFields : !isOwnVariable(part.name) || HIDES_COMMAND.test(part.text))
        this.acts.unknown(part.text);
      else if (!name) this.assign(part, isSure);
    }
    const given = args.flatMap((arg) => {
      if (arg.type === 'Word') return expand(arg, this);
      const values = arg.value.type === 'Word' ? expand(arg.value, this) : [UNKNOWN_WORD];
      return values.map((word) => ({ ...word, text: `${arg.name}=${word.text}` }));
    });
    const [program, ...lead] = name ? expand(name, this) : [];
    const words = [...lead, ...given];
    if (name) {
      if (!program || !isTold(program)) this.acts.unknown(name.text);
      else if (program.text === 'cd') this.moveTo(words, isSure);
      else if (program.text === 'read') this.readInto(words);
      else {
        const script = /^python3?$/.test(program.text) ? this.scriptIn(redirects, words) : undefined;
        const call = {
          name: program.text,
          place: this.place,
          acts: this.acts,
          shell: 'posix',
          piped,
        } as const;
        judge({ ...call, words: script ? [plainWord('-c'), script] : words });
      }
    }
    this.printed =
      program && redirects.length === 0
        ? printedBy({ name: program.text, words, place: this.place, acts: this.acts, shell: 'posix', piped })
        : undefined;
    // What it prints is in the file once it has run.
    this.redirects(redirects);
  }

  /** Known where it is set once in the whole line, and in any case. */
  private assign({ name, value, append, index }: Assignment, isSure: boolean): void {
    const [word = plainWord(''), ...more] = value.type === 'Word' ? expand(value, this) : [UNKNOWN_WORD];
    const isOnce = this.set?.filter((each) => each === name).length === 1;
    const isKnown = isSure && isOnce && !append && !index && more.length === 0;
    // Here the shell takes no value apart.
    this.variables.set(name, isKnown ? { ...word, isSplit: false } : UNKNOWN_WORD);
  }

  /** A line of what comes in, which may name anything. */
  private readInto(words: readonly Word[]): void {
    const names = words.filter(({ text }) => text !== '-r');
    if (!names.every((word) => isTold(word) && isOwnVariable(word.text))) this.acts.unknown('read');
    for (const { text } of names) this.variables.set(text, UNKNOWN_WORD);
  }

  private shapesOutput({ name, value }: Assignment): boolean {
    const words = value.type === 'ArrayValue' ? [UNKNOWN_WORD] : expand(value, this);
    return words.every(isTold) && SHAPES_OUTPUT.test(`${name}=${words.map(({ text }) => text).join(' ')}`);
  }

  private moveTo([to, ...more]: readonly Word[], isSure: boolean): void {
    const isPlain =
      more.length === 0 && (!to || (!to.text.startsWith('-') && !to.found && mayLookAt(to, this.place)));
    const folder = to ? resolve(this.place.folder, to.text) : homeFolder();
    // A folder that may not be entered has no "." in it.
    const isThere = isSure && isFolder(`${folder}/.`) && this.acts.isFolder(folder);
    if (!isPlain || !isThere) this.acts.unknown('cd');
    if (isPlain) this.place = { ...this.place, folder };
  }

  /** "python3 - <<EOF" runs what stands in the line. */
  private scriptIn(redirects: readonly Redirection[], words: readonly Word[]): Word | undefined {
    const [only, ...more] = redirects;
    const isRead = only?.type === 'HereDoc' && more.length === 0 && words.every(({ text }) => text === '-');
    return isRead ? expand(asWord(only.body), this)[0] : undefined;
  }

  private redirects(redirects: readonly Redirection[]): void {
    for (const redirect of redirects) {
      // What stands in a text for a program is put in like in quotes.
      const { type } = redirect;
      const written = type === 'HereDoc' ? asWord(redirect.body) : redirect.target;
      const [target, ...more] = written ? expand(written, this) : [];
      const isText = type !== 'Redirect' && !target?.secret;
      if (isText) continue;
      if (
        type !== 'Redirect' ||
        !target ||
        more.length > 0 ||
        redirect.descriptor?.type === 'FileDescriptorVariable'
      )
        this.acts.unknown('>');
      else this.redirect(redirect.operator, target);
    }
  }

  private redirect(operator: string, target: Word): void {
    const { text } = target;
    if (operator.endsWith('&') && /^(?:\d+|-|\d+-)$/.test(text)) return;
    const { place, acts } = this;
    if (operator === '<' && mayLookAt(target, place) && !target.found) return;
    if (operator.startsWith('<') || isElsewhere(text)) acts.unknown(`${operator} ${text}`);
    else redirects({ place, acts, shell: 'posix' }, target, operator.includes('>>'));
  }
}

const asWord = ({ text, pos, end, parts }: HereDocBody): Written => ({
  type: 'Word',
  value: text,
  text,
  pos,
  end,
  parts,
});

/** `folder` is where the line starts. Gives the line without its comments, which stand between its commands. */
export function readPosix(line: string, folder: string, acts: Acts): string {
  const script = parse(line);
  if (script.commands.length === 0) acts.unknown('nothing');
  new Reader({ folder, windows: false }, acts).script(script);
  const isWhole = script.errors?.length || line.includes('<<');
  return isWhole ? line : script.commands.map(({ pos, end }) => line.slice(pos, end)).join('\n');
}
