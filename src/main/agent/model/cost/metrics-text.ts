// The one-line summaries that are logged at the end of a run.
import { kilobytes } from '../../../../shared/text/file-size.ts';
import { counted } from '../../../../shared/text/strings.ts';
import type { RunMetrics } from './metrics.ts';
import { formatCost } from './prices.ts';

export interface SpeechStatistics {
  synthMs: number;
  /** The time that the run waited for speech to finish. */
  playMs: number;
  clips: number;
}

const seconds = (ms: number) => `${(ms / 1000).toFixed(1)}s`;
const percent = (share: number) => `${Math.round(share * 100)}%`;
const perTurn = (ms: number, turns: number) => (turns > 0 ? `${Math.round(ms / turns)}ms/turn` : 'n/a');

export function formatMetrics(metrics: RunMetrics): string {
  const figures = [
    `${metrics.calls} calls`,
    `${metrics.secondsPerTurn.toFixed(1)}s/turn`,
    `${Math.round(metrics.outputTokensPerTurn)} out/turn`,
    `${percent(metrics.hitRate)} cached`,
    `${percent(metrics.malformedRate)} malformed`,
    `${metrics.thinkingCalls} thinking`,
    `${seconds(metrics.totalMs)} total`,
    formatCost(metrics.dollars),
  ].join(', ');
  return metrics.models.length > 0 ? `${figures} [${metrics.models.join(', ')}]` : figures;
}

function describeScreenshots({ screenshots, imageBytes, sentImageBytes }: RunMetrics): string {
  if (screenshots === 0) return 'no screenshots';
  const resent = imageBytes > 0 ? ` (${(sentImageBytes / imageBytes).toFixed(1)}x re-sent)` : '';
  return `${counted(screenshots, 'screenshot')} taken (${kilobytes(imageBytes)}), ${kilobytes(sentImageBytes)} actually sent${resent}`;
}

export function formatPhases(metrics: RunMetrics): string {
  const { phases } = metrics;
  if (phases.measuredTurns === 0) return 'no per-turn timings recorded';
  const withShare = (ms: number) => `${seconds(ms)} (${percent(ms / phases.measuredTurns)})`;
  const parts = [
    `model ${withShare(phases.model)}`,
    `tools ${withShare(phases.tools)}`,
    `of which screenshots ${withShare(phases.screenshots)}`,
    `waiting ${seconds(phases.waiting)}`,
    `unaccounted ${withShare(phases.unaccounted)}`,
  ];
  return `${metrics.calls} turns over ${seconds(phases.measuredTurns)}: ${parts.join(', ')} · ${describeScreenshots(metrics)}`;
}

export function formatBreakdown(
  { calls, phases, screenshots, imageBytes }: RunMetrics,
  { totalMs, speech }: { totalMs: number; speech?: SpeechStatistics | null },
): string {
  const measured = phases.firstTokenTurns < calls ? `, ${phases.firstTokenTurns}/${calls} measured` : '';
  const spoken = speech
    ? `${seconds(speech.synthMs)} make + ${seconds(speech.playMs)} play, ${speech.clips} clips`
    : 'off';
  return [
    `[breakdown] total ${seconds(totalMs)}`,
    `turns ${calls}`,
    `model ${seconds(phases.model)} (${perTurn(phases.model, calls)})`,
    `ttft ${seconds(phases.firstToken)} (${perTurn(phases.firstToken, phases.firstTokenTurns)}${measured})`,
    `tools ${seconds(phases.tools)}`,
    `shots ${screenshots} in ${seconds(phases.screenshots)} (${kilobytes(imageBytes)} sent)`,
    `tts ${spoken}`,
    `waiting ${seconds(phases.waiting)}`,
    `unaccounted ${seconds(phases.unaccounted)}`,
  ].join(' · ');
}
