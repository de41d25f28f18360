// Finds the participants in the controls of a meeting window.
import { ownNameIn } from '../../../../shared/meetings/own-mark.ts';
import type { UiElement } from '../../../core/win32/controls.ts';
import { acceptName } from './not-names.ts';

const MAX_COUNT = 500;
const MAX_NAME_WORDS = 4;

const NAME_ROLES = ['text', 'listitem', 'treeitem', 'dataitem', 'group', 'custom'];
const SPEAKING_HINT = /\b(?:is speaking|speaking|active speaker|talking)\b/i;

const IN_HERE = String.raw`in\s+(?:this\s+)?(?:call|meeting)`;
const COUNT_WORD = String.raw`(?:participants?|people|attendees|everyone|${IN_HERE})`;
const COUNT_LABEL = new RegExp(
  String.raw`\b${COUNT_WORD}\D{0,12}(\d{1,3})(?!\d)|(?<!\d)(\d{1,3})\s*(?:${COUNT_WORD}|(others?)\s+${IN_HERE})\b`,
  'i',
);

interface NamesInWindow {
  /** Of everybody but the user, where the window marks the user. */
  names: string[];
  /** The user's name in the call; null when it is not marked. */
  ownName: string | null;
  activeSpeaker: string | null;
  title: string;
  /** How many participants the call says it has. */
  count: number | null;
}

export function participantCount(text: string): number | null {
  const [, after, before, others] = COUNT_LABEL.exec(text) ?? [];
  // The others, and the user.
  const count = Number(after ?? before) + (others ? 1 : 0);
  return count >= 1 && count <= MAX_COUNT ? count : null;
}

/** Names on their own come with a capital, where the script has any. */
function standsAsName(name: string): boolean {
  const words = name.split(' ').length;
  return words <= MAX_NAME_WORDS && (words > 1 || /^[\p{Lu}\p{Lt}\p{Lo}]/u.test(name));
}

export function namesFromUiTree({
  title,
  elements,
}: {
  title?: string;
  elements: readonly Pick<UiElement, 'role' | 'name'>[];
}): NamesInWindow {
  const names = new Set<string>();
  let activeSpeaker: string | null = null;
  let count: number | null = null;
  let ownName: string | null = null;
  for (const { role, name } of elements) {
    const told = participantCount(name);
    count ??= told;
    const own = ownNameIn(name);
    if (own !== null) ownName ??= own;
    else if (SPEAKING_HINT.test(name)) {
      const speaker = acceptName(name.replace(SPEAKING_HINT, '').replace(/[,:]\s*$/, ''));
      if (!speaker) continue;
      activeSpeaker = speaker;
      names.add(speaker);
    } else if (told === null && NAME_ROLES.includes(role.toLowerCase())) {
      const accepted = acceptName(name);
      if (accepted && standsAsName(accepted)) names.add(accepted);
    }
  }
  // Their picture carries the bare name.
  if (ownName) names.delete(ownName);
  if (activeSpeaker === ownName) activeSpeaker = null;
  return { names: [...names], ownName, activeSpeaker, title: title ?? '', count };
}
