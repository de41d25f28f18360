// What it means now that the agent has learned how the user writes.
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';

export function useVoiceLearned(): string {
  const t = useTranslate();
  const { language } = useWhatWorks();
  return language.works
    ? t('The agent writes in your voice now.')
    : t('Learned. The agent writes in your voice once a language model works.');
}
