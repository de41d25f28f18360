// What a tool with a verifier says of its effect. Only what was found afterwards is proof.
import type { ProofKind } from '../../../shared/agent/proof.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { CheckedResult, FailedResult, Tool, ToolContext, ToolResult } from './tool.ts';

type Run<Result extends ToolResult> = (args: UnknownRecord, context: ToolContext) => Promise<Result>;

/**
 * The part of a tool that looks for its effect: `verifier` says how, and `proves` what a success is proof of. Nothing else
 * makes such a tool, so each says of its successes what was found.
 */
export function verifiedBy(
  verifier: string,
  run: Run<CheckedResult>,
  proves?: ProofKind,
): Pick<Tool, 'verifier' | 'run'> {
  return { verifier: { kind: 'verified', verifier, ...(proves && { proves }) }, run };
}

/** What it did was found afterwards. */
export function confirmed(text: string): CheckedResult {
  return { ok: true, text, unconfirmed: false };
}

/** It only looked, or what it did was not found afterwards. */
export function unproved(text: string): CheckedResult {
  return { ok: true, text, unconfirmed: true };
}

const isFailed = (result: ToolResult): result is FailedResult => !result.ok;

const saying =
  (unconfirmed: boolean) =>
  (run: Run<ToolResult>): Run<CheckedResult> =>
  async (args, context) => {
    const result = await run(args, context);
    return isFailed(result) ? result : { unconfirmed, ...result };
  };

/** For a tool that fails where it does not find what it did. */
export const failingUnlessFound = saying(false);

/** For a tool that also looks, asks or only begins something: what it found is in the result, or there is none. */
export const showingWhatItFound = saying(true);
