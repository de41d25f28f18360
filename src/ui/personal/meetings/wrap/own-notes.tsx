// The user's own notes on a meeting. They are saved when the box is left.
import { useState } from 'react';
import { dorvane } from '../../../kit/bridge.ts';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import type { WrapSectionProps } from './section-props.ts';

export function OwnNotesSection({ wrap: { meetingId, thoughts = '' }, onWrap, onFlash }: WrapSectionProps) {
  const t = useTranslate();
  const [text, setText] = useState(thoughts);
  const [known, setKnown] = useState(thoughts);
  if (thoughts !== known) {
    const added = thoughts.startsWith(known) ? thoughts.slice(known.length) : '';
    setKnown(thoughts);
    // A line that was dictated meanwhile joins what is still being typed.
    setText(text === known || text === thoughts ? thoughts : text + added);
  }

  async function save(): Promise<void> {
    if (text === thoughts) return;
    try {
      const changed = await dorvane.meet.setThoughts(meetingId, text);
      if (changed) onWrap(changed);
      onFlash(phrase('Saved'));
    } catch {
      onFlash(phrase('Your notes could not be saved'));
    }
  }

  return (
    <Stack>
      <Muted>
        {t(
          'Your own notes, in your words. The summary treats them as what mattered to you — rewrite it from the Summary tab after adding to them.',
        )}
      </Muted>
      <TextArea
        label={t('My thoughts')}
        hideLabel
        rows={10}
        placeholder={t('Nothing written yet.')}
        value={text}
        onChange={setText}
        onBlur={() => void save()}
      />
    </Stack>
  );
}
