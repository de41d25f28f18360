// The agent's model as a reader of search results.
import { askAgent } from '../../../agent/model/ask-agent.ts';
import { agentRoutes } from '../../../agent/model/routes.ts';
import type { SongNameAsker } from '../lyrics/web-search.ts';

/** Null when no model is in use. */
export function songNameAsk(): SongNameAsker | null {
  if (agentRoutes().length === 0) return null;
  return async (system, text, signal) => {
    const { ok, text: answer } = await askAgent({
      label: 'song',
      system,
      turns: [{ role: 'user', text }],
      json: true,
      think: false,
      signal,
    });
    return ok ? answer : null;
  };
}
