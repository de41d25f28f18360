// `sound.measure`, `sound.like` and `sound.check`.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { type Call, limitsOf, Refusal } from '../../footage/tools/target.ts';
import { textArgument } from '../../video-projects/tools/arguments.ts';
import { BAND_NAMES, type Features } from '../analysis/features.ts';
import { checkFeatures, type Finding } from '../checks/delivery.ts';
import { similarTo } from '../checks/similar.ts';
import { entriesWithin } from '../library/library.ts';
import { fmtSec } from '../ranking/pick.ts';
import { DELIVERY, isDeliveryKey, PRODUCER_RULES } from '../rules/mixing.ts';
import { measure } from '../service/measure.ts';
import { featLine, signed } from './lines.ts';

const MOST_CHANGES = 6;

const LEVELS: Readonly<Record<Finding['level'], string>> = { fix: 'Fix', warn: 'Watch', ok: 'OK' };

function soundOf({ args }: Call): string {
  return textArgument(args.url, 2000) || textArgument(args.path, 1000);
}

/** Progress is shown by its own words. */
function measured(sound: string, { context }: Call, status: Said): Promise<Features> {
  context.progress(status);
  return measure(sound, context.signal).catch((error: unknown) => {
    throw new Refusal(plainTrouble(errorMessage(error)), { cause: error });
  });
}

export async function runMeasure(call: Call): Promise<ToolResult> {
  const sound = soundOf(call);
  if (!sound) return failed('give "path" or "url"');
  const features = await measured(sound, call, said('Measuring the sound'));
  const { bands, sections, vocalLikelihood, channels, stereoCorrelation } = features;
  const [first, second] = BAND_NAMES.toSorted((one, other) => bands[other] - bands[one]);
  const changes = sections.slice(0, MOST_CHANGES).map(fmtSec).join(', ');
  const isRisky = channels > 1 && stereoCorrelation < PRODUCER_RULES.monoRiskCorrelation;
  const lines = [
    sound,
    featLine(features),
    `Its weight is in the ${first} and ${second}.`,
    changes && `It changes most at ${changes}.`,
    vocalLikelihood > 0.55 && 'It has singing, speech, or a melody in their range.',
    isRisky && `Mono risk: correlation ${stereoCorrelation}.`,
  ];
  return succeeded(lines.filter(Boolean).join('\n'));
}

export async function runLike(call: Call): Promise<ToolResult> {
  const sound = soundOf(call);
  if (!sound) return failed('give "path" or "url" of the reference sound');
  const reference = await measured(sound, call, said('Measuring the reference'));
  const kind = textArgument(call.args.kind, 12);
  const { mayRead } = limitsOf(call);
  const entries = (await entriesWithin(mayRead)).filter(({ features }) => !kind || features?.kind === kind);
  const sameKey = call.args.same_key === true;
  const picks = await similarTo(reference, entries, { excludePath: resolvePath(sound), sameKey });
  const lines = picks.map(
    ({ entry, score, why }, index) =>
      `  ${index + 1}. ${entry.path} (${Math.round(score * 100)}%) — ${why.join('; ') || 'similar overall'}`,
  );
  return succeeded(
    [
      `Reference: ${featLine(reference)}`,
      ...(lines.length > 0
        ? ["Closest in the user's folders:", ...lines]
        : ["No measured sounds in the user's folders to compare with yet."]),
    ].join('\n'),
  );
}

export async function runCheck(call: Call): Promise<ToolResult> {
  const { args } = call;
  const file = textArgument(args.path, 1000);
  if (!file) return failed('give "path"');
  const target = textArgument(args.target, 16) || 'youtube';
  if (!isDeliveryKey(target)) return failed(`target is one of ${Object.keys(DELIVERY).join(', ')}`);
  const features = await measured(file, call, said('Checking the mix'));
  const options = { underVoice: args.under_voice === true, premaster: args.premaster === true };
  const { gainDb, findings } = checkFeatures(features, target, options);
  const { label, lufs: wanted } = DELIVERY[target];
  return succeeded(
    [
      `${path.basename(file)} for ${label}: ${features.lufs} LUFS (target ${wanted}), peak ${features.peakDb} dBFS.`,
      `Change the level by ${signed(gainDb)} dB.`,
      ...findings.map(({ level, text }) => `- ${LEVELS[level]}: ${text}`),
    ].join('\n'),
  );
}
