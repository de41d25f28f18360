// What the mascots wear: the companion's look grows with the level, an agent's comes from its description.

export const MASCOT_COLOURS = {
  body: '#45D7A2',
  dim: '#D6DBD2',
  ink: '#1D2023',
  pink: '#FF4F8B',
  chalk: '#EEF0EA',
  paper: '#FAFBF8',
} as const;

export const MASCOT_TIERS = [
  { tier: 0, fromLevel: 1, name: 'Hatchling' },
  { tier: 1, fromLevel: 5, name: 'Listener' },
  { tier: 2, fromLevel: 10, name: 'Talker' },
  { tier: 3, fromLevel: 20, name: 'Pro' },
  { tier: 4, fromLevel: 35, name: 'Legend' },
] as const;

export type MascotTier = (typeof MASCOT_TIERS)[number];

export interface AgentLook {
  body: (typeof MASCOT_COLOURS)[keyof typeof MASCOT_COLOURS];
  /** The tier whose pieces are worn, from 0 to 4. */
  wear: number;
}

export function mascotTier(level: number): MascotTier {
  return MASCOT_TIERS.findLast((row) => row.fromLevel <= level) ?? MASCOT_TIERS[0];
}

export function nextMascotTier(level: number): MascotTier | null {
  return MASCOT_TIERS[mascotTier(level).tier + 1] ?? null;
}

const COLOUR_WORDS = [
  ['pink', ['pink', 'rose', 'bold', 'loud', 'energetic', 'bright', 'وردي', 'بمبي']],
  ['body', ['mint', 'calm', 'fresh', 'green', 'teal', 'gentle', 'نعناعي', 'أخضر', 'هادئ']],
  ['dim', ['grey', 'gray', 'silver', 'quiet', 'neutral', 'stone', 'رمادي', 'فضي']],
  ['paper', ['white', 'paper', 'light', 'clean', 'minimal', 'أبيض', 'فاتح']],
] as const;
const COLOURS_BY_CHANCE = ['pink', 'body', 'paper', 'dim'] as const;

const STAR_WORDS = /star|lead|boss|chief|senior|captain|نجمة|قائد|مدير/;
const HEADPHONE_WORDS = /headphone|headset|music|listen|سماع/;
const SCARF_WORDS = /scarf|cosy|cozy|warm|winter|كوفية|شال/;

function namedWear(text: string): number | undefined {
  if (STAR_WORDS.test(text)) return 4;
  if (SCARF_WORDS.test(text)) return HEADPHONE_WORDS.test(text) ? 3 : 2;
  return HEADPHONE_WORDS.test(text) ? 1 : undefined;
}

/** What the description leaves open is chosen by its hash, so that an agent always looks the same. */
export function agentLook(description: string): AgentLook {
  const text = description.toLowerCase();
  const chance = [...text].reduce((hash, character) => (hash * 31 + character.charCodeAt(0)) >>> 0, 0) % 4;
  const words = new Set(text.match(/\p{L}+/gu));
  const named = COLOUR_WORDS.find(([, group]) => group.some((word) => words.has(word)))?.[0];
  return {
    body: MASCOT_COLOURS[named ?? COLOURS_BY_CHANCE[chance] ?? 'pink'],
    wear: namedWear(text) ?? chance,
  };
}
