// Tells in what a changed storyboard differs from the one before, so that an answer claims no more than that.
import { isDeepStrictEqual } from 'node:util';
import { isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';

const LONGEST_VALUE = 60;
const MOST = 12;

function differences(before: unknown, after: unknown, name: string): string[] {
  if (isDeepStrictEqual(before, after)) return [];
  if (isRecord(before) && isRecord(after)) {
    const parts = new Set([...Object.keys(before), ...Object.keys(after)]);
    return [...parts].flatMap((part) => differences(before[part], after[part], `${name} ${part}`.trim()));
  }
  return [`${name}: ${after === undefined ? 'none' : cutText(JSON.stringify(after), LONGEST_VALUE)}`];
}

/** What is seen or heard of each scene. */
const scenesOf = ({ scenes }: Storyboard): UnknownRecord =>
  Object.fromEntries(scenes.map(({ id, p: _p, src: _src, slots, ...scene }) => [id, { ...scene, ...slots }]));

/** "s2 headline: "Open on Sundays"". Empty when the video is as it was. */
export function nameChanges(before: Storyboard, after: Storyboard): string {
  const [old, now] = [before, after].map(({ scenes }) => scenes.map(({ id }) => id)) as [string[], string[]];
  const [stayed, stays] = [old.filter((id) => now.includes(id)), now.filter((id) => old.includes(id))];
  const all = [
    ...differences(before.meta, after.meta, ''),
    ...differences(before.style, after.style, ''),
    ...differences(scenesOf(before), scenesOf(after), ''),
    ...(isDeepStrictEqual(stayed, stays) ? [] : [`order: ${now.join(', ')}`]),
  ];
  const more = all.length > MOST ? [`and ${all.length - MOST} more`] : [];
  return [...all.slice(0, MOST), ...more].join('; ');
}
