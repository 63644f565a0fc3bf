import { booleanAttribute, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Popups } from './popups';

/**
 * The frame of every popup: its title, a way out, the content, and beneath it the buttons marked `foot`. With `fills`
 * the content gets the whole room and scrolls by itself.
 */
@Component({
  selector: 'app-popup',
  imports: [IonIcon],
  template: `
    <header>
      <h2>{{ heading() }}</h2>
      <button type="button" class="icon-button" aria-label="Close" (click)="popups.close()">
        <ion-icon name="close-outline" aria-hidden="true" />
      </button>
    </header>
    <div class="content" [class.fills]="fills()"><ng-content /></div>
    <footer><ng-content select="[foot]" /></footer>
  `,
  styleUrl: './popup.component.css',
})
export class PopupComponent {
  protected readonly popups = inject(Popups);

  readonly heading = input.required<string>();
  readonly fills = input(false, { transform: booleanAttribute });
}
