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

const templateWidths = [23, 23, 20, 20, 18, 13, 18, 20];

/** Creates spreadsheets and saves them on the user's device. */
@Injectable({ providedIn: 'root' })
export class ExportExcelService {
  private readonly progress = inject(Progress);
  private readonly writer = inject(ExportWriter);

  /** Exports a table with grouped columns and without a logo. `sheet` is the name of the sheet. */
  exportGroups({
    title,
    sheet,
    groups,
    headers,
    data,
  }: Table & { title: string; sheet: string; groups: HeaderGroup[] }) {
    const above = groups.map(({ title, span }) => ({ title: title.toUpperCase(), span }));
    const widths = wide(headers.length, 20);
    return this.save(title, { name: sheet, groups: above, headers, headerColour: '#DDE3EA', rows: data, widths });
  }

  async exportExcel({ title, data, headers }: Table & { title: string }) {
    const heading =
      title === 'WhitelistingDetails'
        ? undefined
        : { title, logo: await (await this.progress.track(fetch(logo))).blob() };
    const widths = [...wide(21, 20), ...wide(2, 60)];
    await this.save(title, { name: title, heading, headers, headerColour: '#DDE3EA', rows: data, widths });
  }

  generateExcel(excelData: Table) {
    return this.template('ICCID Details', excelData, [...templateWidths, 30]);
  }

  generateExcelcompany(excelData: Table) {
    return this.template('Company Vehicles', excelData, [...templateWidths, 30]);
  }

  generateExcelwhite(excelData: Table) {
    return this.template('Whitelisting Details', excelData, [...templateWidths, ...wide(13, 20), ...wide(2, 60)]);
  }

  /** Users edit these lists and upload them again. The upload expects this sheet name. */
  private template(file: string, { headers, data }: Table, widths: number[]) {
    return this.save(file, { name: 'Upload ICCID', headers, headerColour: '#FFFF00', rows: data, widths });
  }

  private async save(file: string, sheet: SheetDocument) {
    const content = await this.writer.write({ sheet });
    if (content) await saveAndOpen(content, `${file}.xlsx`);
  }
}

const wide = (columns: number, width: number) => Array<number>(columns).fill(width);
