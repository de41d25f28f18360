// What the Ask and Study pages say of themselves, and what they show before the first question.
import { LanguageModelNotice } from '../../agent/providers/provider-notices.tsx';
import { useIncognito } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { PresetButtons } from './box/preset-buttons.tsx';
import { askStarters, studyPresets } from './presets.ts';
import { StudyMascot } from './streak-chip.tsx';

export const ASK_TEXTS = {
  ask: {
    title: phrase('Ask'),
    heading: phrase('What do you want to know?'),
    lede: phrase(
      "Answers come from your meetings, notes, what you've said and the apps you connected. To have work done, give it to the agent on the Agent page.",
    ),
    firstPlaceholder: phrase('Ask anything…'),
    placeholder: phrase('Ask a follow-up…'),
    incognitoLede: undefined,
    presets: askStarters,
  },
  study: {
    title: phrase('Study'),
    heading: phrase('What are you learning?'),
    lede: phrase('Your teacher adapts to what you know and keeps this study chat so you can continue later.'),
    incognitoLede: phrase('Your teacher adapts to what you know. This study chat is not kept.'),
    firstPlaceholder: phrase('What would you like to learn?'),
    placeholder: phrase('Answer or ask your teacher…'),
    presets: studyPresets,
  },
};

type AskTexts = (typeof ASK_TEXTS)[keyof typeof ASK_TEXTS];

interface WelcomeProps {
  texts: AskTexts;
  /** A question's blanks are being filled in below. */
  isFilling: boolean;
  onAsk: (question: string) => void;
  onFill: (prompt: string) => void;
}

export function Welcome({ texts, isFilling, onAsk, onFill }: WelcomeProps) {
  const t = useTranslate();
  const [incognito] = useIncognito();
  return (
    <>
      <StudyMascot />
      <h2>{t(texts.heading)}</h2>
      <p>{t((incognito && texts.incognitoLede) || texts.lede)}</p>
      {!isFilling && (
        <PresetButtons
          variant="cards"
          recipes={texts.presets}
          disabled={false}
          onAsk={onAsk}
          onFill={onFill}
        />
      )}
      <LanguageModelNotice />
    </>
  );
}
