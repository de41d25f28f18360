# A window to type into. It writes what it holds to a file, asks a question when its button is pressed or a question mark is
# typed, takes no more text after "The end", and closes once the file is gone.
param($Title, $File)
Add-Type -AssemblyName System.Windows.Forms
$form = New-Object System.Windows.Forms.Form -Property @{ Text = $Title; Width = 420; Height = 260 }
$body = New-Object System.Windows.Forms.TextBox -Property @{ Multiline = $true; AcceptsReturn = $true; Dock = 'Fill' }
$ask = New-Object System.Windows.Forms.Button -Property @{ Text = 'Delete'; Dock = 'Bottom' }
$form.Controls.AddRange(@($body, $ask))
$question = [Action]{
  $answer = [System.Windows.Forms.MessageBox]::Show($form, 'Really delete it?', 'Question', 'YesNo')
  [IO.File]::WriteAllText($File, "answered $answer")
}
$body.add_TextChanged({
  [IO.File]::WriteAllText($File, $body.Text)
  if ($body.Text.EndsWith('?')) { [void]$form.BeginInvoke($question) }
  $body.ReadOnly = $body.Text.EndsWith('The end')
})
$ask.add_Click({ $question.Invoke() })
$watch = New-Object System.Windows.Forms.Timer -Property @{ Interval = 500; Enabled = $true }
$watch.add_Tick({ if (-not [IO.File]::Exists($File)) { $form.Close() } })
$form.add_Shown({ $form.Activate(); [void]$body.Focus() })
[void]$form.ShowDialog()
