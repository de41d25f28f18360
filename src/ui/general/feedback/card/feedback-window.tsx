// The feedback card's page. It is empty until the main process says what to show.
import { useEffect, useState } from 'react';
import type { FeedbackShow } from '../../../../shared/feedback/card.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { LanguageProvider } from '../../../kit/language/language-provider.tsx';
import { FeedbackComposer } from './feedback-composer.tsx';

export function FeedbackWindow() {
  // Every show gets a new number, and with it a fresh composer.
  const [shown, setShown] = useState<{ show: FeedbackShow; number: number }>();

  useEffect(() => {
    // The first show can be pushed before this view has loaded.
    void dorvane.feedbackCard
      .current()
      .then((show) => show && setShown((last) => last ?? { show, number: 0 }));
    return dorvane.feedbackCard.onShow((show) =>
      setShown((last) => ({ show, number: (last?.number ?? 0) + 1 })),
    );
  }, []);

  if (!shown) return null;
  return (
    <LanguageProvider language={shown.show.uiLanguage}>
      <FeedbackComposer key={shown.number} show={shown.show} />
    </LanguageProvider>
  );
}
