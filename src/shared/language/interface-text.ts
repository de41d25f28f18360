// Interface texts that must read right in both directions.
import { hasRtlLetter, isRtlLang } from './direction.ts';
import { changeValues, type ShownValues } from './said.ts';

export type Direction = 'ltr' | 'rtl';
export type TemplatePart = { text: string } | { slot: string };

/** Splits "Hold {key} and speak" so that a page can draw an element in each slot, wherever a translation puts it. */
export function templateParts(template: string): TemplatePart[] {
  return template.split(/\{(\w+)\}/).flatMap((piece, index): TemplatePart[] => {
    if (index % 2 === 1) return [{ slot: piece }];
    return piece ? [{ text: piece }] : [];
  });
}

export function directionOf(language?: string | null): Direction {
  return isRtlLang(language) ? 'rtl' : 'ltr';
}

/** Any side other than "start" counts as "end". */
export function physicalSide(side: string, direction: Direction): 'left' | 'right' {
  return (side === 'start') === (direction === 'ltr') ? 'left' : 'right';
}

const ADDRESS_OR_PATH = /^(?:[a-z][a-z\d+.-]+:\/\/|[a-z]:[\\/]|[\\/~])\S/i;
const LATIN_WITH_MARK_AT_END = /^(?=.*\p{Script=Latin})(?:[^\p{L}\p{N}]|.*[^\p{L}\p{N}]$)/su;

/**
 * What is put into an Arabic sentence. An address, a path and whatever else in Latin letters begins or ends with a mark
 * keep to their own direction: the last slash of "https://example.com/" would otherwise be drawn before it.
 */
export function amongArabic(values: ShownValues): ShownValues {
  const runsFromLeft = (value: string) =>
    ADDRESS_OR_PATH.test(value) || (LATIN_WITH_MARK_AT_END.test(value) && !hasRtlLetter(value));
  return changeValues(values, (value) =>
    typeof value === 'string' && runsFromLeft(value) ? `\u2066${value}\u2069` : value,
  );
}

export function greetingLine(greeting: string, name: string | undefined, direction: Direction): string {
  if (direction === 'rtl') return name ? `${greeting} يا ${name}` : greeting;
  return name ? `${greeting}, ${name}.` : `${greeting}.`;
}
