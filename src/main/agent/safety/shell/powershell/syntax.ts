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
  | { kind: 'member'; of: Expression; name: string; given?: Expression[] }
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
  /** In lower case. */
  name: string;
  given: Argument[];
}

export type Statement =
  | { kind: 'pipeline'; parts: (Command | Expression)[] }
  | { kind: 'assignment'; name: string; value: Statement }
  /** An element of a list or a table gets a value: `$sizes['a'] = 1`. */
  | { kind: 'element'; name: string; at: Expression; value: Statement }
  | { kind: 'each'; name: string; of: Statement[]; body: Statement[] }
  /** The conditions and the bodies of an "if", a "while" or a "try". */
  | { kind: 'group'; parts: Statement[] };
