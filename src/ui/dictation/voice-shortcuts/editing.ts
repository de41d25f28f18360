// What both editors share: which item is being edited, and saving it with the phrase that is still in its field.
import { useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import type { SaveReply } from '../../../shared/commands/voice-shortcuts.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { phrase } from '../../kit/language/phrase.ts';

const NOT_SAVED = phrase('It could not be saved.');

export interface Editing<Draft> {
  /** Undefined for a new item. */
  id?: string;
  draft: Draft;
  /** The editor's key: a new one makes it start over. */
  round: number;
}

export interface Editor<Draft> {
  editing: Editing<Draft>;
  begin: (draft: Draft, id?: string) => void;
  reset: () => void;
}

export function useEditing<Draft>(emptyDraft: () => Draft): Editor<Draft> {
  const [editing, setEditing] = useState<Editing<Draft>>({ draft: emptyDraft(), round: 0 });
  const begin = (draft: Draft, id?: string) => setEditing(({ round }) => ({ id, draft, round: round + 1 }));
  return { editing, begin, reset: () => begin(emptyDraft()) };
}

/** The same list when the phrase is blank or already in it. */
export function withPhrase(phrases: string[], typed: string): string[] {
  const added = collapseSpaces(typed);
  return added && !phrases.includes(added) ? [...phrases, added] : phrases;
}

export interface DraftForm<Draft> {
  draft: Draft;
  change: (patch: Partial<Draft>) => void;
  pending: string;
  setPending: (text: string) => void;
  hasPhrase: boolean;
  busy: boolean;
  /** In English: show it through `t`. */
  error: Sayable;
  save: () => void;
}

export function useDraftForm<Draft extends { phrases: string[] }, List>(
  initial: Draft,
  store: (draft: Draft) => Promise<SaveReply<List>>,
  onSaved: (reply: List) => void,
): DraftForm<Draft> {
  const [draft, setDraft] = useState(initial);
  const [pending, setPending] = useState('');
  const [error, setError] = useState<Sayable>('');
  const [busy, setBusy] = useState(false);
  const phrases = withPhrase(draft.phrases, pending);

  function save() {
    setBusy(true);
    setError('');
    store({ ...draft, phrases })
      .then((reply) => (reply.ok ? onSaved(reply) : setError(reply.error || NOT_SAVED)))
      .catch((thrown: unknown) => setError(ipcErrorText(thrown, NOT_SAVED)))
      .finally(() => setBusy(false));
  }

  /** The error was about the draft as it was. */
  function change(patch: Partial<Draft>) {
    setError('');
    setDraft((current) => ({ ...current, ...patch }));
  }

  function changePending(text: string) {
    setError('');
    setPending(text);
  }

  return {
    draft,
    change,
    pending,
    setPending: changePending,
    hasPhrase: phrases.length > 0,
    busy,
    error,
    save,
  };
}
