// Says in a sentence what a provider answered to its first call, or what is wrong.
import type { ProviderKind, ProviderProblem, ProviderTrial } from '../../../shared/account/model-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Notice } from '../../kit/status/states.tsx';

const PROBLEMS: Record<ProviderProblem, string> = {
  address: phrase('This is not a web address. It begins with http:// or https://.'),
  unreachable: phrase('Nothing answers at this address. Check it, and that the provider is running.'),
  'too slow': phrase('It did not answer in time. A smaller model may be faster.'),
  path: phrase('Something answers there, but it is not a model. Most addresses end in /v1.'),
  key: phrase('The provider refuses the key.'),
  'no model': phrase('It needs the name of a model.'),
  model: phrase('The provider has no model of this name.'),
  refused: phrase('The provider refused the call.'),
  'no answer': phrase('Something answered, but not as a model does. Check the address.'),
};

const ANSWERED: Record<ProviderKind, string> = {
  language: phrase('{model} answered in {seconds} s. The agent can use it now.'),
  speech: phrase('{model} answered in {seconds} s.'),
};

export function TrialResult({ kind, trial }: { kind: ProviderKind; trial: ProviderTrial }) {
  const t = useTranslate();
  if (trial.ok) {
    const { model, seconds } = trial;
    return <Notice tone="success">{t(ANSWERED[kind], { model, seconds: seconds.toFixed(1) })}</Notice>;
  }
  return (
    <Notice tone="danger" title={t(PROBLEMS[trial.problem])}>
      {trial.said && <q dir="auto">{trial.said}</q>}
    </Notice>
  );
}
