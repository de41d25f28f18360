// The kinds of application that each have a writing style of their own. The titles are never translated.

export const styleAppKinds = [
  { kind: 'personal', title: 'Messaging' },
  { kind: 'work', title: 'Editors, terminals and notes' },
  { kind: 'email', title: 'Email' },
  { kind: 'other', title: 'Everywhere else' },
] as const;
