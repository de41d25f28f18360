// How much a single step proves.
import { mcpSends } from '../../../../shared/agent/safety/mcp-reach.ts';
import type { ProofKind, ReadBack } from '../../../../shared/agent/proof.ts';
import { PROOF_LEVELS, type ProofLevel } from '../../../../shared/agent/run.ts';
import { cutText, firstLine } from '../../../../shared/text/cut.ts';

const WRITES_DOCUMENT = /(?:create|write|new|add|update|save|append)[_.-]?(?:doc|page|note|file)/i;
const DETAIL_CHARS = 200;

export function strongest(first: ProofLevel, second: ProofLevel): ProofLevel {
  return PROOF_LEVELS.indexOf(second) > PROOF_LEVELS.indexOf(first) ? second : first;
}

function kindProvedBy(tool: string, description?: string): ProofKind | null {
  if (mcpSends(tool, description)) return 'sent';
  return WRITES_DOCUMENT.test(tool) ? 'doc' : null;
}

/** What a successful call to a tool of an MCP server proves; null for a failure and for any other tool. */
export function mcpProof(tool: string, ok: boolean, text: string, description?: string): ReadBack | null {
  if (!ok || !tool.startsWith('mcp.')) return null;
  return {
    claim: `${tool} finished, by the server's own answer`,
    detail: cutText(firstLine(text.trim()), DETAIL_CHARS),
    proves: kindProvedBy(tool, description),
  };
}
