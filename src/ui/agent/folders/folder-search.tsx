// Tries a question on one folder, and shows what the agent would be given to answer it.
import { useState } from 'react';
import { isFailedResult } from '../../../shared/basics/failures.ts';
import type { FolderSearchResult, FolderSnippet } from '../../../shared/folders/folder.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { SearchField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './folders.module.css';
import { partLabel, reasonText } from './labels.ts';

type OpenPart = (id: string, part: number) => void;

function Snippet({ snippet, onOpen }: { snippet: FolderSnippet; onOpen: OpenPart }) {
  const t = useTranslate();
  const { id, part, cite, title, label, via, text } = snippet;
  return (
    <button type="button" className={styles.snippet} onClick={() => onOpen(id, part)}>
      <b>
        <Words text={cite} /> <Words text={title} />, {partLabel(label, t)}
        {via === 'ocr' && (
          <>
            {' · '}
            <i>{t('read from a scan')}</i>
          </>
        )}
      </b>
      <Words as="span" text={text} />
    </button>
  );
}

function Answer({ answer, onOpen }: { answer: FolderSearchResult; onOpen: OpenPart }) {
  const t = useTranslate();
  const { snippets, grounding } = answer;
  if (grounding.level === 'none')
    return (
      <Notice title={t("The documents don't support that.")}>
        {t('Nothing in this folder answers it, so the agent will say so rather than guess.')}
      </Notice>
    );
  const missing = grounding.missing.join(t(', '));
  return (
    <>
      {grounding.level === 'partial' && missing && (
        <p className={styles.partly}>
          {t('Partly covered. Nothing here mentions: {words}', { words: missing })}
        </p>
      )}
      {snippets.map((snippet) => (
        <Snippet key={`${snippet.cite} ${snippet.text}`} snippet={snippet} onOpen={onOpen} />
      ))}
    </>
  );
}

interface FolderSearchProps {
  folder: string;
  /** It has no items. */
  disabled: boolean;
  onOpen: OpenPart;
}

export function FolderSearch({ folder, disabled, onOpen }: FolderSearchProps) {
  const t = useTranslate();
  const [query, setQuery] = useState('');
  const [answer, setAnswer] = useState<FolderSearchResult>();
  const search = useAction(async () => {
    setAnswer(undefined); // the one before must not pass for an answer to this question
    const found = await dorvane.knowledge.search(query.trim(), folder);
    setAnswer(isFailedResult(found) ? undefined : found);
    return isFailedResult(found) ? found : undefined;
  });

  function change(next: string): void {
    setQuery(next);
    if (!next) setAnswer(undefined);
  }

  return (
    <section className={styles.search}>
      <form
        onSubmit={(event) => {
          event.preventDefault();
          if (query.trim() && !search.busy) search.run();
        }}
      >
        <SearchField
          label={
            disabled
              ? t('Add files to search this folder')
              : t('Search this folder — a clause, a figure, a name')
          }
          value={query}
          onChange={change}
          disabled={disabled}
        />
        {query && <Button onClick={() => change('')}>{t('Clear')}</Button>}
        <Button type="submit" disabled={disabled || !query.trim()} busy={search.busy}>
          {t('Search')}
        </Button>
      </form>
      {search.error && <Notice tone="danger">{reasonText(search.error, t)}</Notice>}
      <div aria-live="polite" className={styles.answer}>
        {answer && <Answer answer={answer} onOpen={onOpen} />}
      </div>
    </section>
  );
}
