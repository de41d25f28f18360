// What the dictionary learned without being told, and the button that forgets it.
import { useState } from 'react';
import type { LearnedSummary, LexiconState } from '../../../../shared/data/lexicon.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from '../dictionary.module.css';

function countLine({ entries, rules, variantCount }: LearnedSummary, t: Translate): string {
  const terms = entries.length;
  return t('{terms}, {rules} and {spellings} it collected on its own', {
    terms: t(terms === 1 ? '{n} term' : '{n} terms', { n: terms }),
    rules: t(rules.length === 1 ? '{n} rule' : '{n} rules', { n: rules.length }),
    spellings: t(variantCount === 1 ? '{n} spelling' : '{n} spellings', { n: variantCount }),
  });
}

function LearnedChips({ entries, rules }: LearnedSummary) {
  const t = useTranslate();
  return (
    <Row>
      {entries.map(({ id, canonical, hits, variants }) => (
        <Badge key={id} title={t('learned, seen {hits}×, {n} collected spelling(s)', { hits, n: variants })}>
          <Words text={canonical} />
        </Badge>
      ))}
      {rules.map(({ id, from, to }) => (
        <Badge key={id} dir="ltr">
          <Words as="s" text={from} /> → <Words text={to} />
        </Badge>
      ))}
    </Row>
  );
}

export function LearnedTermsBlock({ onForgotten }: { onForgotten: (state: LexiconState) => void }) {
  const t = useTranslate();
  const { data: summary, error, reload } = useBridgeData(() => dorvane.lexicon.learned());
  const [shown, setShown] = useState(false);
  const forget = useAction(async () => {
    onForgotten(await dorvane.lexicon.forgetLearned());
    reload();
  });
  if (!summary || error || summary.entries.length + summary.rules.length + summary.variantCount === 0)
    return null;

  return (
    <Card className={styles.block}>
      <Row>
        <div className={styles.blockTexts}>
          <h2>{t('What the app taught itself')}</h2>
          <Muted>{countLine(summary, t)}</Muted>
        </div>
        <Button size="sm" variant="ghost" aria-expanded={shown} onClick={() => setShown(!shown)}>
          {t(shown ? 'Hide' : 'Show them')}
        </Button>
        <Button
          size="sm"
          title={t('Anything you typed, imported or corrected by hand is kept')}
          disabled={forget.busy}
          onClick={() => forget.run()}
        >
          {t(forget.busy ? 'Forgetting…' : 'Forget all of it')}
        </Button>
      </Row>
      {shown && <LearnedChips {...summary} />}
    </Card>
  );
}
