// The user's lives, as the memory's rows and tabs name them.
import type { LifeView, MemoryFactView } from '../../../shared/memory/fact-view.ts';
import type { Translate } from '../../kit/language/phrase.ts';

export const SHARED = 'shared';

export const lifeOf = (fact: MemoryFactView) => fact.life ?? SHARED;

export function lifeLabel({ id, name }: LifeView, t: Translate): string {
  if (id === 'personal') return t('Personal');
  return id === SHARED ? t('Shared') : name;
}
