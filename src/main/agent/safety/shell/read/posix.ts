// Reads a command line of a POSIX shell: where each program starts, with which words, and what is written where. Each has to pass
// by itself, whether or not it would run. What cannot be followed is written down as unknown, and the rest is read all the same.
import { isAbsolute, resolve } from 'node:path';
import {
  type AndOr,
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
import { isElsewhere, mayLookAt } from '../places.ts';
import { isTold, type Place, UNKNOWN_WORD, type Word } from '../words.ts';
import { expand, type Runs } from './posix-words.ts';
import { printedBy } from './printed.ts';

/** Of a loop. A longer one is not followed. */
const MAX_ROUNDS = 100;
const NOWHERE = /^\/dev\/(?:null|stdout|stderr|tty)$/;
/** In front of a program, these only say how it shows things. */
const SHAPES_OUTPUT = /^(?:LANG|LC_\w+|TZ|(?:NO|FORCE|CLI)_?COLOR|COLUMNS)=(?!\/)[\w./:+-]*$/;

/** Whoever sets the others changes what the shell or a program does. */
const isOwnVariable = (name: string) => /^[a-z]\w*$/.test(name) && !(name in process.env);

/** Whether what follows in the line surely runs where a `cd` goes. */
interface Standing {
  /** It runs once and in any case. */
  isSure: boolean;
  /** All that follows runs only once this has worked. */
  isGuard: boolean;
}
const ANYHOW: Standing = { isSure: true, isGuard: true };
const PERHAPS: Standing = { isSure: false, isGuard: false };

class Reader implements Runs {
  place: Place;
  /** Of the loops around what is read now. */
  private readonly variables = new Map<string, Word>();
  /** The last command has surely worked. */
  private worked = false;
  private readonly line: string;
  private readonly acts: Acts;
  /** What the last command prints, where that is known. */
  private printed: Word | undefined;
  private rounds = 1;
  constructor(line: string, place: Place, acts: Acts) {
    this.line = line;
    this.place = place;
    this.acts = acts;
  }

  strange(what: string): void {
    this.acts.strange(what);
  }

  script({ commands, errors }: ParsedScript): void {
    if (errors?.length) this.acts.unknown(errors[0]?.message ?? '');
    this.nodes(commands, ANYHOW);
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

  private nodes(nodes: readonly SyntaxNode[], standing: Standing): void {
    for (const [at, node] of nodes.entries()) {
      const isLast = at === nodes.length - 1;
      this.node(node, { ...standing, isGuard: standing.isGuard && isLast });
    }
  }

  private node(node: SyntaxNode, standing: Standing): void {
    switch (node.type) {
      case 'Statement':
        return node.background
          ? this.apart(() => this.node(node.command, ANYHOW))
          : this.node(node.command, standing);
      case 'Command':
        return this.command(node, standing);
      case 'AndOr':
        return this.chain(node, standing);
      case 'Pipeline':
        return this.pipeline(node, standing);
      case 'Subshell':
        return this.apart(() => this.nodes(node.body.commands, ANYHOW));
      case 'BraceGroup':
        return this.nodes(node.body.commands, standing);
      case 'Redirected':
        this.redirects(node.redirects);
        return this.node(node.command, standing);
      case 'For':
        return this.loop(node, standing);
      case 'If':
      case 'Elif':
      case 'CompoundList':
        return forEachChild(node, (child) => this.node(child, PERHAPS));
      default:
        this.strange(node.type);
        return forEachChild(node, (child) => child.type !== 'Word' && this.node(child, PERHAPS));
    }
  }

  private chain({ commands, operators }: AndOr, { isSure, isGuard }: Standing): void {
    let isNext = isSure;
    for (const [at, command] of commands.entries()) {
      const after = operators.slice(at);
      isNext &&= at === 0 || (this.worked && operators[at - 1] === '&&');
      this.node(command, {
        isSure: isNext,
        isGuard: isGuard && after.every((sign) => sign === '&&') && !operators.slice(0, at).includes('||'),
      });
    }
  }

  private pipeline({ commands }: Pipeline, standing: Standing): void {
    const [only, ...others] = commands;
    if (only && others.length === 0) return this.node(only, standing);
    let piped: Word | undefined;
    for (const command of commands) {
      this.printed = undefined;
      this.apart(() =>
        command.type === 'Command'
          ? this.command(command, ANYHOW, piped ? [piped] : [])
          : this.node(command, ANYHOW),
      );
      piped = command.type === 'Command' ? this.printed : undefined;
    }
  }

  /** `for name in words; do …; done`, gone through round by round. */
  private loop({ name: { value: name }, wordlist, body }: For, { isSure }: Standing): void {
    const values = wordlist?.flatMap((word) => expand(word, this)) ?? [UNKNOWN_WORD];
    const around = this.rounds;
    this.rounds *= values.length;
    const text = this.line.slice(body.pos, body.end);

    if (!isOwnVariable(name) || this.rounds > MAX_ROUNDS) this.strange(`for ${name}`);
    // A round may end early, and then skips what stands behind.
    const standing = { isSure: isSure && !/\b(?:break|continue|exit)\b/.test(text), isGuard: false };
    for (const value of this.rounds > MAX_ROUNDS ? [UNKNOWN_WORD] : values) {
      this.variables.set(name, value);
      this.nodes(body.commands, standing);
    }
    this.variables.set(name, UNKNOWN_WORD);
    this.rounds = around;
  }

  private command(
    { name, prefix, args, redirects }: Command,
    standing: Standing,
    piped?: readonly Word[],
  ): void {
    this.printed = undefined;
    this.worked = false;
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
      else if (program.text === 'cd') this.moveTo(words, standing);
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

  private moveTo([to, ...more]: readonly Word[], { isSure, isGuard }: Standing): void {
    const isPlain =
      more.length === 0 && (!to || (!to.text.startsWith('-') && !to.found && mayLookAt(to, this.place)));
    const folder = to ? resolve(this.place.folder, to.text) : homeFolder();
    // A folder that may not be entered has no "." in it.
    const isThere = isSure && isFolder(`${folder}/.`) && this.acts.isFolder(folder);
    if (!isPlain || !(isGuard || isThere)) this.acts.unknown('cd');
    if (isPlain) this.place = { ...this.place, folder };
    this.worked = isThere;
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
  new Reader(line, { folder, windows: false }, acts).script(script);
  const isWhole = script.errors?.length || line.includes('<<');
  return isWhole ? line : script.commands.map(({ pos, end }) => line.slice(pos, end)).join('\n');
}
