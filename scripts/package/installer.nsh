; What the Windows installer does besides copying files.

; Not in a silent run: that is an update, or an administrator's, and neither should meet a question.
; This installer is a 32-bit program, which finds the real system folder under the name Sysnative.
!macro customInstall
  ${IfNot} ${Silent}
    nsExec::Exec '"$WINDIR\Sysnative\WindowsPowerShell\v1.0\powershell.exe" -NoProfile -NonInteractive -ExecutionPolicy Bypass -File "$INSTDIR\resources\app.asar.unpacked\resources\install-runtime.ps1"'
    Pop $0
  ${EndIf}
!macroend
