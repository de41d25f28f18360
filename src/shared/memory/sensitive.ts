// What is kept only when the user says it themselves, or confirms it.

const SENSITIVE_LABELS = {
  health: 'Health',
  finances: 'Finances',
  religion: 'Religion',
  sexuality: 'Sexuality',
  politics: 'Politics',
  legal: 'Legal matters',
  location: 'Precise location',
  identity: 'Identity numbers',
} as const;

export type SensitiveCategory = keyof typeof SENSITIVE_LABELS;

export function isSensitiveCategory(value: unknown): value is SensitiveCategory {
  return typeof value === 'string' && Object.hasOwn(SENSITIVE_LABELS, value);
}
