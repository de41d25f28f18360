// Shows what the dictionary would do with a text. Nothing is learned or counted.
import { useState } from 'react';
import type { LexiconResult } from '../../../../shared/data/lexicon.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from '../dictionary.module.css';

export function DictionaryPreview() {
  const t = useTranslate();
  const [text, setText] = useState('');
  const [result, setResult] = useState<LexiconResult>();
  const check = useAction(async () => {
    if (text.trim()) setResult(await dorvane.lexicon.preview(text));
  });
  function change(typed: string) {
    setText(typed);
    // It told of the text before.
    setResult(undefined);
  }
  const fixes = result?.fixes.map(({ from, to }) => t('{from} to {to}', { from, to })).join(t(', '));

  return (
    <Section title={t('Try it')}>
      <TextArea
        label={t('Try it')}
        hideLabel
        placeholder={t('Paste something it got wrong and see what the dictionary would do with it.')}
        value={text}
        onChange={change}
      />
      <Row gap={3}>
        <Button onClick={() => check.run()}>{t('Check')}</Button>
        <Muted role="status">{result && <bdi>{fixes || t('Nothing to fix here.')}</bdi>}</Muted>
      </Row>
      {fixes && <Words as={Card} variant="soft" className={styles.previewed} text={result?.text ?? ''} />}
    </Section>
  );
}
