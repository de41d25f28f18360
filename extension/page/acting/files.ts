// Handing files to a page, and seeing which it holds.
import { FIT, lookFor, messageBoxAmong, type Target, visibleControls } from '../elements/controls.ts';
import { BUTTON, isShown, selectAll } from '../elements/dom.ts';
import { nameOf } from '../elements/naming.ts';
import { announceChange } from './typing.ts';

const FILE_FIELD = 'input[type=file]:enabled';
/** A preview is a picture made in the page, or something with a button that takes the file off again. */
const PREVIEW = 'img[src^="blob:"], [aria-label^="remove" i]';
const FILE_NAME = /^(?:remove (?:attachment|file)?:? ?)?(.+\.[a-z][a-z\d]{1,4})$/i;

export interface AttachedFile {
  name: string;
  bytes: number;
  from: 'input' | 'preview';
}

export interface FileKind {
  name: string;
  type: string;
}

export interface Attachment {
  attached: string[];
  dropped: boolean;
  into: string;
  nowHolding?: number;
}

function fileFields(root: ParentNode = document): HTMLInputElement[] {
  return selectAll(FILE_FIELD, root).filter((field) => field instanceof HTMLInputElement);
}

function accepts(field: HTMLInputElement, { name, type }: FileKind): boolean {
  const rules = field.accept
    .toLowerCase()
    .split(/[\s,]+/)
    .filter(Boolean);
  const allows = (rule: string) =>
    rule.startsWith('.') ? name.toLowerCase().endsWith(rule) : type.startsWith(rule.replace(/\*.*/, ''));
  return rules.length === 0 || rules.some(allows);
}

function fieldFor(files: readonly FileKind[]): HTMLInputElement | undefined {
  return fileFields().find((field) => files.every((file) => accepts(field, file)));
}

export function fitForFiles(files: FileKind[]): number {
  return fieldFor(files) ? FIT.exactly : FIT.none;
}

export function attachedFiles(): AttachedFile[] {
  const staged = fileFields()
    .flatMap((field) => Array.from(field.files ?? []))
    .map(({ name, size }): AttachedFile => ({ name, bytes: size, from: 'input' }));
  const previews = new Set(
    selectAll(PREVIEW)
      .filter(isShown)
      .map((shown) => FILE_NAME.exec(nameOf(shown))?.[1]),
  );
  for (const { name } of staged) previews.delete(name);
  return [
    ...staged,
    ...[...previews].flatMap((name): AttachedFile[] => (name ? [{ name, bytes: 0, from: 'preview' }] : [])),
  ];
}

function transferOf(files: readonly File[]): DataTransfer {
  const transfer = new DataTransfer();
  for (const file of files) transfer.items.add(file);
  return transfer;
}

function stage(field: HTMLInputElement, files: readonly File[]): Attachment {
  const into = nameOf(field);
  const unwanted = files.find((file) => !accepts(field, file));
  if (unwanted) throw new Error(`"${into}" accepts only ${field.accept}, not "${unwanted.name}"`);
  const taken = field.multiple ? files : files.slice(0, 1);
  const held = field.multiple ? Array.from(field.files ?? []) : [];
  field.files = transferOf([
    ...held.filter(({ name }) => !taken.some((file) => file.name === name)),
    ...taken,
  ]).files;
  announceChange(field);
  return { attached: taken.map(({ name }) => name), dropped: false, into, nowHolding: field.files.length };
}

function drop(onto: Element, files: readonly File[]): Attachment {
  const dataTransfer = transferOf(files);
  for (const type of ['dragenter', 'dragover', 'drop']) {
    onto.dispatchEvent(
      new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true, composed: true }),
    );
  }
  return {
    attached: files.map(({ name }) => name),
    dropped: true,
    into: onto === document.body ? '' : nameOf(onto),
  };
}

function fieldBehind(element: Element): HTMLInputElement | undefined {
  const control = element.closest('label')?.control ?? element;
  return control instanceof HTMLInputElement && control.matches(FILE_FIELD)
    ? control
    : fileFields(element)[0];
}

export function attach({
  target,
  files,
}: {
  target: Target;
  files: (FileKind & { base64: string })[];
}): Attachment {
  const decoded = files.map(({ name, type, base64 }) => new File([bytesOf(base64)], name, { type }));
  const named = lookFor(target);
  // An attach button usually works a hidden field that lies somewhere else.
  const isDropZone = named && !named.matches(BUTTON);
  const field = (named && fieldBehind(named)) ?? (isDropZone ? undefined : fieldFor(decoded));
  return field
    ? stage(field, decoded)
    : drop(named ?? messageBoxAmong(visibleControls()) ?? document.body, decoded);
}

function bytesOf(base64: string): Uint8Array<ArrayBuffer> {
  const binary = atob(base64);
  const bytes = new Uint8Array(binary.length);
  for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index);
  return bytes;
}
