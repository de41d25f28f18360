// Reads a command line of a POSIX shell as it would run: where each program starts, with which words, and what is written
// where. What it cannot follow is written down as unknown, and the rest is read all the same.
import { isAbsolute, resolve } from 'node:path';
import {
  type AndOr,
  type Assignment,
  type Command,
  type CommandNode,
  type CompoundList,
  type For,
  forEachChild,
  parse,
  type ParsedScript,
  type Pipeline,
  type Redirection,
  type Statement,
  type SyntaxNode,
  type TestExpression,
} from 'unbash';
import { homeFolder } from '../../../../core/files/known-folders.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import type { Acts } from '../acts.ts';
import { isElsewhere, mayLookAt } from '../places.ts';
import { runProgram } from '../programs/run.ts';
import { type Found, foundWord, type Place, plainWord, UNKNOWN_WORD, type Word } from '../words.ts';
import { calculated, expand, type Runs } from './expand.ts';
import { printedBy } from './printed.ts';
import { isOwnVariable, shapesOutput } from './variables.ts';

/** Of all loops that lie in each other, together. */
const MAX_ROUNDS = 500;
const NOWHERE = /^\/dev\/(?:null|stdout|stderr|tty|fd\/[012])$/;
/** Builtins that only steer the line itself. */
const STEERS = /^(?:exit|return|break|continue|wait|:)$/;
const SHELL_SWITCHES = /^(?:[-+][eux]+|[-+][eux]*o|pipefail|errexit|nounset)$/;

interface Standing {
  /** Nothing runs after it in the same shell, so nothing is left that could run elsewhere. */
  isLast: boolean;
  /** It runs once and in any case. */
  isSure: boolean;
}

class Reader implements Runs {
  private readonly acts: Acts;
  private readonly functions = new Set<string>();
  constructor(acts: Acts) {
    this.acts = acts;
  }

  unknown(what: string): void {
    this.acts.unknown(what);
  }

  script(script: ParsedScript, place: Place): void {
    if (script.errors?.length) this.unknown(script.errors[0]?.message ?? '');
    this.statements(script.commands, place, { isLast: true, isSure: true });
  }

  substitute(script: ParsedScript | undefined, place: Place): Word {
    if (!script) return UNKNOWN_WORD;
    this.script(script, place);
    return printedBy(script, place) ?? UNKNOWN_WORD;
  }

  private statements(list: readonly Statement[], start: Place, standing: Standing): Place {
    return list.reduce(
      (place, statement, at) =>
        this.statement(statement, place, { ...standing, isLast: standing.isLast && at === list.length - 1 }),
      start,
    );
  }

  /** In a shell of its own, which changes neither the folder nor the variables of this one. */
  private apart(run: (standing: Standing) => void): void {
    run({ isLast: true, isSure: true });
  }

  private statement({ command, background }: Statement, place: Place, standing: Standing): Place {
    if (background) {
      this.apart((own) => void this.node(command, place, own));
      return place;
    }
    return this.node(command, place, standing);
  }

  private node(node: CommandNode | Pipeline | AndOr, place: Place, standing: Standing): Place {
    switch (node.type) {
      case 'Command':
        return this.command(node, place, standing);
      case 'AndOr':
        return this.chain(node, place, standing);
      case 'Pipeline':
        return this.pipeline(node, place, standing);
      case 'Subshell':
        this.apart((own) => void this.statements(node.body.commands, place, own));
        return place;
      case 'BraceGroup':
        return this.statements(node.body.commands, place, standing);
      case 'Redirected':
        this.redirects(node.redirects, place);
        return this.node(node.command, place, standing);
      case 'For':
        return this.loop(node, place, standing);
      case 'While':
        return this.branches(
          [node.body],
          this.statements(node.clause.commands, this.forgetting(node, place), {
            isLast: false,
            isSure: false,
          }),
        );
      case 'If':
        return this.branches(
          [
            node.then,
            ...node.elif.flatMap(({ clause, then }) => [clause, then]),
            ...(node.else ? [node.else] : []),
          ],
          this.statements(node.clause.commands, place, { ...standing, isLast: false }),
        );
      case 'Case':
        for (const word of [node.word, ...node.items.flatMap(({ pattern }) => pattern)])
          expand(word, place, this);
        return this.branches(
          node.items.map(({ body }) => body),
          place,
        );
      case 'TestCommand':
        this.test(node.expression, place);
        return place;
      case 'ArithmeticCommand':
        return this.counted(node.body, place) ?? this.forgetting(node, place);
      case 'Function':
        this.functions.add(node.name.value);
        this.unknown(`${node.name.value}()`);
        return this.branches([node.body], this.forgetting(node, place));
      default:
        this.unknown(node.type);
        forEachChild(node, (child) => {
          if (child.type === 'CompoundList') this.branches([child], this.forgetting(node, place));
        });
        return place;
    }
  }

  /** Any of them may run, or none. */
  private branches(bodies: readonly (CommandNode | CompoundList)[], place: Place): Place {
    const after = bodies.map((body) =>
      body.type === 'CompoundList'
        ? this.statements(body.commands, place, { isLast: false, isSure: false })
        : this.node(body, place, { isLast: false, isSure: false }),
    );
    const variables = new Map(place.variables);
    for (const { variables: changed } of after)
      for (const [name, value] of changed ?? [])
        if (variables.get(name) !== value) variables.set(name, UNKNOWN_WORD);
    return { ...place, variables };
  }

  /** What is set anywhere in it may have been set before it is read: in an earlier round, or by the time it is called. */
  private forgetting(node: SyntaxNode, place: Place): Place {
    const variables = new Map(place.variables);
    const visit = (inner: SyntaxNode) => {
      if (inner.type === 'Assignment') variables.set(inner.name, UNKNOWN_WORD);
      if (inner.type === 'ArithmeticCommand' || inner.type === 'ArithmeticExpansion') {
        const text = inner.type === 'ArithmeticCommand' ? inner.body : inner.text;
        if (/=|\+\+|--/.test(text))
          for (const name of text.match(/[A-Za-z_]\w*/g) ?? [])
            variables.set(name, { ...UNKNOWN_WORD, isNumber: true });
      }
      forEachChild(inner, visit);
    };
    visit(node);
    return { ...place, variables };
  }

  /** `for name in words; do …; done`, gone through round by round. */
  private loop({ name: { value: name }, wordlist, body }: For, start: Place, standing: Standing): Place {
    const values = wordlist?.flatMap((word) => expand(word, start, this)) ?? null;
    const rounds = (values?.length ?? 1) * (start.rounds ?? 1);
    const areFollowed = values !== null && rounds <= MAX_ROUNDS && values.every(({ unknown }) => !unknown);
    if (!isOwnVariable(name) || rounds > MAX_ROUNDS) this.unknown(`for ${name}`);
    // A round may end early, and then skips what stands behind.
    const isWhole = areFollowed && !endsEarly(body);
    let place = isWhole ? start : this.forgetting(body, start);
    for (const value of areFollowed ? values : [UNKNOWN_WORD]) {
      const inside = { ...place, variables: new Map(place.variables).set(name, value), rounds };
      if (isWhole) place = this.statements(body.commands, inside, { ...standing, isLast: false });
      else this.branches([body], inside);
    }
    // In a pipeline it would still have the value from before.
    return { ...place, variables: new Map(place.variables).set(name, UNKNOWN_WORD), rounds: start.rounds };
  }

  /** `((i++))` and `((i += 2))`. */
  private counted(text: string, place: Place): Place | null {
    const [, name = '', steps = '1'] = /^\s*(\w+)\s*(?:\+\+|\+=\s*(\d+))\s*$/.exec(text) ?? [];
    const value = calculated(name ? `${name}+${steps}` : text, place, this);
    return name ? { ...place, variables: new Map(place.variables).set(name, value) } : null;
  }

  private pipeline({ commands }: Pipeline, place: Place, standing: Standing): Place {
    const [only, ...others] = commands;
    if (only && others.length === 0) return this.node(only, place, standing);
    let piped: Found | undefined;
    for (const command of commands) {
      this.apart((own) => void this.node(command, { ...place, piped }, own));
      piped = printedBy({ commands: [command] }, { ...place, piped })?.found;
    }
    return place;
  }

  private chain({ commands, operators }: AndOr, start: Place, standing: Standing): Place {
    let place = start;
    /** Where the line stands whatever has failed, and whether all before has surely worked. */
    let sure = start;
    let isSure = standing.isSure;
    for (const [at, command] of commands.entries()) {
      const after = operators.slice(at);
      const endsOtherwise = after[0] === '||' && after.length === 1 && isExit(commands[at + 1]);
      // What follows with "&&" only runs once this has done its part.
      const isGuarded =
        endsOtherwise || (standing.isLast && after.length > 0 && after.every((sign) => sign === '&&'));
      const isLast = isGuarded || (standing.isLast && after.length === 0);
      const next = this.node(command, place, { ...standing, isSure, isLast });
      place = at === 0 || operators[at - 1] === '&&' ? next : this.either(place, next);
      if (isSure) sure = place;
      isSure = isSure && operators[at] === '&&' && cannotFail(command, next);
    }
    return standing.isLast ? place : { ...this.either(sure, place), folder: place.folder };
  }

  private either(one: Place, other: Place): Place {
    if (one.folder !== other.folder) this.unknown('cd');
    const variables = new Map(one.variables);
    for (const [name, value] of other.variables ?? [])
      if (variables.get(name) !== value) variables.set(name, UNKNOWN_WORD);
    return { ...one, variables };
  }

  /** What it prints is in the file once it has run. */
  private command(node: Command, place: Place, standing: Standing): Place {
    const after = this.withoutRedirects(node, place, standing);
    this.redirects(node.redirects, place);
    return after;
  }

  private withoutRedirects({ name, prefix, args }: Command, place: Place, standing: Standing): Place {
    const set = prefix.filter((part) => part.type === 'Assignment');
    if (!name) return this.assign(set, place);
    for (const { name: variable, value } of set) {
      const [word = plainWord(''), ...more] =
        value.type === 'Word' ? expand(value, place, this) : [UNKNOWN_WORD];
      if (word.unknown || more.length > 0 || !shapesOutput(variable, word.text)) this.unknown(`${variable}=`);
    }
    const given = args.flatMap((arg) =>
      arg.type === 'Word' ? expand(arg, place, this) : [this.assignmentWord(arg, place)],
    );
    const [program, ...lead] = expand(name, place, this);
    if (!program || program.unknown || this.functions.has(program.text)) {
      this.unknown(name.text);
      return place;
    }
    const words = [...lead, ...given];
    if (program.text === 'cd') return this.moveTo(words, place, standing);
    if (program.text === 'read') return this.readInto(words, place);
    if (STEERS.test(program.text)) return place;
    if (program.text === 'set' && words.length > 0 && words.every(({ text }) => SHELL_SWITCHES.test(text)))
      return place;
    runProgram({
      name: program.text,
      given: words,
      place,
      acts: this.acts,
    });
    return place;
  }

  /** `dd if=a` and `awk x=1` have words that look like one. */
  private assignmentWord({ name, value, text }: Assignment, place: Place): Word {
    if (value.type !== 'Word') return { ...UNKNOWN_WORD, text };
    const [word = plainWord(''), ...more] = expand(value, place, this);
    return more.length > 0 ? UNKNOWN_WORD : { ...word, text: `${name}=${word.text}` };
  }

  private assign(set: readonly Assignment[], start: Place): Place {
    let place = start;
    for (const { name, value, append, index } of set) {
      const [word = plainWord(''), ...others] = value.type === 'Word' ? expand(value, place, this) : [];
      if (value.type === 'ArrayValue') for (const element of value.elements) expand(element, place, this);
      if (!isOwnVariable(name) || index?.parts) this.unknown(`${name}=`);
      const isWhole = value.type === 'Word' && others.length === 0 && !append && !index;
      place = { ...place, variables: new Map(place.variables).set(name, isWhole ? word : UNKNOWN_WORD) };
    }
    return place;
  }

  private readInto(given: readonly Word[], place: Place): Place {
    const names = given.filter(({ text }) => !text.startsWith('-'));
    if (!names.every(({ text, unknown }) => !unknown && isOwnVariable(text))) this.unknown('read');
    const variables = new Map(place.variables);
    const line: Word = place.piped && names.length === 1 ? foundWord(place.piped) : UNKNOWN_WORD;
    for (const { text } of names) variables.set(text, line);
    return { ...place, variables };
  }

  private moveTo([to, ...more]: readonly Word[], place: Place, { isLast, isSure }: Standing): Place {
    const isPlain = more.length === 0 && (!to || (!to.text.startsWith('-') && mayLookAt(to, place)));
    const folder = to ? resolve(place.folder, to.text) : homeFolder();
    // It may fail, or not run at all: then all that follows runs where the line already was. A folder that may not be
    // entered has no "." in it.
    const isThere = isSure && isFolder(`${folder}/.`) && this.acts.isFolder(folder);
    if (!isPlain || !(isLast || isThere)) this.unknown('cd');
    return isPlain ? { ...place, folder } : place;
  }

  private test(expression: TestExpression, place: Place): void {
    switch (expression.type) {
      case 'TestUnary':
        expand(expression.operand, place, this);
        if (/^-[vR]$/.test(expression.operator)) this.unknown(expression.operator);
        return;
      case 'TestBinary': {
        const words = [expression.left, expression.right].flatMap((word) => expand(word, place, this));
        // These calculate, and a value that is calculated can run something.
        const calculates = /^-(?:eq|ne|lt|le|gt|ge)$/.test(expression.operator);
        if (
          calculates &&
          !words.every(({ text, unknown, isNumber }) => isNumber || (!unknown && /^-?\d*$/.test(text)))
        )
          this.unknown(expression.operator);
        return;
      }
      case 'TestLogical':
        for (const operand of expression.operands) this.test(operand, place);
        return;
      case 'TestNot':
        return this.test(expression.operand, place);
      case 'TestGroup':
        return this.test(expression.expression, place);
    }
  }

  private redirects(redirects: readonly Redirection[], place: Place): void {
    for (const redirect of redirects) {
      if (redirect.type === 'HereDoc') {
        for (const part of redirect.body.parts ?? [])
          expand(
            { type: 'Word', text: part.text, value: part.text, pos: part.pos, end: part.end, parts: [part] },
            place,
            this,
          );
        continue;
      }
      const [target, ...more] = redirect.target ? expand(redirect.target, place, this) : [];
      if (!target || more.length > 0 || redirect.descriptor?.type === 'FileDescriptorVariable')
        this.unknown('>');
      else if (redirect.type === 'Redirect') this.redirect(redirect.operator, target, place);
    }
  }

  private redirect(operator: string, target: Word, place: Place): void {
    if (operator.endsWith('&') && /^(?:\d+|-|\d+-)$/.test(target.text)) return;
    if (operator === '<') {
      if (!mayLookAt(target, place)) this.unknown(`< ${target.text}`);
      return;
    }
    const via = operator.includes('>>') ? 'appending with >>' : 'writing with >';
    if (target.unknown) return this.acts.untold('write', via);
    if (NOWHERE.test(target.text)) return;
    if (isElsewhere(target.text) || operator.startsWith('<'))
      return this.unknown(`${operator} ${target.text}`);
    const path = isAbsolute(target.text) ? target.text : resolve(place.folder, target.text);
    this.acts.write(path, via, { edits: operator.includes('>>') });
  }
}

function endsEarly(node: SyntaxNode): boolean {
  if (node.type === 'Command' && /^(?:break|continue|exit)$/.test(node.name?.text ?? '')) return true;
  let isFound = false;
  forEachChild(node, (child) => {
    isFound ||= endsEarly(child);
  });
  return isFound;
}

/** Setting a variable, and going to a folder that is there. */
function cannotFail(node: CommandNode | Pipeline, { folder }: Place): boolean {
  if (node.type !== 'Command') return false;
  if (!node.name) return node.prefix.every((part) => part.type === 'Assignment' && !/\$\(|`/.test(part.text));
  return node.name.text === 'cd' && isFolder(`${folder}/.`);
}

const isExit = (node?: CommandNode | Pipeline) =>
  node?.type === 'Command' && /^(?:exit|return)$/.test(node.name?.text ?? '');

/** `folder` is where the line starts. */
export function readPosix(line: string, folder: string, acts: Acts): void {
  const script = parse(line);
  if (script.commands.length === 0) acts.unknown('nothing');
  new Reader(acts).script(script, { folder, windows: false });
}
