// The two steps on which the user dictates for real: a first sentence, and the product's name.
import { useEffect, useRef, useState } from 'react';
import type { PracticeLanding } from '../../../../shared/account/account.ts';
import type { LexiconState } from '../../../../shared/data/lexicon.ts';
import { TAKES_DICTATION } from '../../../../shared/focus/own-field.ts';
import { DictateButton, useDictationHere } from '../../../dictation/bar/dictate-here.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextArea } from '../../../kit/controls/fields.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { SpeechNotice } from '../../../agent/providers/provider-notices.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { MicBlockedBanner } from '../../../shell/frame/mic-blocked-banner.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { hasProductWord, misheardForm, PRODUCT_WORD } from './product-word.ts';
import { SignInFirst } from './sign-in-first.tsx';
import { BoxedRow, StepHeading, Tick, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useMoveOn } from './use-move-on.ts';

/** While `open`, the main process delivers dictations into this window and reports each of them. */
function usePractice(open: boolean) {
  const [text, setText] = useState('');
  const [landing, setLanding] = useState<PracticeLanding>();
  const field = useRef<HTMLTextAreaElement>(null);

  useEffect(() => {
    if (!open) return;
    const tell = (on: boolean) => void dorvane.onboarding.practiceField(on).catch(() => undefined);
    const unsubscribe = dorvane.onboarding.onLanded(setLanding);
    tell(true);
    field.current?.focus();
    return () => {
      unsubscribe();
      tell(false);
    };
  }, [open]);

  return {
    landing,
    field: {
      ref: field,
      value: text,
      onChange: setText,
      hideLabel: true,
      className: styles.practice,
      [TAKES_DICTATION]: true,
    },
  };
}

export function DictationTryStep(props: StepProps) {
  const { texts, gate } = props;
  const { noKeys } = useWhatWorks();
  if (!gate.open) return <SignInFirst gate={gate} why={texts.signInFirst} />;
  return noKeys ? <TryWithButton {...props} /> : <TryWithKey {...props} />;
}

/** Without keys, the page itself listens. */
function TryWithButton({ texts: { dictation: texts }, ...signals }: StepProps) {
  const [text, setText] = useState('');
  const [landed, setLanded] = useState('');
  const dictation = useDictationHere((words) => {
    setText(words);
    setLanded(words);
  });
  useMoveOn('dictation', landed, signals);
  return (
    <>
      <StepHeading title={texts.title} lede={texts.ledeButton} />
      <Row gap={3}>
        <DictateButton dictation={dictation} className={styles.microphone} />
        <Note role="status" tone={dictation.hasFailed ? 'danger' : undefined}>
          {dictation.status}
        </Note>
      </Row>
      <TextArea
        value={text}
        onChange={setText}
        hideLabel
        className={styles.practice}
        label={texts.title}
        placeholder={texts.placeholder}
        rows={4}
      />
      <SpeechNotice />
    </>
  );
}

function TryWithKey({ texts: { dictation: texts }, settings, ...signals }: StepProps) {
  const { landing, field } = usePractice(true);
  useMoveOn('dictation', landing?.delivered && landing, signals);
  return (
    <>
      <StepHeading
        title={texts.title}
        lede={
          <WithKeys
            text={settings.hotkeyMode === 'hold' ? texts.ledeHold : texts.lede}
            chords={{ key: settings.hotkey }}
          />
        }
      />
      <TextArea {...field} label={texts.title} placeholder={texts.placeholder} rows={4} />
      <MicBlockedBanner />
      <SpeechNotice onSetUp={() => field.ref.current?.focus()} />
      {landing && (
        <ol className={styles.stages} aria-live="polite">
          <Stage label={texts.recorded} />
          <Stage label={texts.heard} words={landing.heard} />
          <Stage label={texts.cleaned} words={landing.cleaned} />
          <Stage label={landing.delivered ? texts.delivered : texts.clipboard} reached={landing.delivered} />
        </ol>
      )}
    </>
  );
}

function Stage({ label, words, reached = true }: { label: string; words?: string; reached?: boolean }) {
  const t = useTranslate();
  return (
    <li>
      <Tick on={reached} />
      <span>
        <strong>{label}</strong>
        {words !== undefined && (
          <>
            : <bdi>{t('“{words}”', { words })}</bdi>
          </>
        )}
      </span>
    </li>
  );
}

function productEntry({ entries }: LexiconState) {
  return entries.find(({ canonical }) => canonical.toLowerCase() === PRODUCT_WORD.toLowerCase());
}

async function teachName(misheard: string): Promise<void> {
  const { lexicon } = dorvane;
  const entry = productEntry(await lexicon.snapshot()) ?? productEntry(await lexicon.add(PRODUCT_WORD));
  if (!entry) throw new Error('the name is not in the dictionary');
  await lexicon.addVariant(entry.id, misheard.toLowerCase());
  await lexicon.update(entry.id, { autoFix: true, locked: true });
}

export function SayItStep({ texts: { sayIt: texts, signInFirst }, gate, settings, ...signals }: StepProps) {
  const { landing, field } = usePractice(gate.open);
  const [taught, setTaught] = useState<PracticeLanding>();
  const [replaced, setReplaced] = useState<PracticeLanding>();
  const result = landing === replaced ? '' : landing?.cleaned || landing?.heard || '';
  // An earlier try may still stand in the field, right before the name.
  const right = hasProductWord(field.value) || hasProductWord(result);
  const misheard = right ? '' : misheardForm(result);
  const isTaught = taught !== undefined && taught === landing;
  // Undefined until it is known.
  const teachable = useBridgeData(
    async () => ({
      misheard,
      can: misheard !== '' && (await dorvane.lexicon.canHear(misheard, PRODUCT_WORD)),
    }),
    { key: misheard },
  ).data;
  const canTeach = teachable?.misheard === misheard ? teachable.can : undefined;
  const teach = useAction(async () => {
    await teachName(misheard);
    setTaught(landing);
    // Done, but not over: whoever has taught the name may say it once more.
    signals.onReady();
    // The next try is to land there.
    field.ref.current?.focus();
  });
  useMoveOn('say-it', right, signals);
  if (!gate.open) return <SignInFirst gate={gate} why={signInFirst} />;

  /** What came out is told for as long as it stands there. */
  function change(text: string): void {
    const words = result.trim();
    if (field.value.includes(words) && !text.includes(words)) setReplaced(landing);
    field.onChange(text);
  }

  const wrong = canTeach === false ? texts.again : texts.wrong;
  const misheardReview = isTaught ? texts.taught : misheard ? wrong : texts.notHeard;
  const review = right ? texts.right : misheardReview;
  const teachButton = canTeach && !isTaught && (
    <Button variant="primary" busy={teach.busy} onClick={() => teach.run()}>
      {texts.teach}
    </Button>
  );
  return (
    <>
      <StepHeading
        title={texts.title}
        lede={<WithKeys text={texts.lede} chords={{ key: settings.hotkey }} />}
      />
      <TextArea {...field} onChange={change} label={texts.title} placeholder={texts.placeholder} rows={2} />
      {(right || result) && (
        <BoxedRow title={texts.review} end={right ? <Tick /> : teachButton}>
          <TemplateText text={review} slots={{ text: <Words text={misheard} /> }} />
        </BoxedRow>
      )}
    </>
  );
}
