// What a Google Meet page shows of its call: whether the user is in it, and who else is.
import { meetCodeOf } from '../../../src/shared/meetings/meet-code.ts';
import { BUTTON, squeeze } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { nameOf } from '../elements/naming.ts';
import { captionedSpeaker } from './captions.ts';
import { findAll, findShown } from '../elements/known-elements.ts';
import { MEET } from './meet-elements.ts';

type CallState = 'in-call' | 'lobby' | 'left' | 'unknown';

function callState(): CallState {
  if (findShown(MEET.join) || findShown(MEET.waiting)) return 'lobby';
  if (findShown(MEET.rejoin)) return 'left';
  // The bar that holds this button hides itself.
  return findAll(MEET.leave).length > 0 ? 'in-call' : 'unknown';
}

export function meetState(): { state: CallState; code: string | null } {
  return { state: callState(), code: meetCodeOf(location.pathname) };
}

/** A tile has no name of its own, but its buttons say whose they are. */
const TILE_BUTTON = /^(?:more options for (?<more>.+)|pin (?<pin>.+?) to (?:your |the )?(?:main )?screen)$/i;
const SPEAKING = /^(?<name>.+?),? is (?:speaking|talking)$/i;

function tileName(tile: Element): string {
  for (const button of tile.querySelectorAll(BUTTON)) {
    const { more, pin } = TILE_BUTTON.exec(nameOf(button))?.groups ?? {};
    if (more || pin) return squeeze(more ?? pin);
  }
  return '';
}

/** With the user's own, which the call marks: the program tells it by that. */
function participantNames(): string[] {
  const listed = findAll(MEET.participants)
    .flatMap((list) => Array.from(list.querySelectorAll('[role=listitem]')))
    .map((item) => squeeze(item.getAttribute('aria-label')));
  const tiles = findAll(MEET.tile).filter((tile) => !tile.querySelector('[data-self-name]'));
  return [...new Set([...listed, ...tiles.map(tileName)].filter(Boolean))];
}

/** The page may say so in a label. Otherwise whoever is captioned speaks. */
function activeSpeaker(): { active?: string; activeVia?: 'caption' } {
  for (const { ariaLabel } of document.querySelectorAll(
    '[aria-label$="speaking" i], [aria-label$="talking" i]',
  )) {
    const name = SPEAKING.exec(squeeze(ariaLabel))?.groups?.name;
    if (name) return { active: name };
  }
  const captioned = captionedSpeaker();
  return captioned === null ? {} : { active: captioned, activeVia: 'caption' };
}

export function meetRoster() {
  const button = findAll(MEET.people)[0];
  const count = /\d{1,3}/.exec(button ? `${nameOf(button)} ${textOf(button)}` : '')?.[0];
  return {
    names: participantNames(),
    ...activeSpeaker(),
    title: squeeze(findAll(MEET.title)[0]?.dataset.meetingTitle),
    ...(count && { count: Number(count) }),
  };
}
