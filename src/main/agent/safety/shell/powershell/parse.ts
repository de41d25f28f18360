// Reads the part of PowerShell in which people look at things. Whatever else a script holds throws `Unreadable`.
import type { Argument, Command, Expression, Statement, Written } from './syntax.ts';

export class Unreadable extends Error {}

/** Typographic quotes and dashes are quotes and dashes to PowerShell, and other blanks are blanks. */
const CONFUSING =
  /[\0-\x08\x0B-\x1F\x85\xA0\u1680\u2000-\u200F\u2013-\u2015\u2018-\u202F\u205F\u2060\u3000\uFEFF]/;

/** A backquote at the end of a line goes on with it. */
const BLANKS = /(?:[ \t]|`\n|<#[^]*?#>)+/y;
const COMMENT = /#[^\n]*/y;
const BREAKS = /(?:[ \t\n;]|<#[^]*?#>|#[^\n]*)+/y;
const NEW_LINES = /(?:[ \t\n]|<#[^]*?#>|#[^\n]*)+/y;
const ENDS_WORD = /[\s;|(){},&<>]|$/y;

const KEYWORD =
  /(?:if|foreach|for|while|do|try|return|break|continue|exit|throw|switch|function)(?=[\s({;)}]|$)/iy;
const OTHER_KEYWORD =
  /(?:filter|param|begin|process|end|dynamicparam|clean|trap|data|class|enum|using|workflow|parallel|sequence|inlinescript|configuration)(?=[\s({;]|$)/iy;
const ELEMENT = /\$(\w+)\[/y;
const ASSIGNS = /[-+*/%]?=\s*/y;
const ASSIGNMENT = /(?:\[([\w.]+)(?:\[\])?\]\s*)?\$(\w+)\s*([-+*/%]?=)\s*/y;
/** So that Arabic names come out whole. */
const OUTPUT_IN_UTF8 =
  /(?:\$OutputEncoding\s*=\s*)?\[(?:System\.)?Console\]::(?:Out|In)putEncoding\s*=\s*\[(?:System\.)?Text\.Encoding\]::UTF8(?=[\s;]|$)/iy;
const PIPE = /\|(?!\|)/y;
const CHAIN = /&&|\|\|/y;
const MOVES = /(?:set-location|chdir|cd|sl)(?=[\s;]|$)/iy;
/** Into nothing, or into the other stream. */
const REDIRECT = /[*\d]?>>?[ \t]*(?:&\d|\$null|nul|\/dev\/null)(?=[\s;|)}]|$)/iy;

/** Into a file. */
const WRITES = /[*\d]?(>>?)[ \t]*(?!&)/y;
/** Runs what follows by its path, or in this very script. */
const CALLS = /(?:&[ \t]*|\.(?=["'$(])|\.[ \t]+)(?=["'$(\w\\/~.])/y;
const SETS = /\s*[-+*/%]?=(?!=)\s*/y;

const STARTS_EXPRESSION = /[$"'(@[{!+,]|-(?!-)|\.?\d/y;
const NUMBER = /(?:0x[\da-f]+|\d+(?:\.\d+)?|\.\d+)(?:[kmgtp]b|[dl])?(?![\w\\/])/iy;
const COMMAND_NAME = /(?:[a-z][\w-]*(?:\.exe)?|[?%])(?=[\s;|(){}]|$)/iy;
const PARAMETER = /-([a-z][a-z\d]*)(?::[ \t]*|(?=[\s;|(){},]|$))/iy;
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
const TABLE_KEY = /(?:[\w-]+|'[^']*'|"[^"$]*")\s*=\s*/y;
const BARE_TEXT = /[^\s;|(){},&<>"'$`]+|\$(?![\w({$^?])/y;
const QUOTED_TEXT = /[^"$`]+|\$(?![\w({$^?])/y;
const ESCAPED = /`([nrt0"'`$])/y;
const ESCAPES = new Map([
  ['n', '\n'],
  ['t', '\t'],
  ['r', '\r'],
  ['0', '\0'],
]);

const text = (value: string): Expression => ({ kind: 'text', text: value });
const NOTHING: Statement = { kind: 'group', parts: [] };

class Reader {
  private at = 0;
  /** What the pipeline that is read puts into files. */
  private writes: Written[] = [];
  private readonly script: string;
  constructor(script: string) {
    this.script = script;
  }

  /** What stands here, which is then passed by. */
  private take(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.script);
    if (found) this.at += found[0].length;
    return found;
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

  private need(sign: string): void {
    if (!this.takeSign(sign)) this.fail();
  }

  private fail(): never {
    throw new Unreadable(this.script.slice(this.at, this.at + 20));
  }

  private skipBlanks(): void {
    this.take(BLANKS);
    this.take(COMMENT);
  }

  /** Up to the closing sign, which is passed by; without one, to the end. */
  statements(closing = ''): Statement[] {
    const found: Statement[] = [];
    let mayBeSkipped = false;
    for (;;) {
      this.take(BREAKS);
      if (closing ? this.takeSign(closing) : this.at >= this.script.length) return found;
      if (this.at >= this.script.length) this.fail();
      // The rest would then run where the script already was.
      if (mayBeSkipped && this.sees(MOVES)) this.fail();
      found.push(this.statement());
      this.skipBlanks();
      mayBeSkipped = this.take(CHAIN) !== null;
      if (!mayBeSkipped && !this.sees(/[\n;)}]|$/y)) this.fail();
    }
  }

  private statement(): Statement {
    if (this.sees(OTHER_KEYWORD)) this.fail();
    if (this.take(OUTPUT_IN_UTF8)) return NOTHING;
    const keyword = this.take(KEYWORD)?.[0].toLowerCase();
    if (keyword) return this.controlled(keyword);
    const [, type, name, operator] = this.take(ASSIGNMENT) ?? [];
    if (!name) return this.element() ?? this.pipeline();
    // These change what later commands do, or are the pipeline's own.
    if (/^(?:ps|_$)/i.test(name)) this.fail();
    this.take(NEW_LINES);
    const written = this.statement();
    const cast: Statement[] = type
      ? [{ kind: 'pipeline', parts: [{ kind: 'type', name: type.toLowerCase() }] }]
      : [];
    const isWhole = operator === '=' && !type;
    const value: Statement = isWhole ? written : { kind: 'group', parts: [...cast, written] };
    return { kind: 'assignment', name: name.toLowerCase(), value };
  }

  private element(): Statement | null {
    const before = this.at;
    const [, name = ''] = this.take(ELEMENT) ?? [];
    if (!name) return null;
    const at = this.expression();
    this.need(']');
    this.skipBlanks();
    const value = this.take(ASSIGNS) ? this.statement() : this.take(STEPS) && NOTHING;
    if (value) return { kind: 'element', name: name.toLowerCase(), at, value };
    this.at = before;
    return null;
  }

  private controlled(keyword: string): Statement {
    this.take(NEW_LINES);
    if (/^(?:return|exit|throw)$/.test(keyword)) return this.sees(/[;)}]|$/y) ? NOTHING : this.statement();
    if (keyword === 'break' || keyword === 'continue') return NOTHING;
    if (keyword === 'foreach') return this.eachOf();
    if (keyword === 'switch') return this.switched();
    if (keyword === 'function') return this.named();
    const parts = keyword === 'try' || keyword === 'do' ? this.body() : [...this.condition(), ...this.body()];
    for (;;) {
      const before = this.at;
      this.take(NEW_LINES);
      const next = this.take(/(?:elseif|else|catch|finally|while)(?=[\s({[])/iy)?.[0].toLowerCase();
      const belongs = keyword === 'do' ? next === 'while' : next !== 'while';
      if (!next || !belongs) {
        this.at = before;
        return { kind: 'group', parts };
      }
      this.take(NEW_LINES);
      if (next === 'elseif' || next === 'while') parts.push(...this.condition());
      if (next === 'while') return { kind: 'group', parts };
      if (next === 'catch') this.take(/(?:\[[\w.]+\][\s,]*)+/y);
      const inner = this.body();
      if (next === 'catch') parts.push({ kind: 'group', parts: inner, hasItem: true });
      else parts.push(...inner);
    }
  }

  private switched(): Statement {
    while (this.take(/-(?:regex|wildcard|exact|casesensitive)\s+/iy));
    const parts = this.condition();
    this.take(NEW_LINES);
    this.need('{');
    for (;;) {
      this.take(BREAKS);
      if (this.takeSign('}')) return { kind: 'group', parts, hasItem: true };
      if (!this.take(/default(?=[\s{])/iy))
        parts.push({
          kind: 'pipeline',
          parts: [this.sees(STARTS_EXPRESSION) ? this.expression() : this.bareWord()],
        });
      parts.push(...this.body());
    }
  }

  private named(): Statement {
    const name = this.take(/[\w-]+/y)?.[0].toLowerCase() ?? this.fail();
    return { kind: 'function', name, body: this.body() };
  }

  private condition(): Statement[] {
    this.need('(');
    return this.statements(')');
  }

  private body(): Statement[] {
    this.take(NEW_LINES);
    this.need('{');
    return this.statements('}');
  }

  private eachOf(): Statement {
    const name = this.take(/\(\s*\$(\w+)\s+in\s+/iy)?.[1] ?? this.fail();
    return { kind: 'each', name: name.toLowerCase(), of: this.statements(')'), body: this.body() };
  }

  private pipeline(): Statement {
    const parts: (Command | Expression)[] = [];
    const around = this.writes;
    this.writes = [];
    do {
      this.take(NEW_LINES);
      const isCall = this.sees(CALLS);
      const part = !isCall && this.sees(STARTS_EXPRESSION) ? this.expression() : this.command();
      if (part.kind !== 'command' && parts.length === 0 && this.take(SETS))
        return { kind: 'set', of: part, value: this.statement() };
      parts.push(part);
      this.skipBlanks();
      while (this.redirect()) this.skipBlanks();
    } while (this.take(PIPE));
    const { writes } = this;
    this.writes = around;
    return { kind: 'pipeline', parts, ...(writes.length > 0 && { writes }) };
  }

  private redirect(): boolean {
    if (this.take(REDIRECT)) return true;
    const [found, arrow] = this.take(WRITES) ?? [];
    if (found) this.writes.push({ to: this.argumentItem(), appends: arrow === '>>' });
    return found !== undefined;
  }

  private command(): Command {
    const isCall = this.take(CALLS);
    const path = isCall ? (this.sees(/["'(@{$]/y) ? this.primary() : this.bareWord()) : undefined;
    const name = path ? '' : (this.take(COMMAND_NAME)?.[0].toLowerCase() ?? this.fail());
    const given: Argument[] = [];
    for (;;) {
      this.skipBlanks();
      if (this.redirect()) continue;
      if (this.sees(/[\n;|)}]|&&|$/y)) return { kind: 'command', name, given, ...(path && { path }) };
      const parameter = this.take(PARAMETER);
      const hasValue = !parameter || parameter[0].includes(':');
      given.push({
        ...(parameter && { parameter: parameter[1] }),
        ...(hasValue && { value: this.argument() }),
      });
    }
  }

  /** "a, b" is one argument with two values. */
  private argument(): Expression {
    const items = [this.argumentItem()];
    for (;;) {
      this.skipBlanks();
      if (!this.takeSign(',')) break;
      this.take(NEW_LINES);
      items.push(this.argumentItem());
    }
    const [only] = items;
    return items.length === 1 && only ? only : { kind: 'list', items };
  }

  private argumentItem(): Expression {
    if (this.sees(/@\w/y)) this.fail();
    const item =
      this.sees(/["'(@{$]/y) && !this.sees(STARTS_PATH) ? this.withMembers(this.primary()) : this.bareWord();
    if (!this.sees(ENDS_WORD)) this.fail();
    return item;
  }

  private bareWord(): Expression {
    const parts: Expression[] = [];
    while (!this.sees(ENDS_WORD)) {
      const bare = this.take(BARE_TEXT)?.[0];
      if (bare === undefined) parts.push(this.sees(/\$/y) ? this.variable() : this.quoted());
      else parts.push(text(bare));
    }
    const [only] = parts;
    if (!only || (only.kind === 'text' && only.text === '--%')) this.fail();
    return parts.length === 1 && only ? only : { kind: 'joined', parts };
  }

  expression(): Expression {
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
    const [only] = operands;
    if (operands.length === 1 && only) return only;
    return operators.every((operator) => operator === ',')
      ? { kind: 'list', items: operands }
      : { kind: 'operation', operators, operands };
  }

  private operand(): Expression {
    this.skipBlanks();
    const number = this.take(NUMBER)?.[0];
    if (number) return this.withMembers(text(number));
    const sign = this.take(UNARY)?.[0];
    if (sign) return { kind: 'operation', operators: [sign.toLowerCase()], operands: [this.operand()] };
    const type = this.take(TYPE)?.[1]?.toLowerCase();
    if (!type) return this.withMembers(this.primary());
    const named: Expression = { kind: 'type', name: type };
    if (this.sees(/::/y)) return this.withMembers(named);
    // What it is cast to, or nothing, as in `-is [int]`.
    const isCast = this.sees(/[ \t]*(?:["'(@{$[]|\d|-\d)/y);
    return isCast ? { kind: 'operation', operators: ['cast'], operands: [named, this.operand()] } : named;
  }

  private primary(): Expression {
    if (this.sees(/["']/y)) return this.quoted();
    if (this.takeSign('$(') || this.takeSign('@(') || this.takeSign('('))
      return { kind: 'result', body: this.statements(')') };
    if (this.takeSign('@{')) return this.table();
    if (this.takeSign('{')) return { kind: 'block', body: this.statements('}') };
    return this.variable();
  }

  private variable(): Expression {
    const [, drive = '', name, bracedDrive = '', braced] = this.take(VARIABLE) ?? this.fail();
    const from = (drive || bracedDrive).toLowerCase() === 'env:' ? 'env:' : '';
    return { kind: 'variable', name: from + (name ?? braced ?? this.fail()).toLowerCase() };
  }

  private table(): Expression {
    const values: Statement[] = [];
    for (;;) {
      this.take(BREAKS);
      if (this.takeSign('}')) return { kind: 'table', values };
      if (!this.take(TABLE_KEY)) this.fail();
      values.push(this.statement());
      this.skipBlanks();
      if (!this.sees(/[\n;}]/y)) this.fail();
    }
  }

  /** Members follow without a blank between. */
  private withMembers(of: Expression): Expression {
    const [found, name, opens] = this.take(MEMBER) ?? [];
    if (name) {
      if (found?.startsWith('::') !== (of.kind === 'type')) this.fail();
      const member = { kind: 'member', of, name: name.toLowerCase(), written: name } as const;
      return this.withMembers(opens ? { ...member, given: this.methodArguments() } : member);
    }
    if (of.kind === 'type') this.fail();
    if (of.kind !== 'text' && this.takeSign('[')) {
      const at = this.expression();
      this.need(']');
      return this.withMembers({ kind: 'index', of, at });
    }
    // Counting a property up or down sets it.
    if (of.kind === 'member' && this.sees(/\+\+|--/y)) this.fail();
    const steps = of.kind === 'variable' && this.take(STEPS)?.[0];
    return steps ? { kind: 'operation', operators: [steps], operands: [of] } : of;
  }

  private methodArguments(): Expression[] {
    this.take(NEW_LINES);
    if (this.takeSign(')')) return [];
    const given = this.expression();
    this.take(NEW_LINES);
    this.need(')');
    return given.kind === 'list' ? given.items : [given];
  }

  private quoted(): Expression {
    const single = this.take(SINGLE_QUOTED)?.[1];
    if (single !== undefined) return text(single.replaceAll("''", "'"));
    this.need('"');
    const parts: Expression[] = [];
    for (;;) {
      const plain = this.take(QUOTED_TEXT)?.[0];
      const escaped = this.take(ESCAPED)?.[1];
      if (plain !== undefined) parts.push(text(plain));
      if (escaped !== undefined) parts.push(text(ESCAPES.get(escaped) ?? escaped));
      if (plain !== undefined || escaped !== undefined) continue;
      if (this.takeSign('""')) parts.push(text('"'));
      else if (this.takeSign('"')) return { kind: 'joined', parts };
      else if (this.takeSign('$(')) parts.push({ kind: 'result', body: this.statements(')') });
      else parts.push(this.variable());
    }
  }
}

/** Throws for a script that is not made of what people look at things with. */
export function parse(written: string): Statement[] {
  const script = written.replaceAll('\r\n', '\n');
  if (CONFUSING.test(script)) throw new Unreadable('a character that reads as another');
  return new Reader(script).statements();
}
