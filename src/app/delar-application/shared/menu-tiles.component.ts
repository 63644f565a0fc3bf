import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { getMenuLabel, menu } from '@app/menu';

/**
 * Shows menu entries as large tiles. To stretch a few tiles across the whole row, set `--tiles` to `auto-fit` in the
 * parent's CSS.
 */
@Component({
  selector: 'app-menu-tiles',
  imports: [IonIcon, RouterLink],
  template: `
    <nav [attr.aria-label]="label()">
      @for (name of names(); track name) {
        <a class="panel" [routerLink]="menu[name].route">
          <ion-icon class="tinted" [name]="menu[name].icon" aria-hidden="true" />
          {{ getMenuLabel(name) }}
        </a>
      }
    </nav>
  `,
  styles: `
    nav {
      display: grid;
      grid-template-columns: repeat(var(--tiles, auto-fill), minmax(128px, 1fr));
      gap: var(--gap);
    }

    a {
      display: grid;
      align-content: start;
      justify-items: center;
      gap: 16px;
      padding: 24px 8px;
      color: var(--ink);
      font-weight: 600;
      text-align: center;
      text-decoration: none;
    }

    a:hover {
      border-color: var(--accent);
    }

    ion-icon {
      padding: 16px;
      font-size: 28px;
    }

    @media (max-width: 767px) {
      nav {
        grid-template-columns: repeat(2, 1fr);
        gap: 8px;
      }

      a {
        gap: 8px;
        padding-block: 16px;
      }
    }
  `,
})
export class MenuTilesComponent {
  readonly label = input.required<string>();
  readonly names = input.required<readonly string[]>();

  protected readonly menu = menu;
  protected readonly getMenuLabel = getMenuLabel;
}
