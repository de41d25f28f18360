// What an app can be asked to do in its own terms: operations, each with the piece of the app's state that proves it.

/** From what can only look to what nothing can undo. */
export const RISKS = ['safe', 'reversible', 'irreversible'] as const;
export type Risk = (typeof RISKS)[number];

export type ArgValue = string | number | boolean;
/** Validated: numbers are numbers, and texts are trimmed. */
export type OperationArgs = Record<string, ArgValue>;
/** As the app reports it. */
export type AppState = Record<string, string>;

export interface OperationArg {
  name: string;
  type: 'string' | 'number' | 'boolean';
  required?: boolean;
  /** Of a number. */
  min?: number;
  max?: number;
  /** Of a text. */
  oneOf?: readonly string[];
  pattern?: RegExp;
  /** For the model. */
  describe: string;
}

type StepKind = 'activate' | 'enter-text' | 'navigate' | 'launch' | 'read' | 'write-file';

/** A step of doing the same by hand. */
export interface FallbackStep {
  kind: StepKind;
  target?: string;
  text?: string;
  /** As a person reads it. */
  label?: string;
}

export interface OperationProof {
  /** The entry of the app's state that shows the result. */
  key: string;
  must: 'changed' | 'equals' | 'contains' | 'absent';
  /** For "equals" and "contains". */
  expected?: (args: OperationArgs) => string;
  /** What is said when it holds. */
  describe: (args: OperationArgs) => string;
}

export interface IntegrationOperation {
  name: string;
  /** One line for the model. */
  summary: string;
  risk: Risk;
  args: readonly OperationArg[];
  /** Empty where there is no way by hand. What nothing can undo has none. */
  fallback: (args: OperationArgs) => FallbackStep[];
  proves: OperationProof;
}

export interface AppIntegration {
  id: string;
  title: string;
  /** "major.minor". */
  version: string;
  /** In lower case, without ".exe". */
  processes: readonly string[];
  /** In lower case, without "www.". */
  hosts?: readonly string[];
  operations: readonly IntegrationOperation[];
}
