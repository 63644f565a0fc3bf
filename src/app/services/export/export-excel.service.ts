import { inject, Injectable } from '@angular/core';
import { saveAndOpen } from '../phone/files';
import { Progress } from '../progress';
import type { HeaderGroup, SheetDocument } from './draw-sheet';
import { ExportWriter } from './export-writer';
import logo from './pictures/sheet.png';

interface Table {
  headers: string[];
  /** One array per row, with the values in the same order as `headers`. */
  data: unknown[][];
}

/** Widths of the first eight columns, in characters. All files that `saveTemplate` creates share them. */
const templateWidths = [23, 23, 20, 20, 18, 13, 18, 20];

/** Creates spreadsheets and saves them on the user's device. */
@Injectable({ providedIn: 'root' })
export class ExportExcelService {
  private readonly progress = inject(Progress);
  private readonly writer = inject(ExportWriter);

  /** Exports a table with grouped columns but no logo. `title` is the file name, and `sheet` the name of the sheet. */
  exportWithHeaderGroups({
    title,
    sheet,
    groups,
    headers,
    data,
  }: Table & { title: string; sheet: string; groups: HeaderGroup[] }) {
    const upperCaseGroups = groups.map(({ title, span }) => ({ title: title.toUpperCase(), span }));
    const widths = repeatWidth(20, headers.length);
    return this.save(title, {
      name: sheet,
      groups: upperCaseGroups,
      headers,
      headerColour: '#DDE3EA',
      rows: data,
      widths,
    });
  }

  /** Exports a table with a logo and the title above it. The "WhitelistingDetails" export has neither. */
  async exportExcel({ title, data, headers }: Table & { title: string }) {
    const hasHeading = title !== 'WhitelistingDetails';
    const heading = hasHeading ? { title, logo: await this.loadLogo() } : undefined;
    const widths = [...repeatWidth(20, 21), ...repeatWidth(60, 2)];
    await this.save(title, { name: title, heading, headers, headerColour: '#DDE3EA', rows: data, widths });
  }

  generateExcel(excelData: Table) {
    return this.saveTemplate('ICCID Details', excelData, [...templateWidths, 30]);
  }

  generateExcelcompany(excelData: Table) {
    return this.saveTemplate('Company Vehicles', excelData, [...templateWidths, 30]);
  }

  generateExcelwhite(excelData: Table) {
    return this.saveTemplate('Whitelisting Details', excelData, [
      ...templateWidths,
      ...repeatWidth(20, 13),
      ...repeatWidth(60, 2),
    ]);
  }

  private async loadLogo() {
    const response = await this.progress.track(fetch(logo));
    return response.blob();
  }

  /** Saves a table without a logo or title. The sheet is always called "Upload ICCID", whatever the file name is. */
  private saveTemplate(fileName: string, { headers, data }: Table, widths: number[]) {
    return this.save(fileName, { name: 'Upload ICCID', headers, headerColour: '#FFFF00', rows: data, widths });
  }

  private async save(fileName: string, sheet: SheetDocument) {
    const content = await this.writer.write({ sheet });
    if (content) await saveAndOpen(content, `${fileName}.xlsx`);
  }
}

const repeatWidth = (width: number, columnCount: number) => Array<number>(columnCount).fill(width);
