// What sound each kind of moment in a video wants, in which layers, and how it is placed.
import type { BandName, SoundKind } from '../analysis/features.ts';

type Range = readonly [lowest: number, highest: number];

/** What a sound should measure. */
export interface WantedFeatures {
  kind?: readonly SoundKind[];
  durationSec?: Range;
  attackMs?: Range;
  tailMs?: Range;
  /** The brightness. */
  centroidHz?: Range;
  /** Bands that should carry real energy. */
  strong?: readonly BandName[];
  /** Bands that should be quiet. */
  weak?: readonly BandName[];
}

export interface MomentLayer {
  role: 'transient' | 'body' | 'tail' | 'sweetener' | 'bed';
  /** In words, for when nothing fits. */
  want: string;
  words: readonly string[];
  feature: WantedFeatures;
  /** Relative to the moment. */
  gainDb: number;
  skipUnderSpeech?: boolean;
}

export interface MomentRule {
  label: string;
  /** What lands on the moment: the loudest point of the sound, or the start of its attack. */
  align: 'peak' | 'start';
  /** Added while someone speaks. */
  underSpeechDb: number;
  /** The rule, for the agent. */
  why: string;
  layers: readonly MomentLayer[];
}

type RuleHead = readonly [label: string, align: MomentRule['align'], underSpeechDb: number, why: string];

function rule([label, align, underSpeechDb, why]: RuleHead, ...layers: MomentLayer[]): MomentRule {
  return { label, align, underSpeechDb, why, layers };
}

function layer(
  role: MomentLayer['role'],
  want: string,
  words: string,
  feature: WantedFeatures,
  gainDb = 0,
): MomentLayer {
  return { role, want, words: words.split(', '), feature, gainDb };
}

/** One that is left out while someone speaks. */
const quietly = (added: MomentLayer): MomentLayer => ({ ...added, skipUnderSpeech: true });

const HIT = { kind: ['oneshot'] } as const;

const RULES = {
  cut: rule(
    [
      'Cut',
      'peak',
      -10,
      'Most cuts need nothing. A cut gets sound only when it changes place, time or energy, and then a short air move peaking on the frame sells it.',
    ],
    layer('transient', 'a short air move that peaks on the cut', 'whoosh, swish, swoosh, air, pass by', {
      ...HIT,
      durationSec: [0.2, 1.6],
      tailMs: [0, 600],
      weak: ['sub'],
    }),
  ),
  transition: rule(
    [
      'Transition',
      'peak',
      -8,
      'A designed transition is three things: a swell into the cut, the hit on it, and a tail that hands over to the next scene.',
    ],
    layer('body', 'a swell that builds into the cut', 'whoosh, swell, reverse, riser, suck', {
      ...HIT,
      durationSec: [0.5, 3],
      attackMs: [150, 3000],
    }),
    layer(
      'transient',
      'the hit on the frame',
      'hit, impact, thump, boom',
      { ...HIT, attackMs: [0, 25], durationSec: [0.1, 4] },
      -3,
    ),
    quietly(
      layer(
        'tail',
        'a tail that rings into the next shot',
        'tail, reverb, ring, decay, shimmer',
        { tailMs: [600, 6000] },
        -9,
      ),
    ),
  ),
  'text-in': rule(
    [
      'Words appear',
      'start',
      -14,
      'On-screen text wants a small, bright, dry sound: high and short so it never fights the voice.',
    ],
    layer('transient', 'a small, bright, dry tick or pop', 'pop, tick, click, blip, ui', {
      ...HIT,
      durationSec: [0.03, 0.6],
      attackMs: [0, 15],
      tailMs: [0, 250],
      centroidHz: [1500, 9000],
      weak: ['sub', 'low'],
    }),
  ),
  'text-out': rule(
    ['Words leave', 'start', -16, 'Exits are quieter than entrances. Often nothing at all.'],
    layer(
      'transient',
      'a soft short swish, quieter than the entrance',
      'swish, whoosh, soft, small',
      { ...HIT, durationSec: [0.1, 0.8], tailMs: [0, 300] },
      -4,
    ),
  ),
  reveal: rule(
    [
      'Reveal',
      'peak',
      -8,
      'A reveal is a build that stops a beat early, then a hit with weight under it. The short silence before the hit is what makes it land.',
    ],
    layer(
      'body',
      'a riser that ends just before the reveal',
      'riser, build, tension, swell, uplifter',
      { durationSec: [1, 8], attackMs: [500, 8000] },
      -2,
    ),
    layer('transient', 'the hit', 'impact, hit, boom, braam, stinger', { ...HIT, attackMs: [0, 30] }),
    quietly(
      layer(
        'sweetener',
        'low weight under the hit',
        'sub drop, sub, boom, low',
        { strong: ['sub', 'low'], centroidHz: [20, 400] },
        -4,
      ),
    ),
  ),
  emphasis: rule(
    [
      'Key word',
      'start',
      -14,
      'Under a spoken key word the sound must stay out of 1–4 kHz, where the words are understood: low and short, never bright.',
    ],
    layer(
      'transient',
      'a low, short thump that stays under the voice',
      'thump, hit, low, soft impact, kick',
      {
        ...HIT,
        durationSec: [0.08, 1.2],
        attackMs: [0, 30],
        weak: ['presence'],
        centroidHz: [30, 900],
      },
    ),
  ),
  impact: rule(
    [
      'Impact',
      'peak',
      -6,
      'A real hit is layered: a sharp transient for the contact, a low body for the weight, a texture for the material. One file alone always sounds thin.',
    ],
    layer('transient', 'the contact: sharp and short', 'impact, hit, crack, smack, punch', {
      ...HIT,
      attackMs: [0, 12],
      durationSec: [0.05, 2],
    }),
    layer(
      'body',
      'the weight: low and round',
      'boom, thud, low impact, sub, body',
      { strong: ['low', 'sub'], centroidHz: [30, 600] },
      -3,
    ),
    quietly(
      layer(
        'sweetener',
        'the material: debris, cloth, metal or glass, matching the picture',
        'debris, cloth, rattle, metal, glass, crunch',
        { centroidHz: [1500, 10_000] },
        -8,
      ),
    ),
  ),
  'whoosh-by': rule(
    [
      'Fast move',
      'peak',
      -10,
      'Something moving past the camera peaks when it is closest. Match the length of the sound to the length of the move.',
    ],
    layer(
      'transient',
      'a pass-by that peaks when the move is closest',
      'whoosh, pass by, doppler, fly by, swish',
      { ...HIT, durationSec: [0.3, 2.5] },
    ),
  ),
  riser: rule(
    [
      'Build',
      'peak',
      -10,
      'A build should end where the energy changes, not at its own end. Pick one whose length matches the run-up, and cut it on the change.',
    ],
    layer('body', 'a rise as long as the run-up', 'riser, build, uplifter, tension, swell', {
      durationSec: [1.5, 15],
      attackMs: [800, 15_000],
    }),
  ),
  ui: rule(
    [
      'Screen action',
      'start',
      -14,
      'Screen and interface sounds stay tiny and consistent: the same family of clicks for the whole video.',
    ],
    layer('transient', 'a tiny clean click', 'click, ui, tap, button, select', {
      ...HIT,
      durationSec: [0.02, 0.4],
      attackMs: [0, 10],
      tailMs: [0, 150],
      weak: ['sub'],
    }),
  ),
  footstep: rule(
    [
      'Footsteps',
      'start',
      -8,
      'Footsteps are the shoe and the surface, plus the clothes moving. Match the surface you see.',
    ],
    layer('transient', 'the step on the surface you see', 'footstep, step, walk, concrete, wood, gravel', {
      kind: ['oneshot', 'ambience'],
      attackMs: [0, 20],
    }),
    quietly(layer('sweetener', 'clothes moving', 'cloth, fabric, rustle, jacket', {}, -10)),
  ),
  door: rule(
    [
      'Door',
      'peak',
      -6,
      'A door is the handle, the swing and the close. The close is the hit, and its size has to match the door you see.',
    ],
    layer('transient', 'the close or slam', 'door, close, slam, latch', { ...HIT, attackMs: [0, 25] }),
    quietly(
      layer(
        'sweetener',
        'the handle and latch',
        'handle, latch, lock, knob',
        { centroidHz: [1000, 9000] },
        -8,
      ),
    ),
  ),
  ambience: rule(
    [
      'Place',
      'start',
      -18,
      'Room tone and ambience glue cuts together. Without it, the silence between edits sounds like a hole. Keep it steady and low.',
    ],
    layer(
      'bed',
      'a steady room or place sound, no events',
      'ambience, room tone, atmos, background, interior, exterior',
      { kind: ['ambience'], durationSec: [10, 3600] },
    ),
  ),
  button: rule(
    ['Button', 'start', -12, 'A press is a click with a little body. Keep it short.'],
    layer('transient', 'a short mechanical click', 'button, click, switch, press', {
      ...HIT,
      durationSec: [0.02, 0.5],
      attackMs: [0, 10],
    }),
  ),
  'drop-out': rule([
    'Drop-out',
    'start',
    0,
    'Silence is a sound. Pull the music out a beat before the biggest moment and it hits twice as hard.',
  ]),
  logo: rule(
    [
      'Logo',
      'peak',
      -6,
      'A logo sting is short and resolved: it peaks with the mark and ends cleanly, never trailing over the next shot.',
    ],
    layer('transient', 'a short resolved sting', 'logo, sting, stinger, ident, chime, hit', {
      ...HIT,
      durationSec: [0.5, 5],
    }),
  ),
  end: rule([
    'Ending',
    'peak',
    -6,
    "End on the music's own ending or a bar line, not a fade in the middle of a phrase.",
  ]),
};

export type MomentKind = keyof typeof RULES;

export const MOMENTS: Readonly<Record<MomentKind, MomentRule>> = RULES;

export function isMomentKind(value: unknown): value is MomentKind {
  return typeof value === 'string' && Object.hasOwn(MOMENTS, value);
}

/** What is searched for: some layers are left out while someone speaks. */
export function layersOf(moment: MomentKind, underSpeech: boolean): readonly MomentLayer[] {
  return MOMENTS[moment].layers.filter(({ skipUnderSpeech }) => !(underSpeech && skipUnderSpeech));
}
