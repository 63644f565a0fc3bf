import { entryReport, groupReport, tripReport } from '@app/components/reports/book-reports';
import { allReports } from '@app/components/reports/catalogue';
import { Report } from '@app/components/reports/report';
import { FleetLists } from '../shared/fleet-lists';

/** What some reports are called here. */
const titles: Record<string, string> = { Temprature_Report: 'Temperature report', Ac_Report: 'Ac Report' };

/** All others end yesterday. */
const upToToday = ['Alarm_Report', 'Temprature_Report', 'Door_Open_Report', 'Door_Summary', 'Door_Count'];

/** They are about vehicles and trips of the books, which the live fleet may not have. */
const ofBooks: readonly Report[] = [tripReport, entryReport, groupReport];

/** All reports, as hauliers have them. */
export const haulierReports: readonly Report[] = allReports.map(report => ({
  ...report,
  title: titles[report.menuName] ?? report.title,
  isOfPast: !upToToday.includes(report.menuName),
  books: ofBooks.includes(report) ? FleetLists : undefined,
}));
