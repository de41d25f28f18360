// The agent's memory as its pages list it.

export interface MemoryFactView {
  id: string;
  text: string;
  /** Its category, and the title of its section. */
  tags: string[];
  /** Both are the day of its last change. */
  createdAt: string;
  updatedAt: string;
  hits: number;
  /** The id of the section that holds it. */
  section: string;
  /** "personal" or a business's id; absent when all lives share it. */
  life?: string;
  /** The agent learned it by itself. */
  source?: 'learned';
}

export interface LifeView {
  /** "personal", a business's id, or "shared". */
  id: string;
  name: string;
  /** How many memory sections are filed under it. */
  sections: number;
}
