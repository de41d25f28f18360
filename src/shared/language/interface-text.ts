// Interface texts that must read right in both directions.

export type Direction = 'ltr' | 'rtl';
export type TemplatePart = { text: string } | { slot: string };

const RTL_LANGUAGES: readonly string[] = ['ar', 'fa', 'he', 'ur'];

/** Splits "Hold {key} and speak" so that a page can draw an element in each slot, wherever a translation puts it. */
export function templateParts(template: string): TemplatePart[] {
  return template.split(/\{(\w+)\}/).flatMap((piece, index): TemplatePart[] => {
    if (index % 2 === 1) return [{ slot: piece }];
    return piece ? [{ text: piece }] : [];
  });
}

/** @public Nothing calls it yet */
export function directionOf(language?: string | null): Direction {
  const [primary = ''] = (language ?? '').toLowerCase().split('-');
  return RTL_LANGUAGES.includes(primary) ? 'rtl' : 'ltr';
}

/** Any side other than "start" counts as "end". */
export function physicalSide(side: string, direction: Direction): 'left' | 'right' {
  return (side === 'start') === (direction === 'ltr') ? 'left' : 'right';
}

export function greetingLine(greeting: string, name: string | undefined, direction: Direction): string {
  if (direction === 'rtl') return name ? `${greeting} يا ${name}` : greeting;
  return name ? `${greeting}, ${name}.` : `${greeting}.`;
}
