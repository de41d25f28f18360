// The short fixed lines of the chat, in English and Arabic.
const LINES = {
  fileTooBig: [
    'That file is over 20 MB, which is more than I can take here.',
    'هذا الملف أكبر من 20 ميجابايت، وهو أكبر مما أستطيع استلامه هنا.',
  ],
  fileType: [
    "I don't take programs, scripts or disk images, so I left that file where it was.",
    'لا أستلم البرامج ولا السكربتات ولا صور الأقراص، لذلك تركت هذا الملف مكانه.',
  ],
  fileFailed: [
    "I couldn't get that file onto your computer. Please send it again.",
    'تعذر نقل هذا الملف إلى جهازك. أرسله مرة أخرى من فضلك.',
  ],
  voiceFailed: [
    "I couldn't make out that recording. Please send it again, or type it.",
    'لم أستطع فهم هذا التسجيل. أرسله مرة أخرى من فضلك، أو اكتبه.',
  ],
  stopping: ['Stopping it now.', 'أوقفها الآن.'],
  stoppingDesk: ['Stopping that task on your computer.', 'أوقف تلك المهمة على جهازك.'],
  nothingRunning: ['No task from this chat is running.', 'لا توجد مهمة جارية من هذه المحادثة.'],
  staleButton: ['That button is out of date, so I did nothing.', 'هذا الزر لم يعد صالحًا، فلم أفعل شيئًا.'],
  steered: ["Got it. I've passed that on to the task that is running.", 'وصلني، وأضفته إلى المهمة الجارية.'],
  approved: ['Approved. Going ahead.', 'تمت الموافقة، وسأكمل الآن.'],
  denied: ["Denied. I won't do that.", 'رفضت ذلك، فلن أفعله.'],
  nothingToConfirm: [
    'I am not sure which question that answers. Please use the buttons under the one that you mean.',
    'لست متأكدًا أي سؤال تجيب عنه. من فضلك استخدم الأزرار تحت السؤال الذي تقصده.',
  ],
  detailsGone: [
    'That task is no longer in the history on your computer.',
    'لم تعد تلك المهمة في السجل على جهازك.',
  ],
  alreadyDone: ['That task has already ended.', 'انتهت تلك المهمة بالفعل.'],
  still: ['Still working on it.', 'ما زلت أعمل عليها.'],
  nothingToContinue: [
    "I can't find that task any more. Please send it again.",
    'لم أعد أجد تلك المهمة. أرسلها مرة أخرى من فضلك.',
  ],
  queueFull: [
    "Five tasks are already waiting, so I didn't take this one. Send it again when one has finished.",
    'خمس مهام تنتظر بالفعل، لذلك لم آخذ هذه. أرسلها مرة أخرى عندما تنتهي إحداها.',
  ],
  queued: [
    "Got it. I'll start on it when the current task is finished.",
    'وصلتني. سأبدأ فيها عندما تنتهي المهمة الحالية.',
  ],
} as const;

export type LineKey = keyof typeof LINES;

export function line(key: LineKey, ar: boolean): string {
  return LINES[key][ar ? 1 : 0];
}
