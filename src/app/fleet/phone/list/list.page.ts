import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { PageComponent } from '@app/blocks/page/page.component';

const icons = [
  'flask',
  'wifi',
  'beer',
  'football',
  'basketball',
  'paper-plane',
  'american-football',
  'boat',
  'bluetooth',
  'build',
];

@Component({
  selector: 'app-list',
  imports: [IonIcon, PageComponent],
  template: `
    <app-page width="form" heading="Sample list">
      <ul class="panel">
        @for (item of items; track item.title) {
          <li>
            <ion-icon [name]="item.icon" aria-hidden="true" />
            <strong>{{ item.title }}</strong>
            <span>{{ item.note }}</span>
          </li>
        }
      </ul>
    </app-page>
  `,
  styles: `
    li {
      display: flex;
      align-items: center;
      gap: 16px;
      padding: 12px 16px;
    }
    li + li {
      border-top: 1px solid var(--line);
    }
    ion-icon {
      color: var(--accent);
      font-size: 20px;
    }
    span {
      margin-left: auto;
      color: var(--ink-soft);
    }
  `,
})
export class ListPage {
  protected readonly items = Array.from({ length: 10 }, (_, i) => ({
    title: `Item ${i + 1}`,
    note: `This is item #${i + 1}`,
    icon: icons[Math.floor(Math.random() * icons.length)],
  }));
}
