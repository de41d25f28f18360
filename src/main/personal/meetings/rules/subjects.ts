// The subjects that a rule for meeting tasks can be about. One word of a group stands for all of it.
import { wordSet } from '../../../../shared/text/word-sets.ts';

const GROUPS = new Map(
  Object.entries({
    engineering: `engineering eng dev development technical tech bug bugs code backend frontend api tracking deploy
      infra`,
    design: 'design ui ux visual figma mockup copy brand',
    marketing: 'marketing growth seo campaign ads content social',
    sales: 'sales client clients customer customers deal prospect lead',
    admin: 'admin invoice billing expenses paperwork hr',
  }).map(([name, words]) => [name, wordSet(words)]),
);

export function expandSubjects(words: readonly string[]): string[] {
  const subjects = new Set<string>();
  for (const word of words) {
    subjects.add(word);
    for (const [name, group] of GROUPS)
      if (name === word || group.has(word)) for (const member of group) subjects.add(member);
  }
  return [...subjects];
}
