import { Component } from '@angular/core';
import { ManageTableComponent } from './manage-table.component';

@Component({
  selector: 'app-fms-manage',
  imports: [ManageTableComponent],
  template: `<app-manage-table />`,
})
export class FmsManagePage {}
