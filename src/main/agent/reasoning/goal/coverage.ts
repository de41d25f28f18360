// For each built-in tool: can anything here confirm that it did what it was asked? Each tool brings its own
// row when it is registered. A tool without a row (one of an MCP server, say) is unclassified.
import type { ProofKind } from '../../../../shared/agent/proof.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';

export type VerifierRow =
  | { kind: 'verified'; verifier: string; proves?: ProofKind }
  | { kind: 'unverified'; why: string };
export type ToolCoverage = VerifierRow | { kind: 'unclassified'; why: string };

const READ_REASON = 'a read';
const IDLE_REASON = 'deliberately doing nothing';
const UNCLASSIFIED_REASON =
  'this tool is not built in, so nothing here knows what would count as proof that it worked';

/** The tools whose effect is read back, each with how. Only their own read-backs count as evidence. */
const VERIFIERS = new Map<string, Extract<VerifierRow, { kind: 'verified' }>>();
/** Every other built-in tool, with the reason that nothing can confirm it. */
const UNVERIFIED = new Map<string, string>();

/** The row of a tool whose effect is read back; `verifier` says how, and `proves` what a success is proof of. */
export function verifiedBy(verifier: string, proves?: ProofKind): VerifierRow {
  return { kind: 'verified', verifier, ...(proves && { proves }) };
}

/** `why` completes "nothing in this app can confirm <tool> did what it was asked — ". */
export function unverified(why: string): VerifierRow {
  return { kind: 'unverified', why };
}

/** The row of a tool that only looks. */
export const ONLY_READS = unverified(`${READ_REASON}, so its answer is all there is to it`);
/** The row of a tool that does nothing by choice. */
export const DOES_NOTHING = unverified(`${IDLE_REASON}, so there is no effect to check`);

export function registerCoverage(tool: string, row: VerifierRow): Unsubscribe {
  const forget = () => {
    VERIFIERS.delete(tool);
    UNVERIFIED.delete(tool);
  };
  forget();
  if (row.kind === 'verified') VERIFIERS.set(tool, row);
  else UNVERIFIED.set(tool, row.why);
  return forget;
}

export function coverageOf(tool: string): ToolCoverage {
  const verified = VERIFIERS.get(tool);
  if (verified) return verified;
  const why = UNVERIFIED.get(tool);
  return why === undefined ? { kind: 'unclassified', why: UNCLASSIFIED_REASON } : unverified(why);
}

/** Whether the tool only reads, or does nothing by choice. */
export function isObservation(tool: string): boolean {
  const why = UNVERIFIED.get(tool) ?? '';
  return why.startsWith(READ_REASON) || why.startsWith(IDLE_REASON);
}

/** What the model is told about a tool that nothing can confirm; null for a verified one. */
export function unverifiableNote(tool: string): string | null {
  const coverage = coverageOf(tool);
  if (coverage.kind === 'verified') return null;
  return (
    `NO VERIFIER: nothing in this app can confirm ${tool} did what it was asked — ${coverage.why}. ` +
    'If the task depends on it, find a read that shows the result, or tell the user in everyday words that you could not check it (never "read", "proof" or "verify").'
  );
}

export interface CoverageReport {
  verified: string[];
  unverified: { tool: string; why: string }[];
  unclassified: string[];
  /** The verified share of the tools that do more than observe. */
  percent: number;
}

/** @public Nothing calls it yet */
export function coverageReport(tools: readonly string[]): CoverageReport {
  const report: CoverageReport = { verified: [], unverified: [], unclassified: [], percent: 0 };
  for (const tool of tools) {
    const coverage = coverageOf(tool);
    if (coverage.kind === 'unverified') report.unverified.push({ tool, why: coverage.why });
    else report[coverage.kind].push(tool);
  }
  const acting = tools.filter((tool) => !isObservation(tool)).length;
  if (acting > 0) report.percent = Math.round((report.verified.length / acting) * 100);
  return report;
}
