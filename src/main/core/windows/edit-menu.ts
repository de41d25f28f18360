// The right-click menu of a page: cut, copy, paste and select all.
import { platform } from '../../../platform/current.ts';
import type { MenuItem } from '../../../platform/menus.ts';
import type { AppWindow, ContextMenuRequest } from '../../../platform/windows.ts';

const WORDS = {
  en: { cut: 'Cut', copy: 'Copy', paste: 'Paste', selectAll: 'Select all' },
  ar: { cut: 'قص', copy: 'نسخ', paste: 'لصق', selectAll: 'تحديد الكل' },
};

function editMenuItems(request: ContextMenuRequest, language: string | undefined): MenuItem[] {
  const words = WORDS[language === 'ar' ? 'ar' : 'en'];
  const item = (role: keyof typeof words, enabled: boolean): MenuItem => ({
    role,
    label: words[role],
    enabled,
  });
  if (!request.isEditable) return request.selectionText.trim() ? [item('copy', true)] : [];
  return [
    item('cut', request.canCut),
    item('copy', request.canCopy),
    item('paste', request.canPaste),
    item('selectAll', request.canSelectAll),
  ];
}

export function attachEditMenu(target: AppWindow, language: () => string | undefined): void {
  target.on('context-menu', (request) => {
    const items = editMenuItems(request, language());
    if (items.length > 0 && !target.isClosed()) void platform().menus.popup(items, target);
  });
}
