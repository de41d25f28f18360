// A Word file that takes no more pages than it should, as far as that can be told without Word.
import { CLOSENESS, TIGHT } from './closeness.ts';
import { prepareDraft, type DocOptions, type Draft } from './draft.ts';
import { likelyPages, sparesPage } from './fill.ts';

export function fittingDraft(markdown: string, options: DocOptions): Draft {
  const inCloseness = (closeness: number) => prepareDraft(markdown, { ...options, closeness });
  const usual = inCloseness(0);
  const { pages } = options;
  if (pages === undefined) return sparesPage(usual) ? inCloseness(TIGHT) : usual;
  const drafts = CLOSENESS.keys().map(inCloseness).toArray();
  const fits = (at: 0 | 1) => drafts.find((draft) => (likelyPages(draft)[at] ?? 0) <= pages);
  return fits(1) ?? fits(0) ?? usual;
}
