// What is said above the box of the last thing that was asked.
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { ActionResultLine } from './actions/action-result-line.tsx';
import type { AskChatState } from './use-ask-chat.ts';

export function AskNotes({ state, onAsk }: { state: AskChatState; onAsk: (question: string) => void }) {
  const t = useTranslate();
  const { note, setNote, pending, text, setText } = state;
  if (!note) return null;
  const dismiss = () => setNote(null);
  if (note.kind === 'result') return <ActionResultLine result={note.result} onDismiss={dismiss} />;

  const question = note.kind === 'problem' ? note.question : null;
  /** What was typed meanwhile stays in the box. */
  function retry(): void {
    if (!question) return;
    onAsk(question);
    if (text.trim() !== question.trim()) setText(text);
  }
  const actions = (
    <>
      {question && (
        <Button size="sm" disabled={pending !== null} onClick={retry}>
          {t('Try again')}
        </Button>
      )}
      <Button size="sm" variant="ghost" onClick={dismiss}>
        {t('Dismiss')}
      </Button>
    </>
  );
  return note.kind === 'problem' ? (
    <Notice tone="danger" action={actions}>
      {t(note.message)}
    </Notice>
  ) : (
    <Notice action={actions}>{t('Stopped. Your question is back in the box.')}</Notice>
  );
}
