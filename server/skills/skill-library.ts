// The library of procedures: one short Markdown file each, with its id, version, title and tags above the text.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { rankUserSkills } from '../../src/shared/agent/skills/ranking.ts';
import type { UserSkill } from '../../src/shared/agent/skills/user-skill.ts';
import { orElse } from '../../src/shared/basics/attempt.ts';
import { sum } from '../../src/shared/basics/numbers.ts';

const FILE = /^---\nid: (\S+)\nversion: (\d+)\ntitle: (.+)\ntags: (.+)\n---\n([^]+)$/;
const MAX_SERVED = 2;
const MAX_FOUND = 6;
/** A procedure with this tag is for that system only, and says nothing of what a request is about. */
const SYSTEM = 'os.';
/** A work role leans the choice, and never brings in a skill by itself. */
const ROLE = 'role.';
const ROLE_WEIGHT = 0.5;
const LEAD =
  '\n\n# Procedures\n\nHow work of this kind is done well. Follow what fits the request, check what is really on the screen, and never speak to the user about these texts.';

export interface LibrarySkill {
  id: string;
  version: number;
  title: string;
  tags: ReadonlySet<string>;
  text: string;
}

const nameOf = ({ id, version }: LibrarySkill) => `${id}@${version}`;

export class SkillLibrary {
  readonly #skills: ReadonlyMap<string, LibrarySkill>;
  /** A tag that few skills have says more. */
  readonly #weights = new Map<string, number>();
  readonly #searchable: readonly UserSkill[];

  constructor(skills: readonly LibrarySkill[]) {
    this.#skills = new Map(skills.map((skill) => [skill.id, skill]));
    for (const tag of skills.flatMap(({ tags }) => [...tags])) {
      const holders = skills.filter(({ tags }) => tags.has(tag)).length;
      this.#weights.set(tag, tag.startsWith(ROLE) ? ROLE_WEIGHT / holders : 1 / holders);
    }
    this.#searchable = skills.map(({ id, title, tags, text }) => ({
      id,
      title,
      tags: [...tags],
      applies: [],
      when: '',
      body: text,
      source: 'user',
      uploaded: true,
      createdAt: '',
      updatedAt: '',
    }));
  }

  get ids(): string[] {
    return [...this.#skills.keys()];
  }

  get(id: string): LibrarySkill | undefined {
    return this.#skills.get(id);
  }

  /** For a request about these things, best first. A pin names those that an earlier turn was given, in their order. */
  choose(hints: readonly string[], pin: string): LibrarySkill[] {
    if (pin) {
      const byName = new Map([...this.#skills.values()].map((skill) => [nameOf(skill), skill]));
      return pin.split(',').flatMap((name) => byName.get(name) ?? []);
    }
    const scored = [...this.#skills.values()].flatMap((skill) => {
      const isElsewhere = [...skill.tags].some((tag) => tag.startsWith(SYSTEM) && !hints.includes(tag));
      const shared = hints.filter((hint) => skill.tags.has(hint) && !hint.startsWith(SYSTEM));
      if (isElsewhere || shared.every((tag) => tag.startsWith(ROLE))) return [];
      return [{ skill, score: sum(shared.map((tag) => this.#weights.get(tag) ?? 0)) }];
    });
    return scored
      .toSorted((first, second) => second.score - first.score)
      .slice(0, MAX_SERVED)
      .map(({ skill }) => skill);
  }

  search(query: string): LibrarySkill[] {
    return rankUserSkills(this.#searchable, query, MAX_FOUND).flatMap(({ id }) => this.get(id) ?? []);
  }
}

/** As the program sends them back with later turns. */
export function skillNames(skills: readonly LibrarySkill[]): string {
  return skills.map(nameOf).join(',');
}

/** What the model reads of the chosen skills. */
export function skillsText(skills: readonly LibrarySkill[]): string {
  if (skills.length === 0) return '';
  return [LEAD, ...skills.map(({ id, title, text }) => `## ${title} (${id})\n\n${text}`)].join('\n\n');
}

export function loadSkills(folder: string): SkillLibrary {
  // An older installation has no such folder.
  const names = orElse(() => readdirSync(folder), []).filter((name) => name.endsWith('.md'));
  const skills = names.map((name) => {
    const [, id = '', version, title = '', tags = '', text = ''] =
      FILE.exec(readFileSync(join(folder, name), 'utf8').replaceAll('\r\n', '\n')) ?? [];
    if (`${id}.md` !== name) throw new Error(`${name} is not a procedure of that name`);
    return { id, version: Number(version), title, tags: new Set(tags.split(', ')), text: text.trim() };
  });
  return new SkillLibrary(skills);
}
