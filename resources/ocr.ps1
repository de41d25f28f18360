# Reads words off a picture or the pages of a PDF with the text recognition of Windows.
# The request comes in the DV_OCR_* variables, and the answer goes as JSON to the file DV_OCR_OUT.
# It is passed on the command line, so it must stay under 11,000 characters.
$ErrorActionPreference = 'Stop'
$RENDER_WIDTH = 1800
$answer = @{ ok = $false }

# Windows PowerShell cannot await the Windows Runtime by itself.
function Wait-Result($operation, [type]$resultType) {
  $task = $script:operationAsTask.MakeGenericMethod($resultType).Invoke($null, @($operation))
  $task.GetAwaiter().GetResult()
}

function Wait-Action($action) {
  $task = $script:actionAsTask.Invoke($null, @($action))
  $null = $task.GetAwaiter().GetResult()
}

# What cannot be closed must not cost what was read.
function Close-Quietly($thing) {
  try { $thing.Dispose() } catch { }
}

function Find-AsTask([string]$parameterType) {
  [System.WindowsRuntimeSystemExtensions].GetMethods() | Where-Object {
    $_.Name -eq 'AsTask' -and $_.GetParameters().Count -eq 1 -and $_.GetParameters()[0].ParameterType.Name -eq $parameterType
  } | Select-Object -First 1
}

function Import-Runtime {
  Add-Type -AssemblyName System.Runtime.WindowsRuntime
  $types = @(
    'Windows.Storage.StorageFile, Windows.Storage',
    'Windows.Storage.Streams.InMemoryRandomAccessStream, Windows.Storage.Streams',
    'Windows.Data.Pdf.PdfDocument, Windows.Data.Pdf',
    'Windows.Data.Pdf.PdfPageRenderOptions, Windows.Data.Pdf',
    'Windows.Graphics.Imaging.BitmapDecoder, Windows.Graphics',
    'Windows.Graphics.Imaging.BitmapTransform, Windows.Graphics',
    'Windows.Graphics.Imaging.SoftwareBitmap, Windows.Graphics',
    'Windows.Globalization.Language, Windows.Globalization',
    'Windows.Media.Ocr.OcrEngine, Windows.Foundation'
  )
  foreach ($name in $types) { $null = Invoke-Expression "[$name, ContentType = WindowsRuntime]" }
  $script:operationAsTask = Find-AsTask 'IAsyncOperation`1'
  $script:actionAsTask = Find-AsTask 'IAsyncAction'
}

# The user's own language first, then Arabic and English where Windows has them.
function Get-Engines {
  $own = [Windows.Media.Ocr.OcrEngine]::TryCreateFromUserProfileLanguages()
  $ownLanguage = ''
  if ($own) {
    $ownLanguage = $own.RecognizerLanguage.LanguageTag.Split('-')[0]
    $own
  }
  foreach ($code in @('ar', 'en')) {
    $language = [Windows.Media.Ocr.OcrEngine]::AvailableRecognizerLanguages |
      Where-Object { $_.LanguageTag.Split('-')[0] -eq $code } | Select-Object -First 1
    if ($language -and $code -ne $ownLanguage) { [Windows.Media.Ocr.OcrEngine]::TryCreateFromLanguage($language) }
  }
}

# Gives the reading with the most letters in it, and the factor by which the picture had to be shrunk.
function Read-Picture($stream, $engines) {
  $decoder = Wait-Result ([Windows.Graphics.Imaging.BitmapDecoder]::CreateAsync($stream)) ([Windows.Graphics.Imaging.BitmapDecoder])
  $longest = [Math]::Max([double]$decoder.PixelWidth, [double]$decoder.PixelHeight)
  $scale = [Math]::Min(1.0, [Windows.Media.Ocr.OcrEngine]::MaxImageDimension / $longest)
  $transform = New-Object Windows.Graphics.Imaging.BitmapTransform
  $transform.ScaledWidth = [uint32][Math]::Max(1.0, [Math]::Floor($decoder.PixelWidth * $scale))
  $transform.ScaledHeight = [uint32][Math]::Max(1.0, [Math]::Floor($decoder.PixelHeight * $scale))
  $transform.InterpolationMode = 'Fant'
  $decoding = $decoder.GetSoftwareBitmapAsync('Bgra8', 'Premultiplied', $transform, 'RespectExifOrientation', 'DoNotColorManage')
  $bitmap = Wait-Result $decoding ([Windows.Graphics.Imaging.SoftwareBitmap])
  $best = $null
  foreach ($engine in $engines) {
    $result = Wait-Result ($engine.RecognizeAsync($bitmap)) ([Windows.Media.Ocr.OcrResult])
    $letters = ($result.Text -replace '[^\p{L}\p{N}]', '').Length
    if (-not $best -or $letters -gt $best.letters) {
      $best = @{ lines = @($result.Lines); letters = $letters; scale = $scale }
    }
  }
  Close-Quietly $bitmap
  Close-Quietly $stream
  $best
}

function Get-Text($reading) {
  @($reading.lines | ForEach-Object { $_.Text }) -join "`n"
}

function Get-Boxes($reading) {
  $scale = $reading.scale
  foreach ($line in $reading.lines) {
    foreach ($word in $line.Words) {
      $box = $word.BoundingRect
      @{ text = $word.Text; x = $box.X / $scale; y = $box.Y / $scale; w = $box.Width / $scale; h = $box.Height / $scale }
    }
  }
}

# The page as a PNG in memory.
function Get-PagePicture($pdf, [int]$number) {
  $page = $pdf.GetPage([uint32]($number - 1))
  $options = New-Object Windows.Data.Pdf.PdfPageRenderOptions
  $options.DestinationWidth = [uint32]$RENDER_WIDTH
  $stream = New-Object Windows.Storage.Streams.InMemoryRandomAccessStream
  Wait-Action ($page.RenderToStreamAsync($stream, $options))
  Close-Quietly $page
  $stream.Seek(0)
  $stream
}

try {
  Import-Runtime
  $mode = $env:DV_OCR_MODE
  $first = [int]$env:DV_OCR_FIRST
  $file = Wait-Result ([Windows.Storage.StorageFile]::GetFileFromPathAsync($env:DV_OCR_IN)) ([Windows.Storage.StorageFile])
  $engines = @(Get-Engines)
  if ($engines.Count -eq 0) { throw 'Windows has no text recognition language installed' }

  if ($mode -eq 'image' -or $mode -eq 'boxes') {
    $stream = Wait-Result ($file.OpenAsync('Read')) ([Windows.Storage.Streams.IRandomAccessStream])
    $reading = Read-Picture $stream $engines
    $answer.pages = @(@{ page = 1; text = (Get-Text $reading) })
    if ($mode -eq 'boxes') { $answer.boxes = @(Get-Boxes $reading) }
  } else {
    $pdf = Wait-Result ([Windows.Data.Pdf.PdfDocument]::LoadFromFileAsync($file)) ([Windows.Data.Pdf.PdfDocument])
    $pageCount = [int]$pdf.PageCount
    $answer.pageCount = $pageCount
    if ($first -gt $pageCount) { throw "the document has only $pageCount pages" }
    $last = [Math]::Min([int]$env:DV_OCR_LAST, $pageCount)
    $answer.pages = @()
    for ($number = $first; $number -le $last; $number++) {
      $reading = Read-Picture (Get-PagePicture $pdf $number) $engines
      $answer.pages += @{ page = $number; text = (Get-Text $reading) }
    }
  }
  $answer.ok = $true
} catch {
  $answer.error = $_.Exception.GetBaseException().Message
}

[System.IO.File]::WriteAllText($env:DV_OCR_OUT, (ConvertTo-Json $answer -Depth 4 -Compress))
