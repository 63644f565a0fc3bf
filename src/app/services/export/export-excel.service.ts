import { inject, Injectable } from '@angular/core';
import { saveAndOpen } from '../phone/files';
import { Progress } from '../progress';
import type { HeaderGroup, SheetDocument } from './draw-sheet';
import { ExportWriter } from './export-writer';
import logo from './pictures/sheet.png';

interface Table {
  headers: string[];
  /** The values of each row, in the order of the headers. */
  data: unknown[][];
}

/** Widths of the first columns, in characters. They are the same in all lists that users edit and upload again. */
const templateWidths = [23, 23, 20, 20, 18, 13, 18, 20];

/** Creates spreadsheets and saves them on the user's device. */
@Injectable({ providedIn: 'root' })
export class ExportExcelService {
  private readonly progress = inject(Progress);
  private readonly writer = inject(ExportWriter);

  /** Exports a table with grouped columns and without a logo. `sheet` is the name of the sheet. */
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

  /** Exports a table under the company's logo and the title. The list of whitelistings has neither. */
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

  /** Saves a list that users edit and upload again. The upload expects this sheet name. */
  private saveTemplate(fileName: string, { headers, data }: Table, widths: number[]) {
    return this.save(fileName, { name: 'Upload ICCID', headers, headerColour: '#FFFF00', rows: data, widths });
  }

  private async save(fileName: string, sheet: SheetDocument) {
    const content = await this.writer.write({ sheet });
    if (content) await saveAndOpen(content, `${fileName}.xlsx`);
  }
}

/** Returns the same width for a number of columns. */
const repeatWidth = (width: number, columnCount: number) => Array<number>(columnCount).fill(width);
