// The files that the agent's memory of the user is kept in, in the order in which they are listed.

export const MEMORY_CATEGORIES = [
  'profile',
  'business',
  'people',
  'projects',
  'tools',
  'preferences',
  'personal',
] as const;

export type MemoryCategory = (typeof MEMORY_CATEGORIES)[number];

export const CATEGORY_TITLES: Readonly<Record<MemoryCategory, string>> = {
  profile: 'Profile',
  business: 'Business',
  people: 'People',
  projects: 'Projects',
  tools: 'Tools',
  preferences: 'Preferences',
  personal: 'Personal',
};
