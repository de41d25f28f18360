// Splits an instruction into the steps that it names, by fixed rules.
import type { RoutineStep } from '../../../../shared/agent/routines/routine.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';

const STEP_BREAK = new RegExp(
  [
    String.raw`[\r\n]+`,
    String.raw`(?<=^|\s)\d{1,2}[.)]\s+`,
    String.raw`\s(?:and\s+)?then\s`,
    String.raw`\.\s+(?=\p{L})`,
    String.raw`;\s`,
    String.raw`\safter\s+that,?\s`,
  ].join('|'),
  'iu',
);

export function splitSteps(text: string): RoutineStep[] {
  const whole = text.trim();
  if (!whole) return [];
  const pieces = whole
    .split(STEP_BREAK)
    .map((piece) =>
      piece
        .trim()
        .replace(/^[-•]\s*/, '')
        .replace(/[.,;]+$/, '')
        .trim(),
    )
    .filter(Boolean);
  return (pieces.length > 0 ? pieces : [whole]).map((piece, index) => ({
    id: `s${index + 1}`,
    text: upperFirst(piece),
    lane: 'background',
    enabled: true,
  }));
}
