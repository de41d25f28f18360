; What the Windows installer does besides copying files, and the uninstaller besides deleting them.

; Not in a silent run: that is an update, or an administrator's, and neither should meet a question.
; This installer is a 32-bit program, which finds the real system folder under the name Sysnative.
!macro customInstall
  ${IfNot} ${Silent}
    nsExec::Exec '"$WINDIR\Sysnative\WindowsPowerShell\v1.0\powershell.exe" -NoProfile -NonInteractive -ExecutionPolicy Bypass -File "$INSTDIR\resources\app.asar.unpacked\resources\install-runtime.ps1"'
    Pop $0
  ${EndIf}
!macroend

; What Dorvane registers by itself when it runs. Another version that takes its place still needs it.
!macro customUnInstall
  ${IfNot} ${isUpdated}
    DeleteRegValue HKCU "Software\Microsoft\Windows\CurrentVersion\Run" "${APP_ID}"
    DeleteRegValue HKCU "Software\Microsoft\Windows\CurrentVersion\Explorer\StartupApproved\Run" "${APP_ID}"
    DeleteRegKey HKCU "Software\Classes\dorvane"
  ${EndIf}
!macroend
