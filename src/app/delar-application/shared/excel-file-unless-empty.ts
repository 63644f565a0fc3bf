import { excelFile } from '@app/blocks/grid-export';
import { noMessage } from './no-message';

/** Exports the list as an Excel file. If the list is empty, nothing happens. Other exports show a message then. */
export const excelFileUnlessEmpty = (title: string) => excelFile(title, undefined, noMessage);
