import { entryReport, groupReport, tripReport } from '@app/components/reports/book-reports';
import { allReports } from '@app/components/reports/catalogue';
import { Report } from '@app/components/reports/report';
import { FleetLists } from '../shared/fleet-lists';

/** Report titles that are different for hauliers, by the report's menu name. */
const haulierTitles: Record<string, string> = { Temprature_Report: 'Temperature report', Ac_Report: 'Ac Report' };

/** Reports that may include today. All others end yesterday at the latest. */
const reportsUpToToday = ['Alarm_Report', 'Temprature_Report', 'Door_Open_Report', 'Door_Summary', 'Door_Count'];

/**
 * Reports about recorded trips, expenses and incomes. Unless they're opened for a single vehicle, their forms load the
 * list of vehicles from the fleet management server, because the live fleet may not contain all of them.
 */
const recordReports: readonly Report[] = [tripReport, entryReport, groupReport];

/** All reports, adapted for hauliers. Most of them can't include today. */
export const haulierReports: readonly Report[] = allReports.map(report => ({
  ...report,
  title: haulierTitles[report.menuName] ?? report.title,
  coversPastDaysOnly: !reportsUpToToday.includes(report.menuName),
  haulierRecords: recordReports.includes(report) ? FleetLists : undefined,
}));
