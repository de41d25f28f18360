// For each built-in tool: can anything here confirm that it did what it was asked? Each tool's record says so.
// A tool that is not built in (one of an MCP server, say) is unclassified.
import { factsOf, type UnverifiedRow, type VerifierRow } from '../../../../shared/agent/tool-facts.ts';

export type ToolCoverage = VerifierRow | { kind: 'unclassified'; why: string };

const UNCLASSIFIED: ToolCoverage = {
  kind: 'unclassified',
  why: 'this tool is not built in, so nothing here knows what would count as proof that it worked',
};

/** `why` completes "nothing in this app can confirm <tool> did what it was asked — ". */
export function unverified(why: string): UnverifiedRow {
  return { kind: 'unverified', why };
}

/** The row of a tool that only looks. */
export const ONLY_READS: UnverifiedRow = {
  kind: 'unverified',
  why: 'a read, so its answer is all there is to it',
  observes: true,
};
/** The row of a tool that does nothing by choice. */
export const DOES_NOTHING: UnverifiedRow = {
  kind: 'unverified',
  why: 'deliberately doing nothing, so there is no effect to check',
  observes: true,
};

export function coverageOf(tool: string): ToolCoverage {
  return factsOf(tool)?.verifier ?? UNCLASSIFIED;
}

/** Whether the tool only reads, or does nothing by choice. */
export function isObservation(tool: string): boolean {
  const coverage = coverageOf(tool);
  return coverage.kind === 'unverified' && coverage.observes === true;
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
