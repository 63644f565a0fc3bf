import { entryReport, groupReport, tripReport } from '@app/components/reports/book-reports';
import { allReports } from '@app/components/reports/catalogue';
import { Report } from '@app/components/reports/report';
import { FleetLists } from '../shared/fleet-lists';

/** Titles of reports that have a different name in this edition, by the name of their menu entry. */
const haulierTitles: Record<string, string> = { Temprature_Report: 'Temperature report', Ac_Report: 'Ac Report' };

/** Reports that may include today. All others end yesterday at the latest. */
const reportsUpToToday = ['Alarm_Report', 'Temprature_Report', 'Door_Open_Report', 'Door_Summary', 'Door_Count'];

/**
 * Reports about recorded trips, expenses and incomes. Their vehicles and trips are loaded from the fleet management
 * server, because the live fleet may not contain them.
 */
const recordReports: readonly Report[] = [tripReport, entryReport, groupReport];

/** The reports of the fleet management edition. Most of them can't include today. */
export const haulierReports: readonly Report[] = allReports.map(report => ({
  ...report,
  title: haulierTitles[report.menuName] ?? report.title,
  coversPastDaysOnly: !reportsUpToToday.includes(report.menuName),
  haulierRecords: recordReports.includes(report) ? FleetLists : undefined,
}));
