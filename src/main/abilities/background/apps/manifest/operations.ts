// Builds the operations of a manifest, and says what is wrong with them in words for its author.
import {
  asString,
  isFiniteNumber,
  isOneOf,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import {
  type FallbackStep,
  type IntegrationOperation,
  type OperationArg,
  type OperationProof,
  type Risk,
  RISKS,
} from '../integration.ts';
import { template } from './template.ts';

const MAX_PATTERN = 200;
const IDENTIFIER = /^[a-z][a-z\d]*$/i;
const ARG_TYPES = ['string', 'number', 'boolean'] as const;
const STEP_KINDS = ['activate', 'enter-text', 'navigate', 'read', 'launch', 'write-file'] as const;
const PROOFS = ['changed', 'equals', 'contains', 'absent'] as const;

const NESTED_REPETITION = /\([^()]*[+*][^()]*\)\s*[+*{]/;
const LONG_REPETITION = /\{\s*\d{3,}\s*(?:,\s*\d*\s*)?\}/;

export const isRisk = (value: unknown): value is Risk => isOneOf(value, RISKS);
const riskOrder = (risk: Risk): number => RISKS.indexOf(risk);

/** Anything but a list cannot be gone through, which ends the load. */
export function listIn(record: UnknownRecord, key: string): unknown[] {
  const value = record[key];
  if (value === undefined || value === null) return [];
  if (!Array.isArray(value)) throw new TypeError(`"${key}" must be a list`);
  return value;
}

/** Why a pattern is refused, or null. It is run on what the model writes. */
export function patternProblem(pattern: unknown): string | null {
  const source = toText(pattern);
  if (!source) return 'the pattern is empty';
  if (source.length > MAX_PATTERN) return `the pattern is longer than ${MAX_PATTERN} characters`;
  if (NESTED_REPETITION.test(source))
    return 'the pattern nests one repetition inside another, which can hang on ordinary input';
  if (LONG_REPETITION.test(source)) return 'the pattern repeats something hundreds of times';
  try {
    new RegExp(source);
    return null;
  } catch (error) {
    return `the pattern is not a valid expression: ${errorMessage(error)}`;
  }
}

/** Takes a problem of the operation that is being built. */
type Report = (problem: string) => void;

function buildArg(value: unknown, taken: readonly OperationArg[], report: Report): OperationArg | null {
  const { name, type, describe, required, pattern, min, max, oneOf } = isRecord(value) ? value : {};
  if (typeof name !== 'string' || !IDENTIFIER.test(name)) {
    report('an argument has no usable name');
    return null;
  }
  if (taken.some((arg) => arg.name === name)) report(`argument "${name}" declared twice`);
  if (!isOneOf(type, ARG_TYPES)) {
    report(`argument "${name}" must be string, number or boolean`);
    return null;
  }
  const words = asString(describe);
  if (!words.trim())
    report(`argument "${name}" has no description, and the description is what the model reads`);
  const problem = pattern === undefined ? null : patternProblem(pattern);
  if (problem) report(`argument "${name}" — ${problem}`);
  return {
    name,
    type,
    describe: words,
    required: required === true,
    ...(pattern !== undefined && !problem && { pattern: new RegExp(toText(pattern)) }),
    ...(isFiniteNumber(min) && { min }),
    ...(isFiniteNumber(max) && { max }),
    ...(Array.isArray(oneOf) && { oneOf: oneOf.map(String) }),
  };
}

/** Only its first problem is told. */
function buildProof(value: unknown, report: Report): OperationProof | null {
  const refuse = (problem: string) => {
    report(problem);
    return null;
  };
  if (!isRecord(value))
    return refuse('proves is required — an operation nobody can check is not an operation');
  const { key, must, expected, describe } = value;
  if (!asString(key).trim()) return refuse("proves.key must name a piece of the application's state");
  if (!isOneOf(must, PROOFS))
    return refuse(`proves.must is "${toText(must)}" — it must be changed, equals, contains or absent`);
  if ((must === 'equals' || must === 'contains') && !asString(expected).trim())
    return refuse(`proves "${must}" with nothing to compare against`);
  if (!asString(describe).trim())
    return refuse('proves.describe is what the user will be told, and it is empty');
  return {
    key: asString(key),
    must,
    ...(typeof expected === 'string' && { expected: (args) => template(expected, args) }),
    describe: (args) => template(describe, args),
  };
}

type BuildStep = (args: Parameters<typeof template>[1]) => FallbackStep;

function buildStep(value: unknown, usualLabel: string, report: Report): BuildStep[] {
  const { kind, target, text, label } = isRecord(value) ? value : {};
  if (!isOneOf(kind, STEP_KINDS)) {
    report(
      kind === 'domain'
        ? 'a fallback cannot itself be a domain operation'
        : `"${toText(kind)}" is not something a step can be`,
    );
    return [];
  }
  return [
    (args) => ({
      kind,
      ...(target !== undefined && { target: template(target, args) }),
      ...(text !== undefined && { text: template(text, args) }),
      label: template(label, args) || usualLabel,
    }),
  ];
}

/** Null for one that cannot be used at all. What is merely wrong with it is reported all the same. */
export function buildOperation(
  value: unknown,
  { id, maxRisk, taken }: { id: string; maxRisk: Risk | null; taken: ReadonlySet<string> },
  problems: string[],
): IntegrationOperation | null {
  if (!isRecord(value)) {
    problems.push('an operation is not an object');
    return null;
  }
  const { name, summary, risk } = value;
  const label = `${id || '?'}.${toText(name) || '?'}`;
  const report: Report = (problem) => void problems.push(`${label}: ${problem}`);
  if (typeof name !== 'string' || !IDENTIFIER.test(name)) {
    report('name must be a plain identifier');
    return null;
  }
  if (taken.has(name)) report('declared twice');
  if (!asString(summary).trim()) report('summary is required');
  if (!isRisk(risk)) {
    report('risk must be "safe", "reversible" or "irreversible"');
    return null;
  }
  if (maxRisk && riskOrder(risk) > riskOrder(maxRisk))
    report(`declared ${risk} but the manifest only asked permission for ${maxRisk}`);

  const args: OperationArg[] = [];
  for (const entry of listIn(value, 'args')) {
    const arg = buildArg(entry, args, report);
    if (arg) args.push(arg);
  }
  const proves = buildProof(value.proves, report);
  const steps = listIn(value, 'fallback').flatMap((step) => buildStep(step, label, report));
  if (risk === 'irreversible' && listIn(value, 'fallback').length > 0)
    report('irreversible operations may not declare a keyboard fallback');
  if (!proves) return null;
  return {
    name,
    summary: asString(summary),
    risk,
    args,
    fallback: (given) => steps.map((step) => step(given)),
    proves,
  };
}
