import { Component } from '@angular/core';
import { tripReport } from '@app/components/reports/book-reports';
import { ResultPage } from '@app/components/reports/result/result.page';

/**
 * Shows the trip report again if it was the last report that the user ran, unless it was opened for a single vehicle.
 * Nothing in the app links to this page.
 */
@Component({
  selector: 'app-fms-tripreport',
  imports: [ResultPage],
  template: `<app-result [reports]="reports" [route]="reports[0].route" />`,
})
export class FmsTripreportPage {
  protected readonly reports = [tripReport];
}
