// Questions that are answered from one meeting alone.
import { useState } from 'react';
import type { AskCitation, AskTurn } from '../../../../shared/ask/records.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { CompactAskThread } from '../../ask/chats/compact-ask-thread.tsx';
import { meetingAskPresets } from '../../ask/presets.ts';

const BROKE = phrase('Something went wrong reading this meeting. Your question is still here.');

interface MeetingChatProps {
  meetingId: string;
  turns: readonly AskTurn[];
  /** Goes to the meeting that was asked about, also when the page shows another by now. */
  onTurns: (meetingId: string, turns: AskTurn[]) => void;
  onCite: (citation: AskCitation) => void;
}

export function MeetingChat({ meetingId, turns, onTurns, onCite }: MeetingChatProps) {
  const t = useTranslate();
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<Sayable>('');

  async function ask(question: string): Promise<boolean> {
    setBusy(true);
    setError('');
    const reply = await dorvane.meet.chat(meetingId, question).catch(() => null);
    setBusy(false);
    if (reply?.ok) onTurns(meetingId, reply.chat);
    else setError(reply?.message || BROKE);
    return reply?.ok === true;
  }

  return (
    <Section title={t('Ask about this meeting')}>
      <Card>
        <CompactAskThread
          turns={turns}
          busy={busy}
          error={error}
          recipes={meetingAskPresets}
          placeholder={t('Ask anything about this meeting…')}
          emptyHint={phrase('Answers come from this meeting only, and point at the moment they came from.')}
          onAsk={ask}
          onCite={onCite}
          onClear={() =>
            void dorvane.meet.clearChat(meetingId).then(
              (left) => onTurns(meetingId, left),
              () => setError(BROKE),
            )
          }
        />
      </Card>
    </Section>
  );
}
