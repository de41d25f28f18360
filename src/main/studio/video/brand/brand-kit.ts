// The user's look and wording for generated videos: one small file. They set it by asking, and may write it by hand.
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  isOneOf,
  isRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import { sanitizeCaptionPrefs } from '../../../../shared/video/captions/preferences.ts';
import { TEMPLATE_IDS } from '../../../../shared/video/scenes/templates.ts';
import { ENERGIES, MODES, PRESET_IDS, type StoryboardStyle } from '../../../../shared/video/storyboard.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { removePatiently } from '../../../core/store/atomic-file.ts';
import { readJsonOrCopy, writeStoredJson } from '../../../core/store/stored-json.ts';

const MAX_BANNED_WORDS = 40;
const COLOUR = /^#[0-9a-f]{6}$/;
const LANGUAGE = /^[a-z]{2,3}(?:-[a-z\d]{2,8})*$/i;
const VARIANT = /^[\w-]{1,32}$/;

export const brandDir = () => dataPath('video');

const kitFile = () => join(brandDir(), 'brandkit.json');

/** One line without double quotes, which mark values in the line that the model reads. Undefined when empty. */
function oneLine(value: unknown, max: number): string | undefined {
  const line = collapseSpaces(asString(value).replace(/[\r\n\t"]+/g, ' '));
  return cutText(line, max) || undefined;
}

/** The fields that are set; undefined when none is. */
function present<Fields extends object>(fields: Fields): Fields | undefined {
  for (const name of Object.keys(fields))
    if (Reflect.get(fields, name) === undefined) Reflect.deleteProperty(fields, name);
  return Object.keys(fields).length > 0 ? fields : undefined;
}

function bannedList(value: unknown): string[] | undefined {
  const words = asList(value).flatMap((word) => oneLine(word, 30) ?? []);
  return words.length > 0 ? [...new Set(words)].slice(0, MAX_BANNED_WORDS) : undefined;
}

function variantsOf(value: unknown): BrandKit['variants'] {
  const chosen = asRecord(value);
  const named = TEMPLATE_IDS.filter((id) => VARIANT.test(asString(chosen[id])));
  return present(Object.fromEntries(named.map((id) => [id, asString(chosen[id])])));
}

function seedOf(value: unknown): BrandKit['seed'] {
  const colour = asString(value).trim().toLowerCase();
  return value === null ? null : COLOUR.test(colour) ? colour : undefined;
}

function languageOf(value: unknown): string | undefined {
  const lang = oneLine(value, 12);
  return lang && LANGUAGE.test(lang) ? lang : undefined;
}

const choice = <const T>(value: unknown, choices: readonly T[]) =>
  isOneOf(value, choices) ? value : undefined;

/** Whatever breaks its rule is left out. Null when nothing is left. */
export function sanitizeBrandKit(value: unknown): BrandKit | null {
  if (!isRecord(value)) return null;
  const fonts = asRecord(value.fonts);
  const cta = asRecord(value.cta_default);
  const kit = present<BrandKit>({
    name: oneLine(value.name, 60),
    preset: choice(value.preset, PRESET_IDS),
    seed: seedOf(value.seed),
    mode: choice(value.mode, MODES),
    fonts: present({ headline: oneLine(fonts.headline, 60), accent: oneLine(fonts.accent, 60) }),
    logo: asTrimmed(value.logo) || undefined,
    cta_default: present({
      line: oneLine(cta.line, 36),
      handle: oneLine(cta.handle, 24),
      button: oneLine(cta.button, 18),
    }),
    lang: languageOf(value.lang),
    digits: choice(value.digits, ['western', 'eastern']),
    banned_words: bannedList(value.banned_words),
    energy: choice(value.energy, ENERGIES),
    variants: variantsOf(value.variants),
    voice: oneLine(value.voice, 60),
    caption: sanitizeCaptionPrefs(value.caption),
  });
  return kit ?? null;
}

/** Null when there is none, or none that can be used. A file that someone is writing by hand stays as it is. */
export function loadBrandKit(): BrandKit | null {
  const reading = readJsonOrCopy(kitFile(), isRecord);
  return reading.state === 'ok' ? sanitizeBrandKit(reading.value) : null;
}

/** A kit without any usable field deletes the file. */
export function saveBrandKit(kit: unknown): BrandKit | null {
  const clean = sanitizeBrandKit(kit);
  if (clean) writeStoredJson(kitFile(), clean, { indent: 2 });
  else removePatiently(kitFile());
  return clean;
}

export function updateBrandKit(patch: BrandKit): BrandKit | null {
  return saveBrandKit({ ...loadBrandKit(), ...patch });
}

/** Makes the look of a video that the user likes the look of those to come. */
export function saveAsMyStyle({ preset, mode, seed, energy }: StoryboardStyle): BrandKit | null {
  return updateBrandKit({ preset, mode, seed, energy });
}

/** Forgets the kit and its logo. */
export function clearBrandKit(): void {
  bestEffort(() => removePatiently(kitFile()));
  bestEffort(() => rmSync(join(brandDir(), 'brand'), { recursive: true, force: true }));
}

/** The kit as the model that writes the storyboard reads it; the empty text without one. */
export function brandLine(kit: unknown): string {
  const { preset, seed, mode, energy, logo, cta_default: cta = {}, lang } = sanitizeBrandKit(kit) ?? {};
  const quoted = (text?: string) => text && (/[\s=]/.test(text) ? `"${text}"` : text);
  const fields = {
    preset,
    seed,
    mode,
    energy,
    cta: quoted(cta.line),
    button: quoted(cta.button),
    handle: quoted(cta.handle),
    lang,
    logo: logo && 'set',
  };
  const items = Object.entries(fields).flatMap(([name, value]) => (value ? [`${name}=${value}`] : []));
  return items.length > 0 ? `BRAND: ${items.join(' ')}` : '';
}

/** In small letters. */
export function bannedWords(kit: unknown): string[] {
  const words = sanitizeBrandKit(kit)?.banned_words ?? [];
  return [...new Set(words.map((word) => word.toLowerCase()))];
}
