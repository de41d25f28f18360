// How the sound tools write what they found, for the model to read.
import { type Features, STEADY_BEAT } from '../analysis/features.ts';
import type { MusicPick } from '../music/score-track.ts';
import type { MusicBrief } from '../music/words-brief.ts';
import { fmtSec, type SoundPick } from '../ranking/pick.ts';
import { countPicks, type FindResult, type SoundLink } from '../service/find.ts';

const PICKS_PER_LAYER = 4;
const MOST_HITS = 6;

/** With its sign, also when it is positive. */
export const signed = (value: number): string => `${value > 0 ? '+' : ''}${value}`;

export function featLine(features: Features): string {
  const { durationSec, lufs, peakDb, attackMs, tailMs, centroidHz } = features;
  const { bpm, bpmConfidence, key, mode, kind, loopable } = features;
  const parts = [
    fmtSec(durationSec),
    `${lufs} LUFS, peak ${peakDb} dBFS`,
    `attack ${attackMs} ms, tail ${fmtSec(tailMs / 1000)}`,
    `brightness ${centroidHz} Hz`,
    bpm > 0 && `${Math.round(bpm)} BPM${bpmConfidence < STEADY_BEAT ? ' (weak)' : ''}`,
    key && `${key} ${mode}`,
    `measures as ${kind}${loopable ? ', loops cleanly' : ''}`,
  ];
  return parts.filter(Boolean).join(' · ');
}

function pickLine({ entry, score, why, warn, offsetMs, gainDb }: SoundPick, index: number): string[] {
  const { credit } = entry;
  const licence = credit ? ` — ${credit.license}${credit.needsCredit ? `, credit: ${credit.line}` : ''}` : '';
  const placing = [
    offsetMs !== 0 && `place ${signed(offsetMs)} ms from the moment`,
    gainDb !== 0 && `level ${gainDb} dB`,
  ].filter(Boolean);
  return [
    `  ${index + 1}. ${entry.path} (${Math.round(score * 100)}%)${licence}`,
    `     why: ${why.join('; ') || 'closest by name'}`,
    ...(warn.length > 0 ? [`     careful: ${warn.join('; ')}`] : []),
    ...(placing.length > 0 ? [`     ${placing.join(', ')}`] : []),
  ];
}

export function musicLine(pick: MusicPick, index: number): string[] {
  const { startSec, fadeOutAtSec, bedDb, riseAtSec } = pick;
  const lift = riseAtSec === null ? '' : `, its lift at ${fmtSec(riseAtSec)}`;
  return [
    ...pickLine(pick, index),
    `     start the track at ${fmtSec(startSec)}, fade from ${fmtSec(fadeOutAtSec)} of the video, bed ${bedDb} dB${lift}`,
  ];
}

/** What both kinds of brief line begin with. */
export function briefStart({ mood, subtext, arousal }: MusicBrief): string {
  return `Brief: ${mood.join(', ') || 'neutral'}${subtext ? `, underneath ${subtext}` : ''}; energy ${arousal}`;
}

function briefLine(brief: MusicBrief): string {
  const { arc, instrumental, avoid } = brief;
  const avoided = avoid.length > 0 ? `; avoid ${avoid.join(', ')}` : '';
  return `${briefStart(brief)}, ${arc}${instrumental ? ', instrumental' : ''}${avoided}.`;
}

function linkLine({ name, mine, access, commercial, url, filters }: SoundLink): string {
  const terms = `${access}${commercial ? '' : ', not for commercial use'}`;
  const narrowed = filters.length > 0 ? ` — filters: ${filters.join(', ')}` : '';
  return `  - ${name}${mine ? ' (user has it)' : ''} [${terms}]: ${url}${narrowed}`;
}

/** What the free catalogue and the outside libraries have. */
export function onlineLines({
  online,
  onlineError,
  links,
}: Pick<FindResult, 'online' | 'onlineError' | 'links'>): string[] {
  const hits = online.slice(0, MOST_HITS).map(({ title, creator, license, durationSec, audioUrl }, index) => {
    const length = durationSec === null ? '' : `, ${fmtSec(durationSec)}`;
    return `  ${index + 1}. "${title}" by ${creator} — ${license}${length} — preview ${audioUrl}`;
  });
  const catalogue = onlineError ? [`Free catalogue: ${onlineError}`] : [];
  return [
    ...(hits.length > 0
      ? ['Free online catalogue (licence shown; sound.measure a preview URL before choosing):', ...hits]
      : catalogue),
    ...(links.length > 0
      ? [
          "Search these in Chrome (the user's services first; set the site's own filters):",
          ...links.map(linkLine),
          'On a site, measure 2–4 candidate previews with sound.measure and choose by the same rules; the user downloads under their own account.',
        ]
      : []),
  ];
}

export function findText(result: FindResult, hasFolders: boolean): string {
  const { brief, music, layers } = result;
  const own = "From the user's folders:";
  const layered = layers
    .filter(({ picks }) => picks.length > 0)
    .flatMap(({ role, want, picks }) => [
      layers.length > 1 ? `Layer ${role} — ${want}:` : own,
      ...picks.slice(0, PICKS_PER_LAYER).flatMap(pickLine),
    ]);
  const nothing = hasFolders
    ? "Nothing in the user's folders fits."
    : 'The user has no sound folders added yet (sound.library add).';
  return [
    ...(brief ? [briefLine(brief)] : []),
    ...(music.length > 0 ? [own, ...music.flatMap(musicLine)] : []),
    ...layered,
    ...(countPicks(result) === 0 ? [nothing] : []),
    ...onlineLines(result),
  ].join('\n');
}
