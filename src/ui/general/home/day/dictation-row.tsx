// A dictation, which can be copied or corrected. A correction teaches the dictionary.
import { Check, Copy, Pencil, Sparkles } from 'lucide-react';
import { useRef, useState, type KeyboardEvent } from 'react';
import type { AppContext, TranscriptEntry } from '../../../../shared/data/transcript.ts';
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { copyText } from '../../../kit/controls/copy-button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import styles from './day.module.css';
import { EntryRow } from './entry-row.tsx';

const COPIED_MS = 1400;

function badgeOf({ action, correctedText, tag, untyped }: TranscriptEntry): string {
  // An action may also have followed words that were typed.
  if ((action && !correctedText) || tag === 'command-mode' || tag === 'command-failed')
    return phrase('Command');
  if (tag === 'kept') return phrase('Kept');
  if (tag === 'noted') return phrase('Note');
  if (tag === 'given-up') return phrase('Not heard');
  return untyped ? phrase('Dictated') : phrase('Typed');
}

const APP_KINDS: Partial<Record<AppContext | '', string>> = {
  personal: phrase('personal'),
  work: phrase('work'),
  email: phrase('email'),
  // It is not known what kind of program it was.
  other: '',
};

function metaLine(entry: TranscriptEntry, t: Translate): string {
  const { correctedText, appContext, fixes = [] } = entry;
  // Of the text that stands here, which may have been corrected since. A full stop alone is no word.
  const wordCount = hasLetterOrDigit(correctedText) ? splitWords(correctedText).length : 0;
  const fixed = fixes.map(({ from, to }) => t('{from} to {to}', { from, to })).join(t(', '));
  const words = wordCount === 0 ? '' : wordCount === 1 ? t('1 word') : t('{n} words', { n: wordCount });
  return [words, t(APP_KINDS[appContext] ?? appContext), fixed && t('fixed {words}', { words: fixed })]
    .filter(Boolean)
    .join(' · ');
}

function CopyTranscript({ text }: { text: string }) {
  const t = useTranslate();
  const [isCopied, setCopied] = useState(false);
  useSignalAfter(isCopied, COPIED_MS, () => setCopied(false));
  return (
    <IconButton
      quiet
      label={t('Copy transcript')}
      title={t(isCopied ? 'Copied' : 'Copy this')}
      onClick={() => void copyText(text).then(setCopied)}
    >
      {isCopied ? <Check size={14} className={styles.copied} aria-hidden /> : <Copy size={14} aria-hidden />}
    </IconButton>
  );
}

interface DictationRowProps {
  at: number;
  entry: TranscriptEntry;
  /** Whether a correction is learned. */
  teaches: boolean;
  onEdited: (id: string, text: string) => void;
}

export function HomeDictationRow({ at, entry, teaches, onEdited }: DictationRowProps) {
  const t = useTranslate();
  const editButton = useRef<HTMLButtonElement>(null);
  const isAbandoned = useRef(false);
  const [draft, setDraft] = useState<string | null>(null);
  /** Shown in place of the entry's text while it is on its way. */
  const [saving, setSaving] = useState<string | null>(null);
  const [learned, setLearned] = useState<string[]>([]);
  const [hasFailed, setFailed] = useState(false);
  // A spoken command types nothing.
  const savedText = saving ?? (entry.correctedText || entry.rawText);

  async function leave(text: string) {
    setDraft(null);
    setFailed(false);
    if (isAbandoned.current || !text || text === savedText.trim()) return;
    setSaving(text);
    try {
      setLearned((await dorvane.lexicon.learnFromEdit(entry.id, text)).learned);
      onEdited(entry.id, text);
    } catch {
      setDraft(text);
      setFailed(true);
    } finally {
      setSaving(null);
    }
  }

  function edit() {
    isAbandoned.current = false;
    setDraft(savedText);
  }

  function leaveByKey(event: KeyboardEvent) {
    isAbandoned.current = event.key === 'Escape';
    const isSubmit = event.key === 'Enter' && (event.ctrlKey || event.metaKey);
    if (!isAbandoned.current && !isSubmit) return;
    event.preventDefault();
    editButton.current?.focus();
  }

  return (
    <EntryRow at={at} kind="typed" label={badgeOf(entry)}>
      <div className={styles.line}>
        {draft === null ? (
          <Words as="p" className={styles.words} text={savedText} />
        ) : (
          <TextArea
            autoFocus
            hideLabel
            rows={2}
            className={styles.editor}
            label={t('Edit transcript')}
            error={hasFailed ? t("That didn't work. Try again.") : null}
            value={draft}
            onChange={setDraft}
            onKeyDown={leaveByKey}
            onBlur={() => void leave(draft.trim())}
          />
        )}
        <span className={styles.tools}>
          <CopyTranscript text={savedText} />
          {!entry.action && (
            <IconButton
              ref={editButton}
              quiet
              label={t('Edit transcript')}
              title={t(teaches ? 'Fix this — the dictionary will remember' : 'Edit transcript')}
              onClick={edit}
            >
              <Pencil size={14} aria-hidden />
            </IconButton>
          )}
        </span>
      </div>
      <p className={styles.meta}>{metaLine(entry, t)}</p>
      {entry.tag === 'kept' && (
        <p className={styles.meta}>
          {entry.needsRecogniser
            ? t('Kept safe until speech-to-text is ready.')
            : t('Kept safe. It is tried again by itself, and then typed or copied.')}
        </p>
      )}
      {entry.tag === 'given-up' && (
        <p className={styles.meta}>
          {t('No words could be made of this recording.')}{' '}
          <a href="#/settings/voice-and-languages">{t('Speech provider')}</a>
        </p>
      )}
      {entry.tag === 'recovered' && (
        <p className={styles.meta}>{t('Kept at first, and written down later.')}</p>
      )}
      {entry.tag === 'noted' && <p className={styles.meta}>{t('Saved among your notes.')}</p>}
      {learned.length > 0 && (
        <p role="status" className={styles.learned}>
          <Sparkles size={13} aria-hidden />
          {` ${t('learned {words}', { words: learned.join(t(', ')) })}`}
        </p>
      )}
    </EntryRow>
  );
}
