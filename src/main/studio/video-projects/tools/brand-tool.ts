// `video.brand`: the look and the wording that all videos to come begin with.
import { asList, asRecord, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import {
  bannedWords,
  brandLine,
  clearBrandKit,
  loadBrandKit,
  sanitizeBrandKit,
  saveAsMyStyle,
  updateBrandKit,
} from '../../video/brand/brand-kit.ts';
import { clearBrandLogo, setBrandLogo } from '../../video/brand/logo.ts';
import { loadPlanned } from '../projects/live-videos.ts';
import { badArguments, pathArguments, videoIdOf } from './arguments.ts';

const NOT_KEPT =
  '"style" and "mode" are as for video.restyle, "color" is #rrggbb, and "line" has room for 36 characters, "button" for 18, "handle" for 24 and each word of "avoid" for 30. Nothing was changed.';

/** What is set now, as the planner of a video reads it. */
function told(): string {
  const kit = loadBrandKit();
  if (!kit) return 'No look of their own is set: each video chooses its own.';
  const avoided = bannedWords(kit);
  const parts = [
    brandLine(kit).replace('BRAND: ', '').replace('logo=set', `logo=${kit.logo}`),
    avoided.length > 0 && `never says ${quotedList(avoided)}`,
  ];
  return `All videos to come begin with this: ${parts.filter(Boolean).join(', ')}.`;
}

/** The kit's fields, by the names that the other video tools have for them. */
function patchOf({ style, mode, color, line, button, handle, avoid }: UnknownRecord): UnknownRecord {
  const cta = Object.entries({ line, button, handle }).filter(([, text]) => text !== undefined);
  return {
    ...(style !== undefined && { preset: style }),
    ...(mode !== undefined && { mode }),
    ...(color !== undefined && { seed: color }),
    ...(cta.length > 0 && { cta_default: Object.fromEntries(cta) }),
    ...(avoid !== undefined && { banned_words: asList(avoid) }),
  };
}

/** What breaks a rule of the kit would be left out of it, or cut, without a word. */
function isKept(given: unknown, kept: unknown): boolean {
  if (isRecord(given))
    return Object.entries(given).every(([name, value]) => isKept(value, asRecord(kept)[name]));
  return JSON.stringify(given).toLowerCase() === JSON.stringify(kept)?.toLowerCase();
}

export async function runBrand(args: UnknownRecord): Promise<ToolResult> {
  if (args.clear === true) {
    clearBrandKit();
    return succeeded(told());
  }
  const patch = patchOf(args);
  const kept: BrandKit = sanitizeBrandKit(patch) ?? {};
  if (!isKept(patch, kept)) return badArguments(NOT_KEPT);
  const liked = args.like === undefined ? null : loadPlanned(videoIdOf(args.like));
  if (args.like !== undefined && !liked) return failed('there is no such video.');
  const [logo] = pathArguments(args.logo);
  try {
    if (logo) setBrandLogo(logo);
  } catch (error) {
    return failed(`${errorMessage(error)} Nothing was changed.`);
  }
  if (args.logo === false) clearBrandLogo();
  if (liked) saveAsMyStyle(liked.storyboard.style);
  const cta = { ...loadBrandKit()?.cta_default, ...kept.cta_default };
  updateBrandKit({ ...kept, ...(kept.cta_default && { cta_default: cta }) });
  return succeeded(told());
}
