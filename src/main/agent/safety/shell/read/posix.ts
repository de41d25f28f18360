// Reads a command line of a POSIX shell: where each program starts, with which words, and what is written where. Each has to pass
// by itself, whether or not it would run. What cannot be followed is written down as unknown, and the rest is read all the same.
import { isAbsolute, resolve } from 'node:path';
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
import { judge } from '../judge/judge.ts';
import { isElsewhere, mayLookAt } from '../may-look.ts';
import { isTold, type Place, UNKNOWN_WORD, type Word } from '../words.ts';
import { expand, type Runs } from './posix-words.ts';
import { printedBy } from './printed.ts';

/** Of a loop. A longer one is not followed. */
const MAX_ROUNDS = 100;
const NOWHERE = /^\/dev\/(?:null|stdout|stderr|tty)$/;
/** In front of a program, these only say how it shows things. */
const SHAPES_OUTPUT = /^(?:LANG|LC_\w+|TZ|(?:NO|FORCE|CLI)_?COLOR|COLUMNS)=(?!\/)[\w./:+-]*$/;

/** What is only a text there can run later on: x='a[$(rm b)]'; echo $((x)). */
const HIDES_COMMAND = /'[^']*(?:\$\(|`)|\\[$`]/;

/** Whoever sets the others changes what the shell or a program does. */
const isOwnVariable = (name: string) => /^[a-z]\w*$/.test(name) && !(name in process.env);

class Reader implements Runs {
  place: Place;
  /** Of the loops around what is read now. */
  private readonly variables = new Map<string, Word>();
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
    this.nodes(commands, true);
  }

  /** In a shell of its own, which does not move this one. */
  private apart(run: () => void): void {
    const { place } = this;
    run();
    this.place = place;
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
      if (isOwnVariable(part.name)) this.strange(part.text);
      else this.acts.unknown(part.text);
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
      else judge({ name: program.text, words, place: this.place, acts: this.acts, shell: 'posix', piped });
    }
    this.printed =
      program && redirects.length === 0
        ? printedBy({ name: program.text, words, place: this.place, acts: this.acts, shell: 'posix', piped })
        : undefined;
    // What it prints is in the file once it has run.
    this.redirects(redirects);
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
    const via = operator.includes('>>') ? 'appending with >>' : 'writing with >';
    if (operator === '<' ? mayLookAt(target, this.place) && !target.found : NOWHERE.test(text)) return;
    if (operator.startsWith('<') || isElsewhere(text)) return this.acts.unknown(`${operator} ${text}`);
    if (!isTold(target)) return this.acts.untold('write', via);
    this.acts.write(isAbsolute(text) ? text : resolve(this.place.folder, text), via, {
      edits: operator.includes('>>'),
    });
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
