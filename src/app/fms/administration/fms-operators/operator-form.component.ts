import { Component, input } from '@angular/core';
import { Editable } from '@app/blocks/record-form/record-form';
import { Operator } from '@app/components/operatorform/operator';
import { OperatorConfig } from '@app/components/operatorform/operator-config';
import { OperatorformComponent } from '@app/components/operatorform/operatorform.component';
import { toIsoDate } from '@app/services/dates';

const haulierOperatorConfig: OperatorConfig = {
  getDefaultLicenceExpiry: () => toIsoDate(),
  sendsPreviousContact: false,
};

@Component({
  selector: 'app-operator-form',
  imports: [OperatorformComponent],
  providers: [{ provide: OperatorConfig, useValue: haulierOperatorConfig }],
  template: `<app-operatorform [value]="value()" />`,
})
export class OperatorFormComponent {
  readonly value = input<Editable<Operator>>();
}
