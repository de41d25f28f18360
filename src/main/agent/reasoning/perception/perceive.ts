// What the change between two readings of a page or window means for the run's goal. The goal is only read:
// the run loop records what is found here.
import { matchesWanted } from '../../../core/files/name-match.ts';
import type { GoalEvidence, RunGoal } from '../goal/goal.ts';
import { chatSurface, looksLikeSend, outgoingAppeared, playingOnPage } from '../goal/signals.ts';
import { candidatesFor, relocate } from './locate.ts';
import { parseState, renderTransition, verifyTransition, type Transition } from './transition.ts';

export interface PerceptionInput {
  goal: RunGoal;
  before: string | null;
  after: string | null;
  /** The tool of the batch's deciding action. */
  tool: string;
  /** What the batch did, in words. */
  action: string;
  /** The deciding action submitted a form, whatever its button says. */
  submits?: boolean;
}

export interface Perception {
  /** Null when either reading is missing. */
  transition: Transition | null;
  /** The transition's line for the model, or the empty text. */
  verdict: string;
  evidence: Omit<GoalEvidence, 'id' | 'at'>[];
  placed: { id: string; ref: number; line: string }[];
  /** The identities of things that were seen before and are gone. */
  lost: string[];
  ambiguous: { id: string; identity: string; candidates: string[] }[];
  /** The action reads as sending something, and changed the screen. */
  maySend: boolean;
  /** Notes and warnings for the model. */
  lines: string[];
}

const SEEN_WORDS =
  'NOTE: that the screen changed does not show that it was sent. If the screen says so, give its exact words when you finish: {"done":"…","seen":"Thank you for your message"}.';
const DESKTOP_SUFFIX = ' desktop';

function sentCheck(chat: string): string {
  return chat.endsWith(DESKTOP_SUFFIX)
    ? `app.chat {"app":"${chat.slice(0, -DESKTOP_SUFFIX.length)}","action":"sent","text":"<the words>"}`
    : 'page.chat {"action":"sent","text":"<the words>"}';
}

/** A chat changes all the time, so there a change proves a send only when the user's own message shows. */
function noteSend(seen: Perception, { before, after, tool, action, submits = false }: PerceptionInput): void {
  if (seen.transition?.verdict !== 'CHANGED' || !(submits || looksLikeSend(tool, action))) return;
  const change = { source: 'transition', detail: seen.transition.evidence.join('; ') } as const;
  const chat = chatSurface(after ?? '');
  if (outgoingAppeared(before, after)) {
    const claim = `a new message of the user's own shows after ${action}`;
    seen.evidence.push({ ...change, source: 'dom', claim, proves: 'sent' });
    return;
  }
  if (!chat) {
    seen.maySend = true;
    seen.evidence.push({ ...change, claim: `${action} changed the screen`, proves: null });
    seen.lines.push(SEEN_WORDS);
    return;
  }
  seen.evidence.push({
    ...change,
    claim: `${action} changed ${chat}, which is not yet proof the message went`,
    proves: null,
  });
  seen.lines.push(
    `NOTE: in ${chat} a message counts as sent only when your own new message shows in the conversation. Check it with ${sentCheck(chat)}.`,
  );
}

function noteAttachment(seen: Perception, { artifacts }: RunGoal, name: string): void {
  const attached = { source: 'dom', proves: 'attached', needle: name } as const;
  const own = artifacts.find(({ filename }) => matchesWanted(name, filename));
  if (own) {
    const claim = `"${own.filename}" is attached, and it is the file this run downloaded`;
    seen.evidence.push({ ...attached, claim, detail: own.path });
  } else if (artifacts.length === 0) {
    seen.evidence.push({ ...attached, claim: `"${name}" is attached` });
  } else {
    const files = artifacts.map(({ filename }) => `"${filename}"`).join(', ');
    seen.lines.push(
      `WARNING: "${name}" is attached, but this run downloaded ${files}. That is a different file. Remove it and attach the one you were asked for.`,
    );
  }
}

function noteVisibleFiles(seen: Perception, goal: RunGoal, after: string): void {
  const screen = after.toLowerCase();
  for (const { filename } of goal.artifacts) {
    const needle = filename.toLowerCase();
    const known = [...goal.evidence, ...seen.evidence].some(
      (item) => item.proves === 'text' && item.needle === needle,
    );
    if (known || !screen.includes(needle)) continue;
    seen.evidence.push({ claim: `${filename} is visible on screen`, source: 'dom', proves: 'text', needle });
  }
}

function noteEntities(seen: Perception, goal: RunGoal, after: string): void {
  for (const { id, identity, type, status } of goal.entities) {
    const place = relocate(identity, after);
    if (place) seen.placed.push({ id, ref: place.ref, line: place.line });
    // A person or a place is named on many lines, or scrolls out of view, without anything being wrong.
    if (place || type === 'person' || type === 'place') continue;
    const candidates = candidatesFor(identity, after);
    if (candidates.length > 1) seen.ambiguous.push({ id, identity, candidates });
    else if (status !== 'named') seen.lost.push(identity);
  }
}

export function perceive(input: PerceptionInput): Perception {
  const { goal, before, after, action } = input;
  const stateBefore = parseState(before);
  const stateAfter = parseState(after);
  const transition = before && after ? verifyTransition(before, after) : null;
  const seen: Perception = {
    transition,
    verdict: transition ? renderTransition(transition, action) : '',
    evidence: [],
    placed: [],
    lost: [],
    ambiguous: [],
    maySend: false,
    lines: [],
  };
  noteSend(seen, input);
  for (const name of stateAfter?.attached ?? []) {
    if (!stateBefore?.attached.includes(name)) noteAttachment(seen, goal, name);
  }
  if (after) {
    const playing = playingOnPage(after);
    if (playing && playing !== playingOnPage(before ?? ''))
      seen.evidence.push({
        claim: 'the page says that it is playing',
        source: 'dom',
        proves: 'playing',
        detail: playing,
      });
    noteVisibleFiles(seen, goal, after);
    noteEntities(seen, goal, after);
  }
  return seen;
}
