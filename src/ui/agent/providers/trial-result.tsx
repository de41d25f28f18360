// Says in a sentence what a provider answered to its first call, or what is wrong.
import type { ProviderProblem, ProviderTrial } from '../../../shared/account/model-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { Notice } from '../../kit/status/states.tsx';

const PROBLEMS: Record<ProviderProblem, string> = {
  address: phrase('This is not a web address. It begins with http:// or https://.'),
  unreachable: phrase(
    'Nothing answers at this address. Check it and your connection, and that the provider is running.',
  ),
  'too slow': phrase('It did not answer in time. A smaller model may be faster.'),
  path: phrase('The address seems wrong: something answers there, but no model.'),
  'no key': phrase('This provider wants a key.'),
  key: phrase('The provider refuses the key.'),
  'no model': phrase('Say which model to use, then test again.'),
  model: phrase('The provider has no model of this name.'),
  refused: phrase('The provider answered with an error.'),
  'no answer': phrase('Something answered, but not as a model does. Check the address.'),
};

const ENDS_AS_USUAL = /\/v1\/*$/;

/** `replaces` says whether another provider is set, which stays in use when this one has not answered. */
interface TrialResultProps {
  trial: ProviderTrial;
  /** The one that was tried. */
  address: string;
  /** What an address looks like. */
  example: string;
  replaces: boolean;
}

export function TrialResult({ trial, address, example, replaces }: TrialResultProps) {
  const t = useTranslate();
  if (trial.ok) {
    const { model, seconds } = trial;
    return (
      <Notice tone="success">
        {t('{model} answered in {seconds} s.', { model, seconds: Math.max(seconds, 0.1).toFixed(1) })}
      </Notice>
    );
  }
  const { problem, said } = trial;
  return (
    <Notice tone={problem === 'no model' ? 'neutral' : 'danger'} title={t(PROBLEMS[problem])}>
      {problem === 'path' && !ENDS_AS_USUAL.test(address) && (
        <p>{t('It usually ends in /v1, as in {example}.', { example })}</p>
      )}
      {said && <Words as="q" text={said} />}
      <p>
        {t(replaces ? 'Nothing was changed: what was set before stays in use.' : 'This is not saved yet.')}
      </p>
    </Notice>
  );
}
