import { Component } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsUserDiagnosisComponent } from './vts-user-diagnosis/vts-user-diagnosis.component';

@Component({
  selector: 'app-diagnosis-user',
  imports: [PageComponent, VtsUserDiagnosisComponent],
  template: `
    <app-page heading="Diagnosis">
      <app-vts-user-diagnosis />
    </app-page>
  `,
})
export class DiagnosisUserPage {}
