// Gives the agent a typed task, with any files that it needs.
import { Mic } from 'lucide-react';
import {
  useEffect,
  useEffectEvent,
  useState,
  type ClipboardEvent,
  type DragEvent,
  type FormEvent,
} from 'react';
import type { AgentDesk } from '../../../shared/agent/run.ts';
import type { ApprovalLevel } from '../../../shared/agent/safety/approval-levels.ts';
import { ApprovalModeSelect } from '../../agent/agent-page/approval-mode-select.tsx';
import { FileChips, keptFiles, NOT_ATTACHED } from '../../agent/agent-page/attached-files.tsx';
import { isBusy } from '../../agent/agent-page/task-items.ts';
import { DictateButton, useDictationHere } from '../../dictation/bar/dictate-here.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { CopyButton } from '../../kit/controls/copy-button.tsx';
import { IconButton } from '../../kit/controls/button.tsx';
import { SegmentedChoice } from '../../kit/controls/choices.tsx';
import { keptState } from '../../kit/data/kept-state.ts';
import { useAction } from '../../kit/data/use-action.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { usePassingFlag } from '../../kit/data/use-timers.ts';
import { ShortcutKeys } from '../../kit/keys/key-caps.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { TemplateText } from '../../kit/language/template-text.tsx';
import styles from './task-box.module.css';

const MAX_FILES = 12;
const CONFIRMATION_MS = 4000;

const useTaskText = keptState('');
const useTaskFiles = keptFiles(MAX_FILES);
const useDictatedText = keptState('');

function TypeModeHint({ hotkey }: { hotkey: string }) {
  const t = useTranslate();
  const isHeld = useSettings().settings.hotkeyMode === 'hold';
  return (
    <p className={styles.hint}>
      <TemplateText
        text={t(
          isHeld
            ? 'Type mode runs wherever your cursor is. Hold {keys} in any app and Dorvane writes what you say.'
            : 'Type mode runs wherever your cursor is. Press {keys} in any app and Dorvane writes what you say.',
        )}
        slots={{ keys: <ShortcutKeys combo={hotkey} /> }}
      />
    </p>
  );
}

/** Without keys, or without one that is set, words land nowhere else. */
function TypeHere() {
  const t = useTranslate();
  const [text, changeText] = useDictatedText();
  const dictation = useDictationHere((words) => changeText((before) => `${before} ${words}`.trim()));
  const placeholder = t('Press the microphone and talk. Your words appear here.');
  return (
    <>
      <textarea
        className={styles.field}
        rows={1}
        dir={text ? 'auto' : undefined}
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        onChange={({ target }) => changeText(() => target.value)}
      />
      {text && <CopyButton text={text} />}
      <DictateButton dictation={dictation} className={styles.microphone} />
      {dictation.status && (
        <p role="status" className={styles.hint} data-tone={dictation.hasFailed ? 'danger' : undefined}>
          {dictation.status}
        </p>
      )}
    </>
  );
}

/** Whoever has turned the agent off is not asked above to set it up, but finds here why it does nothing. */
function WhyNothingHappens() {
  const t = useTranslate();
  const { agentOffWithoutHelper } = useSettings().settings;
  const { agentWorks, language } = useWhatWorks();
  if (!agentOffWithoutHelper || agentWorks) return null;
  return language.isSet ? (
    <p>
      {t('Your browser is not connected')} · <a href="#/integrations">{t('Connect it')}</a>
    </p>
  ) : (
    <p>
      {t('The agent needs a language model')} · <a href="#/settings/agent">{t('Set it up')}</a>
    </p>
  );
}

export function HomeTaskBox({ hotkey }: { hotkey: string }) {
  const t = useTranslate();
  const [mode, setMode] = useState<'type' | 'do'>('do');
  const [text, changeText] = useTaskText();
  const [approval, setApproval] = useState<ApprovalLevel | null>(null);
  const [isDropTarget, setDropTarget] = useState(false);
  const [justStarted, setJustStarted] = usePassingFlag(CONFIRMATION_MS);
  const followDesk = useEffectEvent(({ runs }: AgentDesk) => {
    if (!runs.some(isBusy)) setJustStarted(false);
  });
  useEffect(() => dorvane.agent.onDesk((desk: AgentDesk) => followDesk(desk)), []);
  const files = useTaskFiles();
  const { noKeys, agentWorks } = useWhatWorks();
  const listen = useAction(() => dorvane.agent.listen());
  const start = useAction(async (words: string) => {
    await dorvane.agent.start(await dorvane.agent.withFiles(words, files.paths), approval);
    changeText(() => '');
    files.change(() => []);
    setJustStarted(true);
  });

  function submit(event: FormEvent) {
    event.preventDefault();
    if (mode === 'do' && text.trim() && !start.busy) start.run(text.trim());
  }

  function offerDrop(event: DragEvent) {
    if (mode !== 'do' || !event.dataTransfer.types.includes('Files')) return;
    event.preventDefault();
    setDropTarget(true);
  }

  function takeFiles(event: DragEvent | ClipboardEvent, given: FileList) {
    setDropTarget(false);
    if (mode !== 'do' || given.length === 0) return;
    event.preventDefault();
    files.attach(given);
  }

  const placeholder = t('Tell Dorvane what to do, like “check Search Console for pages that dropped”');
  const error = files.hasFailed ? NOT_ATTACHED : start.error;
  return (
    <form
      className={styles.box}
      data-tour="home-say"
      data-drop={isDropTarget || undefined}
      onSubmit={submit}
      onDragOver={offerDrop}
      onDragLeave={() => setDropTarget(false)}
      onDrop={(event) => takeFiles(event, event.dataTransfer.files)}
    >
      <div className={styles.row}>
        <SegmentedChoice
          label={t('What your words do')}
          value={mode}
          onChange={setMode}
          options={[
            { value: 'type', label: 'Type' },
            { value: 'do', label: 'Do' },
          ]}
        />
        {mode === 'type' ? (
          noKeys || !hotkey ? (
            <TypeHere />
          ) : (
            <TypeModeHint hotkey={hotkey} />
          )
        ) : (
          <div className={styles.ask}>
            <input
              className={styles.field}
              dir={text ? 'auto' : undefined}
              aria-label={placeholder}
              placeholder={placeholder}
              value={text}
              onChange={({ target }) => changeText(() => target.value)}
              onPaste={(event) => takeFiles(event, event.clipboardData.files)}
            />
            {!noKeys && (
              <IconButton
                label={t('Say it instead')}
                className={styles.microphone}
                onClick={() => listen.run()}
              >
                <Mic size={19} aria-hidden />
              </IconButton>
            )}
          </div>
        )}
      </div>
      {mode === 'do' && (
        <div className={styles.under}>
          <ApprovalModeSelect value={approval} onChange={setApproval} />
          <WhyNothingHappens />
          <FileChips files={files} className={styles.files} />
          {error && (
            <p role="alert" data-tone="danger">
              {t(error)}
            </p>
          )}
          {justStarted && (
            <p role="status" data-tone="success">
              {agentWorks && !noKeys ? (
                t('On it. Follow it on the agent card.')
              ) : (
                // There is no card to watch, or nothing goes on.
                <>
                  {agentWorks && t('On it.')} <a href="#/agent">{t('Follow it on the Agent page')}</a>
                </>
              )}
            </p>
          )}
        </div>
      )}
    </form>
  );
}
