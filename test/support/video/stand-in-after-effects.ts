// Plays After Effects for the script that builds an edit: it has the members that the script may use, and no others.
import { writeFileSync } from 'node:fs';
import { createContext, runInContext } from 'node:vm';

export interface AfterEffectsOptions {
  /** "Allow Scripts to Write Files and Access Network" is on. */
  canWrite?: boolean;
  /** Files that it cannot import. */
  refuses?: (path: string) => boolean;
  templates?: string[];
  /** A project is open already. */
  isOpen?: boolean;
}

interface BuiltLayer {
  source: string;
  startTime: number;
  inPoint: number;
  outPoint: number;
  name: string;
  values: Record<string, unknown>;
}

export interface BuiltProject {
  comp: unknown[];
  /** From the top down. */
  layers: BuiltLayer[];
  saved: string[];
  rendered: string[];
  conformed: number[];
  undoGroups: number;
  /** What the script asked for, and After Effects does not have. */
  unknown: string[];
}

export function playAfterEffects(
  script: string,
  {
    canWrite = true,
    refuses = () => false,
    templates = ['Lossless', 'H.264 - Match Source'],
    isOpen = true,
  }: AfterEffectsOptions = {},
): BuiltProject {
  const built: BuiltProject = {
    comp: [],
    layers: [],
    saved: [],
    rendered: [],
    conformed: [],
    undoGroups: 0,
    unknown: [],
  };

  const only = <Members extends object>(members: Members): Members => {
    const check = (key: string | symbol) => {
      if (typeof key === 'string' && !(key in members)) built.unknown.push(key);
      return true;
    };
    return new Proxy(members, {
      get: (target, key) => check(key) && Reflect.get(target, key),
      set: (target, key, value) => check(key) && Reflect.set(target, key, value),
    });
  };

  function addLayer(source: string, more: object = {}) {
    const layer: BuiltLayer = { source, startTime: 0, inPoint: 0, outPoint: 0, name: '', values: {} };
    built.layers.unshift(layer);
    const property = (name: string) =>
      only({
        property,
        value: only({
          fontSize: 0,
          fillColor: [],
          applyStroke: false,
          strokeColor: [],
          strokeWidth: 0,
          strokeOverFill: true,
          justification: 0,
        }),
        setValue: (value: unknown) => void (layer.values[name] = value),
      });
    const moveToEnd = () => void built.layers.push(...built.layers.splice(built.layers.indexOf(layer), 1));
    return only(Object.assign(layer, { property, moveToEnd }, more));
  }

  class File {
    encoding = '';
    #text = '';
    readonly path: string;
    constructor(path: string) {
      this.path = path;
    }
    open = () => canWrite;
    write = (text: string) => {
      if (!canWrite) throw new Error('not allowed');
      this.#text += text;
    };
    close = () => writeFileSync(this.path, this.#text);
  }

  const output = only({
    templates,
    file: new File(''),
    applyTemplate: (name: string) => void built.rendered.push(name),
  });
  const project = only({
    items: only({
      addComp: (...facts: unknown[]) => {
        built.comp = facts;
        const add = ({ path }: { path: string }) => addLayer(path);
        return only({ layers: only({ add, addText: (text: string) => addLayer(text) }) });
      },
    }),
    importFile: ({ file, sequence }: { file: File; sequence: boolean }) => {
      if (refuses(file.path)) throw new Error(`cannot import ${file.path}`);
      const mainSource = only({
        set conformFrameRate(rate: number) {
          built.conformed.push(rate);
        },
      });
      return only({ path: file.path, sequence, mainSource });
    },
    save: ({ path }: File) => {
      writeFileSync(path, 'a project');
      built.saved.push(path);
    },
    renderQueue: only({
      items: only({ add: () => only({ outputModule: () => output }) }),
      render: () => void built.rendered.push(output.file.path),
    }),
  });
  const app = only({
    beginUndoGroup: () => (built.undoGroups += 1),
    endUndoGroup: () => (built.undoGroups -= 1),
    project: isOpen ? project : null,
    newProject: () => project,
  });
  class ImportOptions {
    sequence = false;
    readonly file: File;
    constructor(file: File) {
      this.file = file;
    }
  }
  const ParagraphJustification = only({ CENTER_JUSTIFY: 7415 });
  runInContext(script, createContext({ app, File, ImportOptions, ParagraphJustification }));
  return built;
}
