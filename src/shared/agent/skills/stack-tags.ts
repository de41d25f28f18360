// What a run worked with, as a few words from fixed tables. No word of the task itself is ever a tag.
import { Slot } from '../../basics/slot.ts';

const MAX_STACK_TAGS = 16;

const TOOL_TAGS: readonly (readonly [toolName: RegExp, tag: string])[] = [
  [/^code\.claude$/, 'claude-code'],
  [/^code\.(?:build|agents)$/, 'coding'],
  [/^(?:page|tabs)\./, 'browser'],
  [/^page\.form$/, 'forms'],
  [/^(?:sheet|office\.excel)/, 'excel'],
  [/^(?:(?:docs?|folders)\.|office\.word)/, 'documents'],
  [/^files\./, 'files'],
  [/^media\./, 'media'],
  [/^shell\.run$/, 'terminal'],
  [/^(?:screen|cursor)\./, 'desktop'],
  [/^mcp\.chrome_devtools\./, 'devtools'],
  [/^dorvane\./, 'dorvane'],
];

export const TOOL_TAG_NAMES = TOOL_TAGS.map(([, tag]) => tag);

/** The subjects of a request ("debug", "homework"), from the fixed table of the skill hints. */
export const taskTags = new Slot<(task: string) => string[]>('taskTags');

export function runStackTags(task: string, toolNames: readonly string[]): string[] {
  const ofTools = toolNames.flatMap((name) =>
    TOOL_TAGS.filter(([rule]) => rule.test(name)).map(([, tag]) => tag),
  );
  return [...new Set([...(taskTags.current?.(task) ?? []), ...ofTools])].slice(0, MAX_STACK_TAGS);
}
