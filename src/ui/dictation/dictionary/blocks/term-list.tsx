// The terms, with their filters and search.
import { BookOpen } from 'lucide-react';
import { memo, useDeferredValue, useMemo, useState } from 'react';
import { ruledSpellings, type LexiconEntry, type LexiconRule } from '../../../../shared/data/lexicon.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { SearchField } from '../../../kit/controls/fields.tsx';
import { deleteWithUndo } from '../../../kit/controls/deletions.tsx';
import { useCorrectionsTeach } from '../../../kit/data/use-corrections-teach.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card, IconTile, List } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from '../dictionary.module.css';
import { filterTerms, sortTerms } from '../lists.ts';
import { dictionaryFilters } from '../tables.ts';
import type { ChangeLexicon } from '../use-lexicon.ts';
import { DictionaryEntryRow } from './entry-row.tsx';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';

interface TermListProps {
  entries: LexiconEntry[];
  rules: LexiconRule[];
  change: ChangeLexicon;
}

const NO_TERMS = phrase(
  'Nothing here. Fill in “About you” above, add a term, or correct a name in a dictation on Home.',
);
const NO_TERMS_TAUGHT = phrase('Nothing here. Fill in “About you” above, or add a term.');
const NONE_FOUND = phrase('No term matches.');

const Terms = memo(function Terms({ entries, rules, change, without }: TermListProps & { without: string }) {
  const t = useTranslate();
  const ruled = useMemo(() => ruledSpellings(rules), [rules]);
  if (entries.length === 0) {
    return (
      <Card className={styles.nothing}>
        <IconTile icon={BookOpen} size={48} />
        <Muted>{t(without)}</Muted>
      </Card>
    );
  }
  return (
    <FirstRows items={entries}>
      {(shown) => (
        <List>
          {shown.map((entry) => (
            <DictionaryEntryRow
              key={entry.id}
              entry={entry}
              ruled={ruled.has(entry.canonical)}
              onUpdate={(patch) => change(() => dorvane.lexicon.update(entry.id, patch))}
              onDelete={() =>
                deleteWithUndo({
                  id: entry.id,
                  name: entry.canonical,
                  remove: () => dorvane.lexicon.delete(entry.id),
                })
              }
              onAddVariant={(variant) => change(() => dorvane.lexicon.addVariant(entry.id, variant))}
              onBlockVariant={(variant) => change(() => dorvane.lexicon.blockVariant(entry.id, variant))}
            />
          ))}
        </List>
      )}
    </FirstRows>
  );
});

export function TermList({ entries, rules, change }: TermListProps) {
  const t = useTranslate();
  const noTerms = useCorrectionsTeach() ? NO_TERMS : NO_TERMS_TAUGHT;
  const [filter, setFilter] = useState(dictionaryFilters[0]);
  const [search, setSearch] = useState('');
  const sorted = useMemo(() => sortTerms(entries), [entries]);
  // The field shows a keystroke at once, and the rows follow when there is time.
  const wanted = useDeferredValue(search);
  const terms = useMemo(() => filterTerms(sorted, filter, wanted), [sorted, filter, wanted]);
  return (
    <>
      <Row>
        {dictionaryFilters.map((choice) => (
          <Chip key={choice.label} selected={choice === filter} onClick={() => setFilter(choice)}>
            {t(choice.label)}
          </Chip>
        ))}
        <SearchField
          className={styles.search}
          label={t('Search terms')}
          value={search}
          onChange={setSearch}
        />
      </Row>
      <Terms
        entries={terms}
        rules={rules}
        change={change}
        without={entries.length > 0 ? NONE_FOUND : noTerms}
      />
    </>
  );
}
