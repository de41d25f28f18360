// What has become of the user's answers on how they write.
import { INTERVIEW_PROMPTS, type WritingVoiceStatus } from '../../../shared/style/interview.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';

/** Empty before the first answer. One answer alone teaches nothing yet, but it is kept. */
export function useVoiceLearned({ answered, savedAt }: Partial<WritingVoiceStatus> = {}): string {
  const t = useTranslate();
  const { language } = useWhatWorks();
  const kept = answered?.length
    ? t('Answers kept: {n} of {total}.', { n: answered.length, total: INTERVIEW_PROMPTS.length })
    : '';
  if (!savedAt) return kept;
  const learned = language.works
    ? t('The agent writes in your voice now.')
    : t('Learned. The agent writes in your voice once a language model works.');
  return kept ? `${kept} ${learned}` : learned;
}
