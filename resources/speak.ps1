# Speaks a text in a voice of Windows, for Windows PowerShell 5.1. It fails when nothing could be spoken.
#
# Windows has two sets of voices. The newer set has more languages, Arabic among them, and only gives a recording.

param($TextFile, $Language, $WavFile)

$ErrorActionPreference = 'Stop'
$text = [System.IO.File]::ReadAllText($TextFile)

Add-Type -AssemblyName System.Speech
$speaker = New-Object -TypeName System.Speech.Synthesis.SpeechSynthesizer
$speaks = { $args[0].Culture.TwoLetterISOLanguageName -eq $Language }
if (-not (& $speaks $speaker.Voice)) {
  $voice = $speaker.GetInstalledVoices() | Where-Object { $_.Enabled -and (& $speaks $_.VoiceInfo) } | Select-Object -First 1
  if ($voice) { $speaker.SelectVoice($voice.VoiceInfo.Name) }
}
if (& $speaks $speaker.Voice) {
  if ($WavFile) { $speaker.SetOutputToWaveFile($WavFile) }
  $speaker.Speak($text)
  $speaker.Dispose()
  exit 0
}

Add-Type -AssemblyName System.Runtime.WindowsRuntime
$null = [Windows.Media.SpeechSynthesis.SpeechSynthesizer, Windows.Media.SpeechSynthesis, ContentType = WindowsRuntime]
$null = [Windows.Media.SpeechSynthesis.SpeechSynthesisStream, Windows.Media.SpeechSynthesis, ContentType = WindowsRuntime]
$speaker = New-Object -TypeName Windows.Media.SpeechSynthesis.SpeechSynthesizer
$voice = [Windows.Media.SpeechSynthesis.SpeechSynthesizer]::AllVoices | Where-Object { $_.Language -like "$Language-*" } | Select-Object -First 1
if (-not $voice) { throw "Windows has no voice for the language '$Language'" }
$speaker.Voice = $voice

# PowerShell cannot await a Windows Runtime operation, but it can wait for the task that one is turned into.
$asTask = [System.WindowsRuntimeSystemExtensions].GetMethods() | Where-Object {
  $_.Name -eq 'AsTask' -and $_.GetParameters().Count -eq 1 -and $_.GetParameters()[0].ParameterType.Name -eq 'IAsyncOperation`1'
} | Select-Object -First 1
$task = $asTask.MakeGenericMethod([Windows.Media.SpeechSynthesis.SpeechSynthesisStream]).Invoke($null, @($speaker.SynthesizeTextToStreamAsync($text)))
$recording = New-Object -TypeName System.IO.MemoryStream
[System.IO.WindowsRuntimeStreamExtensions]::AsStreamForRead($task.GetAwaiter().GetResult()).CopyTo($recording)
if ($WavFile) { [System.IO.File]::WriteAllBytes($WavFile, $recording.ToArray()) } else {
  $recording.Position = 0
  (New-Object -TypeName System.Media.SoundPlayer -ArgumentList $recording).PlaySync()
}
