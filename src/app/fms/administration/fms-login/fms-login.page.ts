import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { PageComponent } from '@app/blocks/page/page.component';

/** Points hauliers who open this URL to the normal login page. */
@Component({
  selector: 'app-fms-login',
  imports: [PageComponent, RouterLink],
  template: `
    <app-page heading="Fleet management">
      <p>Fleet management uses the normal login.</p>
      <p><a routerLink="/login">Log in</a></p>
    </app-page>
  `,
  styles: `
    p {
      margin-top: 16px;
      text-align: center;
    }
  `,
})
export class FmsLoginPage {}
