// What is said of a provider that is set and cannot be used.
import type { ProviderKind, ProviderTrouble } from '../../../shared/account/model-settings.ts';
import { phrase } from '../../kit/language/phrase.ts';

export const TROUBLES: Record<ProviderKind, Record<ProviderTrouble, string>> = {
  language: {
    silent: phrase('The language model does not answer'),
    key: phrase('The provider of the language model refuses the key'),
    'no model': phrase('The provider needs the name of a language model'),
  },
  speech: {
    silent: phrase('The speech provider does not answer'),
    key: phrase('The speech provider refuses the key'),
    'no model': phrase('The speech provider needs the name of a model'),
  },
};
