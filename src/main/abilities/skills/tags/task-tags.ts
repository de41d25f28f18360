// The subjects of a request, in the order in which their tags are given.
import { APP_TASK_TAGS } from './app-tags.ts';
import { CARE_TAGS } from './care-tags.ts';
import { EVERYDAY_TAGS } from './everyday-tags.ts';
import { ROLE_TAGS } from './role-tags.ts';
import { type TagRule, textToTag } from './tag-rule.ts';
import { WORK_TAGS } from './work-tags.ts';

export const TASK_TAGS: readonly TagRule[] = [
  ...EVERYDAY_TAGS,
  ...APP_TASK_TAGS,
  ...WORK_TAGS,
  ...CARE_TAGS,
  ...ROLE_TAGS,
];

export function tagsOfTask(task: string): string[] {
  const text = textToTag(task);
  return [...new Set(TASK_TAGS.filter(([, fits]) => fits(text)).map(([tag]) => tag))];
}
