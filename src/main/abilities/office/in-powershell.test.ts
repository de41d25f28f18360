// The tools' own scripts, run by PowerShell in front of a small Excel and Outlook.
import { afterEach, describe, expect, it } from 'vitest';
import { putFile } from '../../../../test/support/agent/files.ts';
import { toolContext } from '../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { officeInPowerShell } from '../../../../test/support/office/in-powershell.ts';
import { hasWindows, LAYING_OUT_MS, useWindows } from '../../../../test/support/windows/at-hand.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { settleMail } from './outlook/outlook-tool.ts';
import { setOfficeRunner } from './probe.ts';
import { officeToolSpecs } from './tools.ts';

useWindows();
useFakeHost({ os: 'win32' });
afterEach(() => setOfficeRunner());

function call(name: string, args: UnknownRecord) {
  const tool = officeToolSpecs.find((each) => each.name === name)!;
  return tool.run(args, toolContext({ confirmFile: async () => true }));
}

describe.skipIf(!hasWindows)(
  'in PowerShell (needs DORVANE_TEST_WINDOWS where there is no Windows)',
  { timeout: LAYING_OUT_MS },
  () => {
    const openWith = (path: string) =>
      `$running = New-Object Office.Excel; $running.Visible = $true; $mine = $running.Workbooks.Open('${path}')
       $mine.ActiveSheet.Range('A1').Value2 = "'007"; $mine.ActiveSheet.Range('B1').Value2 = 5; $mine.Saved = $false`;

    it('stores what a text means, keeps codes, and leaves unsaved work unsaved', async () => {
      const path = putFile('sales.xlsx');
      const look = `$mine.Saved; $mine.ActiveSheet.Range('A2').NumberFormat; $mine.ActiveSheet.Range('B3').NumberFormat`;
      const seen = officeInPowerShell('Excel', openWith(path), look);
      const values = [
        ['007', '1,420.50', '2026-03-01'],
        ['3-4', '٨٠', '@سارة'],
      ];
      const written = await call('office.excel', { action: 'write', path, range: 'A2', values });
      expect(written).toMatchObject({ ok: true, text: expect.stringContaining('NOT saved') });
      expect(written.text).toContain('| 2 | 007 | 1420.5 | 2026-03-01 |\n| 3 | 3-4 | 80 | @سارة |');
      expect(seen()).toEqual([false, 'General', 'General']);
    });

    it('goes on a list with its look but not the colour of one row, keeps versions as texts, and takes new rows into its totals', async () => {
      const path = putFile('devices.xlsx');
      const list = `$cells = $mine.ActiveSheet; $cells.Range('A1').Value2 = 'Version'; $cells.Range('B1').Value2 = 'Price'
        $cells.Range('A2').Value2 = "'3.9"; $cells.Range('B2').Value2 = 4; $cells.Range('B3').Value2 = 5; $cells.Range('A3').Value2 = "'3.9"
        $cells.Range('B3').NumberFormat = '0.00'; $cells.Range('B3').Interior.ColorIndex = 3
        $cells.Range('D1').Formula2 = '=SUM(B2:B3)'; $cells.Range('D2').Formula2 = '=SUM(B3:B3)+SUM(F2:F3)'`;
      const look = `$mine.ActiveSheet.Range('A4').Value2; $mine.ActiveSheet.Range('B4').NumberFormat; $mine.ActiveSheet.Range('B4').Interior.ColorIndex`;
      const seen = officeInPowerShell('Excel', `${openWith(path)}\n${list}`, look);
      const values = [['All', '=SUM(B2:B3)']];
      const total = await call('office.excel', { action: 'write', path, range: 'A4', values });
      expect(total.text).toContain('every cell matches');
      expect(total.text).not.toContain('stop above');
      const written = await call('office.excel', {
        action: 'write',
        path,
        range: 'A4',
        values: [['3.10', 7]],
      });
      expect(written.text).toContain("These now count the list's new rows too: D1 =SUM(B2:B4).");
      expect(seen()).toEqual(['3.10', '0.00', -4142]);
    });

    it('goes on with rows that are white and grey in turn', async () => {
      const path = putFile('stock.xlsx');
      const list = `$cells = $mine.ActiveSheet; $cells.Range('A1').Value2 = 'Item'; $cells.Range('B1').Value2 = 'Price'
        foreach ($row in 2..5) { $cells.Range("A$row").Value2 = 'Tea'; $cells.Range("B$row").Value2 = 5; $cells.Range("A$row").Interior.ColorIndex = @(-4142, 15)[$row % 2] }`;
      const look = `$mine.ActiveSheet.Range('A6').Interior.ColorIndex; $mine.ActiveSheet.Range('A7').Interior.ColorIndex`;
      const seen = officeInPowerShell('Excel', `${openWith(path)}\n${list}`, look);
      const values = [
        ['Salt', 1],
        ['Oil', 2],
      ];
      expect(await call('office.excel', { action: 'write', path, range: 'A6', values })).toMatchObject({
        ok: true,
      });
      expect(seen()).toEqual([-4142, 15]);
    });

    it.each([
      ['above a total', 4, '=SUM(B2:B4)+SUM(A2:B2)'],
      ['at the top of a list', 2, '=SUM(B2:B4)+SUM(A3:B3)'],
    ])('counts a new row %s', async (_, row, total) => {
      const path = putFile('budget.xlsx');
      const list = `$cells = $mine.ActiveSheet; $cells.Range('A1').Value2 = 'Item'; $cells.Range('B1').Value2 = 'Price'
        $cells.Range('B3').Value2 = 6; $cells.Range('A2').Value2 = 'Tea'; $cells.Range('B2').Value2 = 5; $cells.Range('B4').Formula2 = '=SUM(B2:B3)+SUM(A2:B2)'`;
      const look = `$mine.ActiveSheet.Range('B5').Formula2`;
      const seen = officeInPowerShell('Excel', `${openWith(path)}\n${list}`, look);
      const values = [['Salt', 1]];
      const args = { action: 'write', path, insertRows: String(row), range: `A${row}`, values };
      expect((await call('office.excel', args)).text).toContain('every cell matches');
      expect(seen()).toEqual([total]);
    });

    it('puts every cell back when Excel refuses a formula, and names it', async () => {
      const path = putFile('sales.xlsx');
      const look = `$mine.ActiveSheet.Range('A1:C1').Value2`;
      const seen = officeInPowerShell('Excel', openWith(path), look);
      const refused = await call('office.excel', { action: 'write', path, values: [['x', 7, '=SUM((']] });
      expect(refused.text).toContain('does not accept the formula for C1: =SUM((. Nothing was changed.');
      expect(seen()).toEqual(['007', 5, null]);
    });

    it('closes only its own workbook, and shows what the person has opened beside it', async () => {
      const path = putFile('sales.xlsx');
      const look = '$started.HasQuit; $started.Visible; $started.Workbooks | ForEach-Object FullName';
      const seen = officeInPowerShell('Excel', `[Office.Excel]::OpenedMeanwhile = 'mine.xlsx'`, look);
      await call('office.excel', { action: 'write', path, values: [[1]] });
      expect(seen()).toEqual([false, true, 'mine.xlsx']);
    });

    const SENT = `$earlier = $started.CreateItem(0); $earlier.Subject = 'Hi'; $earlier.To = 'Lena'
      $started.GetDefaultFolder(5).Items.Add($earlier)`;
    const mail = { action: 'send', to: 'sara@example.com, omar@example.com', subject: 'Hi', text: 'Hello' };

    it('does not take an earlier mail for one that still waits in the Outbox', async () => {
      officeInPowerShell('Outlook', `${SENT}; $started.Offline = $true`, '1');
      expect((await call('outlook.mail', mail)).text).toMatch(/NOT CONFIRMED.*waits in the Outbox, because/);
      officeInPowerShell('Outlook', `${SENT}; $started.Delivers = $true`, '1');
      expect((await call('outlook.mail', mail)).readBack?.claim).toContain(
        'sara@example.com; omar@example.com',
      );
    });

    it('follows a mail that the user sent up with those who got it, and says so before', async () => {
      const scene = `${SENT}; $started.Delivers = $true; $earlier.EntryID = 'X1'
        $earlier.SenderEmailAddress = 'omar@example.com'; $earlier.To = 'lena@example.com; omar@example.com'`;
      const seen = officeInPowerShell('Outlook', scene, '$started.GetDefaultFolder(5).Items[0].To');
      expect((await call('outlook.mail', { action: 'reply', id: 'X1', text: 'Any news?' })).ok).toBe(true);
      expect(seen()).toEqual(['lena@example.com']);
      const people = { to: 'lena@example.com', cc: '', subject: 'RE: Hi' };
      expect(await settleMail({ action: 'reply', id: 'X1' })).toEqual({ fills: people });
    });

    it('searches for who is on the other side, since the user is on one side of every mail', async () => {
      const scene = `${SENT}; $started.GetDefaultFolder(6).Items.Add($earlier)
        $earlier.To = 'omar@example.com'; $earlier.SenderName = 'Lena'; $earlier.SenderEmailAddress = 'lena@example.com'`;
      officeInPowerShell('Outlook', scene, '1');
      const found = async (search: string) =>
        (await call('outlook.mail', { action: 'list', search })).text.startsWith('1 message');
      expect([await found('omar'), await found('lena hi')]).toEqual([false, true]);
    });

    it('answers above the signature and the quoted mail, which keeps its look', async () => {
      const scene = `${SENT}; $started.Delivers = $true; $earlier.EntryID = 'X1'
        $earlier.HTMLBody = '<html><body><table><tr><td>Wood</td></tr></table></body></html>'`;
      const seen = officeInPowerShell('Outlook', scene, '$started.GetDefaultFolder(5).Items[0].HTMLBody');
      expect((await call('outlook.mail', { action: 'reply', id: 'X1', text: 'شكرا' })).ok).toBe(true);
      expect(seen()).toEqual([
        expect.stringMatching(/<body><p class=MsoNormal dir=rtl [^>]*>شكرا<.*Omar Haddad, Sales.*<table>/),
      ]);
    });
  },
);
