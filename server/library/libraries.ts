// The term libraries that the local API serves, on top of the program's built-in one. Raise `version` with every change.
// A mishearing rewrites every transcript, so list only heard forms that mean nothing else.

interface TermLibrary {
  version: number;
  add: { term: string; tier: 'core' | 'tools' | 'wider'; prompt?: 'always' }[];
  mishearings: Record<string, string>;
}

const ENGLISH: TermLibrary = {
  version: 1,
  add: [
    { term: 'PowerShell', tier: 'wider' },
    { term: 'GraphQL', tier: 'wider' },
    { term: 'OneDrive', tier: 'wider' },
    { term: 'SharePoint', tier: 'wider' },
  ],
  mishearings: { 'graph ql': 'GraphQL', kubernetis: 'Kubernetes' },
};

/** Names of products, which a recogniser writes in Arabic letters inside an Arabic sentence. */
const ARABIC: TermLibrary = {
  version: 1,
  add: [
    { term: 'Dorvane', tier: 'core', prompt: 'always' },
    { term: 'GitHub', tier: 'tools', prompt: 'always' },
    { term: 'ChatGPT', tier: 'tools', prompt: 'always' },
  ],
  mishearings: {
    دورفين: 'Dorvane',
    'جيت هاب': 'GitHub',
    'شات جي بي تي': 'ChatGPT',
    'جافا سكريبت': 'JavaScript',
    'تايب سكريبت': 'TypeScript',
  },
};

export const LIBRARIES: ReadonlyMap<string, TermLibrary> = new Map([
  ['en', ENGLISH],
  ['ar', ARABIC],
]);
