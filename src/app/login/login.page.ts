import { Component, signal } from '@angular/core';
import { form, FormField, FormRoot, required } from '@angular/forms/signals';
import { IonButton, IonCheckbox, IonInput, IonInputPasswordToggle } from '@ionic/angular';

@Component({
  selector: 'app-login',
  imports: [FormField, FormRoot, IonButton, IonInput, IonInputPasswordToggle, IonCheckbox],
  template: `
    <form [formRoot]="form">
      <ion-input label="User id" [formField]="form.compName" />
      <ion-input label="Company id" [formField]="form.compId" />
      <ion-input label="Password" type="password" [formField]="form.password"
        ><ion-input-password-toggle slot="end"
      /></ion-input>
      <ion-checkbox [formField]="form.checked">Remember me</ion-checkbox>
      <ion-button type="submit">Log in</ion-button>
    </form>
  `,
})
export class LoginPage {
  readonly draft = signal({ compName: '', compId: '', password: '', checked: false });
  readonly form = form(
    this.draft,
    f => {
      required(f.compName);
    },
    { submission: { action: async () => undefined } },
  );
}
