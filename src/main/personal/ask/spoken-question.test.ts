// Spoken questions over the real local API.
import { expect, onTestFinished, test } from 'vitest';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { said } from '../../../shared/language/said.ts';
import { setSettings } from '../../core/store/settings.ts';
import { registerAsk } from './register.ts';

const api = useLocalApi();

test('reads a spoken question, tries once more, and keeps a voice here that is to stay here', async () => {
  onTestFinished(registerAsk());
  const { speech } = api().provider;
  const { meet } = api().host.openPage();
  const audio = new Uint8Array(4000).fill(7);
  // By its model, since a question that is slow to be answered is sent twice.
  let first: string | undefined;
  speech.always(({ model }) => {
    first ??= model;
    return model === first ? { status: 400, text: 'unreadable' } : ' What did Lina say? ';
  });
  expect(await meet.dictateQuestion(audio, '')).toEqual({ ok: true, text: 'What did Lina say?' });
  expect(await meet.dictateQuestion(new Uint8Array(), 'audio/webm')).toEqual({ ok: true, text: '' });

  const asked = speech.calls.length;
  setSettings({ transcription: 'local' });
  expect(await meet.dictateQuestion(audio, 'audio/webm')).toEqual({
    ok: false,
    text: '',
    reason: said('speech-to-text is not set up'),
  });
  expect(speech.calls).toHaveLength(asked);
});
