// The system prompt only lists the tools. Their details are added to the conversation when they come to matter.
import { isIndexed, toolEntry } from '../../tools/prompt/catalogue.ts';
import { detailsNote, toDescribe } from '../../tools/prompt/tool-index.ts';
import type { RunSession } from '../session.ts';
import { planCursor } from '../standing.ts';

/** The details of those of `names` that the model has not been given yet, which it now counts as having. */
export function describeNow({ model }: RunSession, names: readonly string[]): string {
  const fresh = toDescribe(names, model.described, isIndexed);
  for (const name of fresh) model.described.add(name);
  return detailsNote(fresh.map(toolEntry).filter((entry) => entry !== null));
}

/** The tools of the plan's current action and of the next. */
export function planTools(run: RunSession): string[] {
  const cursor = planCursor(run);
  return (
    run.plan.written?.actions.flatMap(({ n, tools }) => (n === cursor || n === cursor + 1 ? tools : [])) ?? []
  );
}
