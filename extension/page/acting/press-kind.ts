// What a control is, and so what a press on it does whatever its name: a link is followed, a tab or a search only shows.
import { type PressKind, STAYS_ON } from '../../../src/shared/agent/safety/press.ts';
import { isSearch } from '../elements/controls.ts';
import { isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { isEditor } from '../elements/naming.ts';

/** Pages tell their scripts by these to send something in place of following the link. */
const SENDS_INSTEAD = ['data-method', 'data-turbo-method', 'hx-post', 'hx-put', 'hx-patch', 'hx-delete'];
const OPENS_MENU = 'summary, [role=tab], [aria-haspopup]:not([aria-haspopup=false])';
const OPENS_IN_PLACE = `${OPENS_MENU}, [aria-expanded]`;
const SHOWS = `${OPENS_MENU}, [aria-sort], [aria-sort] *, th, [role=columnheader], [role=row], tr, [role=treeitem]`;
const CHOICE = '[type=checkbox], [type=radio], [role=checkbox], [role=radio], option, [role=option]';

function hasDraft(): boolean {
  const editors = selectAll('textarea, [contenteditable]').filter(isShown);
  return editors.some((editor) =>
    editor instanceof HTMLTextAreaElement
      ? editor.value.trim()
      : isEditor(editor) && (textOf(editor) || editor.querySelector('img, video')),
  );
}

const isPlaying = () =>
  selectAll('audio, video').some(
    (media) => media instanceof HTMLMediaElement && !media.paused && !media.muted,
  );

/**
 * The link that a click on the control follows. Not one that opens something in place, that only a script can follow, or by
 * which a text would be lost or music would stop.
 */
export function linkToFollow(control: Element): HTMLAnchorElement | null {
  const link = control.closest('a[href]');
  if (!(link instanceof HTMLAnchorElement) || !/^(?:https?|mailto):$/.test(link.protocol)) return null;
  const sends = SENDS_INSTEAD.some((name) => link.hasAttribute(name));
  if (sends || link.matches(OPENS_IN_PLACE) || /^#?$/.test(link.getAttribute('href') ?? '')) return null;
  return link.target !== '_blank' && (hasDraft() || isPlaying()) ? null : link;
}

/** `submits` is the form that the press sends. How it is sent says nothing, as a script of the page can do more with it. */
export function kindOfPress(control: Element, submits: HTMLFormElement | null): PressKind | undefined {
  if (submits) return isSearch(control) ? 'looks' : undefined;
  if (control.matches(SHOWS)) return 'looks';
  return control.matches(CHOICE) && !control.matches('[role=switch]') ? 'chooses' : undefined;
}

const marksOf = (element: Element) =>
  Array.from(element.attributes, ({ name, value }) => (name === 'style' ? '' : `${name} ${value}`));

/** What the page's code says of a press: where its form goes, and how a button without a name is marked, or its picture. */
export function hintsOfPress(control: Element, submits: HTMLFormElement | null, isNamed: boolean): string {
  const method = SENDS_INSTEAD.map((name) => control.closest(`[${name}]`)?.getAttribute(name));
  const sentTo = control.getAttribute('formaction') ?? submits?.getAttribute('action');
  const marks = isNamed ? [] : [control, ...selectAll('*', control)].flatMap(marksOf);
  // What is switched on goes on by itself.
  const lasts = control.matches('[role=switch]') ? STAYS_ON : '';
  return [lasts, ...method, sentTo, ...marks]
    .join(' ')
    .replace(/([a-z])(?=[A-Z])/g, '$1 ')
    .trim();
}
