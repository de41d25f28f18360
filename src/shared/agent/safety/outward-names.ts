// Words in the name of a button or a link that acts on others, spends money or cannot be taken back.

export const OUTWARD_NAMES = [
  'publish|send|submit|post|delete|remove|buy|pay|purchase|checkout|order|confirm|subscribe|unsubscribe',
  'transfer|withdraw|deploy|merge|archive|share',
].join('|');
