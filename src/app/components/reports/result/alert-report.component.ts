import { Component, input, signal } from '@angular/core';
import { Alert } from '@app/components/alert-card/alert';
import { AlertsComponent } from '@app/components/alerts/alerts.component';

/** Shows the alert report: one day's alerts, newest first. */
@Component({
  selector: 'app-alert-report',
  imports: [AlertsComponent],
  template: `
    <input
      #field
      type="search"
      placeholder="Search alerts"
      aria-label="Search alerts"
      (input)="searchText.set(field.value)"
    />
    <app-alerts mode="reports" [commonData]="rows()" [searchInput]="searchText()" />
  `,
  styles: `
    input {
      width: min(var(--width-field), 100%);
      margin-bottom: 12px;
    }
  `,
})
export class AlertReportComponent {
  readonly rows = input.required<Alert[]>();

  protected readonly searchText = signal('');
}
