// Noticing that the same kind of request keeps following the same kind of notification.
import { localDayKey, MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { Trigger } from '../../../../shared/jobs/trigger.ts';
import { isDemoTask } from '../../../../shared/onboarding/demo-jobs.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { overlap, wordSet } from '../../../../shared/text/word-sets.ts';
import type { Automation, Observation } from './automation.ts';

type SeenToast = Extract<Observation, { kind: 'toast' }>;
type Request = Extract<Observation, { kind: 'run' }>;

const FOLLOW_WINDOW_MS = 2 * MINUTE_MS;
const TIMES_BEFORE_PROPOSING = 4;
const DAYS_BEFORE_PROPOSING = 2;
const EXAMPLES_KEPT = 5;
const SIMILAR_FROM_OVERLAP = 0.5;

/** These never tie a notification to a request. */
const FILLER = wordSet(`
  the and for you your with from that this new has have are was message messages notification notifications
  sent just now all one can will`);

const fold = (text = '') => plainWords(text);
const wordsOf = (text: string) => new Set(splitWords(fold(text)).filter((word) => word.length > 2));
const similar = (first: string, second: string) =>
  overlap(wordsOf(first), wordsOf(second)) >= SIMILAR_FROM_OVERLAP;

function relatedToast({ app, title }: Pick<SeenToast, 'app' | 'title'>, task: string): boolean {
  const asked = wordsOf(task);
  return [...wordsOf(`${app} ${title}`)].some((word) => !FILLER.has(word) && asked.has(word));
}

function toastBefore({ at, task }: Request, toasts: readonly SeenToast[]): SeenToast | undefined {
  return toasts
    .filter((toast) => toast.at <= at && at - toast.at <= FOLLOW_WINDOW_MS && relatedToast(toast, task))
    .sort((first, second) => first.at - second.at)
    .at(-1);
}

/** The requests that followed each kind of notification. */
function groupsIn(observations: readonly Observation[]): { toast: SeenToast; requests: Request[] }[] {
  const toasts = observations.filter((seen) => seen.kind === 'toast');
  const groups = new Map<string, { toast: SeenToast; requests: Request[] }>();
  for (const request of observations) {
    if (request.kind !== 'run' || isDemoTask(request.task)) continue;
    const toast = toastBefore(request, toasts);
    if (!toast || !fold(toast.title)) continue;
    const key = `${fold(toast.app)}|${fold(toast.title)}`;
    const group = groups.get(key) ?? { toast, requests: [] };
    group.requests.push(request);
    groups.set(key, group);
  }
  return [...groups.values()];
}

const latestTask = (cluster: readonly Request[]) => cluster.at(-1)?.task ?? '';

function clustersOf(requests: readonly Request[]): Request[][] {
  const clusters: Request[][] = [];
  for (const request of requests) {
    const home = clusters.find((cluster) => similar(latestTask(cluster), request.task));
    if (home) home.push(request);
    else clusters.push([request]);
  }
  return clusters;
}

function isHabit(cluster: readonly Request[]): boolean {
  const days = new Set(cluster.map(({ at }) => localDayKey(new Date(at))));
  return cluster.length >= TIMES_BEFORE_PROPOSING && days.size >= DAYS_BEFORE_PROPOSING;
}

function covers({ when, then }: Automation, toast: SeenToast, task: string): boolean {
  if (when.kind !== 'notification') return false;
  return fold(when.app) === fold(toast.app) && fold(when.match) === fold(toast.title) && similar(then, task);
}

/** The new proposals. What the person once dismissed is not proposed again. */
export function findRepetition(
  observations: readonly Observation[],
  automations: readonly Automation[],
  now: number,
  newId: () => string,
): Automation[] {
  const proposals: Automation[] = [];
  for (const { toast, requests } of groupsIn(observations)) {
    for (const cluster of clustersOf(requests).filter(isHabit)) {
      const then = latestTask(cluster);
      if ([...automations, ...proposals].some((known) => covers(known, toast, then))) continue;
      const when: Trigger = {
        kind: 'notification',
        ...(toast.app && { app: toast.app }),
        match: toast.title,
      };
      const examples = cluster.slice(-EXAMPLES_KEPT).map(({ task }) => task);
      proposals.push({
        id: newId(),
        when,
        then,
        seen: cluster.length,
        status: 'proposed',
        createdAt: now,
        examples,
      });
    }
  }
  return proposals;
}
