import { Component, input, signal } from '@angular/core';
import { ScrollArrowsComponent } from '@app/blocks/scroll-arrows/scroll-arrows.component';
import { Alert } from '@app/components/alert-card/alert';
import { AlertsComponent } from '@app/components/alerts/alerts.component';

/** Result of the alert report: the alerts of a day, newest first. */
@Component({
  selector: 'app-alert-report',
  imports: [AlertsComponent, ScrollArrowsComponent],
  template: `
    <input
      #field
      type="search"
      placeholder="Search alerts"
      aria-label="Search alerts"
      (input)="searchText.set(field.value)"
    />
    <div #scroller tabindex="0">
      <app-alerts mode="reports" [commonData]="rows()" [searchInput]="searchText()" />
    </div>
    <app-scroll-arrows [scroller]="scroller" />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    input {
      flex: none;
      width: min(var(--width-field), 100%);
      margin-bottom: 12px;
    }

    div {
      overflow: auto;
      flex: 1;
    }

    /* In a low window, the search scrolls out of view to make room for the list. */
    @media (max-height: 499px) {
      div {
        overflow: visible;
        flex: none;
      }
    }
  `,
})
export class AlertReportComponent {
  readonly rows = input.required<Alert[]>();

  protected readonly searchText = signal('');
}
