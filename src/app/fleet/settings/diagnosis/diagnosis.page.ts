import { Component } from '@angular/core';
import { PageComponent } from '@app/blocks/page/page.component';
import { VtsDiagnosisComponent } from './vts-diagnosis.component';

@Component({
  selector: 'app-diagnosis',
  imports: [PageComponent, VtsDiagnosisComponent],
  template: `
    <app-page heading="IMEI diagnosis">
      <app-vts-diagnosis />
    </app-page>
  `,
})
export class DiagnosisPage {}
