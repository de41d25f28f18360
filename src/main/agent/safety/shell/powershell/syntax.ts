// A PowerShell script as a tree, as far as scripts that only look at things go.

export type Expression =
  | { kind: 'text'; text: string }
  /** A text with variables or results in it. */
  | { kind: 'joined'; parts: Expression[] }
  /** In lower case, with its drive: "env:path". */
  | { kind: 'variable'; name: string }
  | { kind: 'type'; name: string }
  | { kind: 'list'; items: Expression[] }
  | { kind: 'operation'; operators: string[]; operands: Expression[] }
  /** Called as a method when something is `given`, be it nothing. */
  | { kind: 'member'; of: Expression; name: string; written: string; given?: Expression[] }
  | { kind: 'index'; of: Expression; at: Expression }
  | { kind: 'table'; values: Statement[] }
  | { kind: 'block'; body: Statement[] }
  /** What statements in brackets give. */
  | { kind: 'result'; body: Statement[] };

export interface Argument {
  /** In lower case, without its dash. */
  parameter?: string;
  value?: Expression;
}

export interface Command {
  kind: 'command';
  /** In lower case. Empty where it is called by its `path`, with "&" or ".". */
  name: string;
  path?: Expression;
  given: Argument[];
}

/** What goes into a file: `Get-Date > log.txt`. */
export interface Written {
  to: Expression;
  appends: boolean;
}

export type Statement =
  | { kind: 'pipeline'; parts: (Command | Expression)[]; writes?: Written[] }
  | { kind: 'assignment'; name: string; value: Statement }
  /** An element of a list or a table gets a value: `$sizes['a'] = 1`. */
  | { kind: 'element'; name: string; at: Expression; value: Statement }
  /** Something else gets a value: a property, or a variable of the environment. */
  | { kind: 'set'; of: Expression; value: Statement }
  | { kind: 'each'; name: string; of: Statement[]; body: Statement[] }
  /** What it holds may run later, or never. */
  | { kind: 'function'; name: string; body: Statement[] }
  /** The conditions and the bodies of an "if", a "while" or a "try". */
  | { kind: 'group'; parts: Statement[]; /** `$_` is something of its own there. */ hasItem?: true };
