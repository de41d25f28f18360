// The rules and candidates that wait for the user's word, and the rules that always apply.
import { Check, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { isOwnCorrection, type LexiconCandidate, type LexiconRule } from '../../../../shared/data/lexicon.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card, List } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from '../dictionary.module.css';
import { kindLabel } from '../tables.ts';
import type { ChangeLexicon } from '../use-lexicon.ts';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';

interface RulesProps {
  rules: LexiconRule[];
  change: ChangeLexicon;
}

function Rewrite({ from, to }: LexiconRule) {
  const t = useTranslate();
  return (
    <span className={styles.rewrite}>
      <Words as="s" text={from} /> {t('to')} <Words as="strong" text={to} />
    </span>
  );
}

interface QuestionProps {
  note: string;
  yes: string;
  no: string;
  onYes: () => void;
  onNo: () => void;
  children: ReactNode;
}

function Question({ note, yes, no, onYes, onNo, children }: QuestionProps) {
  return (
    <span className={styles.question}>
      {children}
      <span className={styles.note}>{note}</span>
      <IconButton quiet label={yes} onClick={onYes}>
        <Check size={15} />
      </IconButton>
      <IconButton quiet label={no} onClick={onNo}>
        <X size={15} />
      </IconButton>
    </span>
  );
}

export function NoticedBlock({ rules, candidates, change }: RulesProps & { candidates: LexiconCandidate[] }) {
  const t = useTranslate();
  if (rules.length + candidates.length === 0) return null;
  return (
    <Card className={styles.block}>
      <h2>{t('Noticed while you were talking')}</h2>
      <Row>
        {rules.map((rule) => (
          <Question
            key={rule.id}
            note={t('heard {n}x', { n: rule.hits })}
            yes={t('Always fix this')}
            no={t('Never fix this')}
            onYes={() => change(() => dorvane.lexicon.confirmRule(rule.id, true))}
            onNo={() => change(() => dorvane.lexicon.deleteRule(rule.id))}
          >
            <Rewrite {...rule} />
          </Question>
        ))}
        {candidates.map(({ id, text, kind, hits }) => (
          <Question
            key={id}
            note={`${t(kindLabel(kind))} · ${t('said {n}x', { n: hits })}`}
            yes={t('Remember this term')}
            no={t('Not a term')}
            onYes={() => change(() => dorvane.lexicon.approve(id))}
            onNo={() => change(() => dorvane.lexicon.reject(id))}
          >
            <Words as="strong" text={text} />
          </Question>
        ))}
      </Row>
    </Card>
  );
}

export function AlwaysFixed({ rules, change }: RulesProps) {
  const t = useTranslate();
  if (rules.length === 0) return null;
  return (
    <Section title={t('Always fixed')}>
      <FirstRows items={rules}>
        {(shown) => (
          <List>
            {shown.map((rule) => (
              <li key={rule.id} className={styles.rule}>
                <Rewrite {...rule} />
                {isOwnCorrection(rule) && <Badge tone="success">{t('your correction')}</Badge>}
                <span className={styles.spacer} />
                <span className={styles.note}>{t('applied {n}x', { n: rule.applied })}</span>
                <IconButton
                  quiet
                  className={styles.onHover}
                  label={t('Stop fixing this')}
                  onClick={() => change(() => dorvane.lexicon.deleteRule(rule.id))}
                >
                  <X size={15} />
                </IconButton>
              </li>
            ))}
          </List>
        )}
      </FirstRows>
    </Section>
  );
}
