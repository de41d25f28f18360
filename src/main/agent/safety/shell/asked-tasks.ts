// Whether the person has asked for a task of a project in so many words, as "run the tests" asks for `npm test`.
import type { Act } from './acts.ts';
import { canBeUndone } from './acts.ts';

/** Whichever of these is meant, the others only look through the code too. */
const CHECKS =
  'tests?|testing|tested|pytest|specs?|checks?|lint\\w*|eslint|types?|typecheck|compiles?|style|(?:ال)?(?:اختبار|اختبارات)|تست|اختبر|افحص';

/** What people also call a task. Others are called as they are. */
const ALSO_CALLED: Readonly<Record<string, string>> = {
  test: CHECKS,
  lint: CHECKS,
  check: CHECKS,
  typecheck: CHECKS,
  build: 'make|build|builds|building|compile|(?:ال)?بناء|ابني|ابن',
  make: 'make|build|compile',
  all: 'make|build|compile',
  format: 'format|formats|formatter|prettier|نسق|تنسيق',
  fmt: 'format|formats|formatter',
  commit: 'commit|commits|save|كوميت',
  pull: 'pull|pulls|newest|latest|اسحب',
  fetch: 'fetch|pull',
  switch: 'switch|branch|check ?out',
  add: 'add|stage|commit|save',
  start: 'start|run|serve|شغل',
  dev: 'dev|development|start|run|serve|شغل',
  serve: 'serve|start|run|شغل',
  run: 'run|start|شغل',
};

/** They answer "Do the tests pass?". Any other task is only mentioned by a question: "When did I last commit?" */
const ANSWERS_QUESTION = /^(?:test|build|make|all|lint|check|typecheck)\b/i;

/** What these do goes to others, so a card says first what that is. */
const GOES_OUT = /^(?:deploy|publish|release|push|upload|send|ship)$/;

function namesTask(said: string, task: string): boolean {
  const parts = task
    .toLowerCase()
    .split(/[:._-]+/)
    .filter(Boolean);
  if (parts.some((part) => GOES_OUT.test(part))) return false;
  const [first = '', ...others] = parts;
  const says = (part: string) => {
    const names = ALSO_CALLED[part] ?? part.replace(/[^\p{L}\p{N}]/gu, '.');
    return new RegExp(String.raw`(?<![\p{L}\p{N}])(?:${names})(?![\p{L}\p{N}])`, 'iu').test(said);
  };
  // "test:unit" is one of the tests.
  return says(first) || others.some((part) => part in ALSO_CALLED && says(part));
}

interface Asked {
  /** In the person's own words. */
  said: string;
  /** They have something done, and do not only ask. */
  orders: boolean;
}

/** Whether all that a command does besides looking is what was asked for, or can be undone. */
export function doesAsAsked(
  acts: readonly Act[],
  { said, orders }: Asked,
  wrote?: (path: string) => boolean,
): boolean {
  const isAsked = (task: string) => (orders || ANSWERS_QUESTION.test(task)) && namesTask(said, task);
  return (
    acts.some(({ kind }) => kind === 'project') &&
    acts.every((act) => (act.kind === 'project' ? isAsked(act.task) : canBeUndone(act, wrote)))
  );
}
