import { Component, inject, signal } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { ExportExcelService } from '@app/services/export/export-excel.service';
import { serverResource } from '@app/services/server-resource';
import { Progress } from '@app/services/progress';
import { DealerLists, ListedCompany } from '../../shared/dealers/dealer-lists';
import { CompanyDetailsComponent } from './company-details.component';
import { CreateCompanyComponent } from './create-company.component';

/** Lists the dealer's customers. In the menu, this page is called "Companies". */
@Component({
  selector: 'app-dashboard',
  imports: [ListPage],
  template: `<app-list-page heading="Companies" [table]="table" [(current)]="current" />`,
})
export class DashboardPage {
  private readonly dialogs = inject(Dialogs);
  private readonly exportExcelService = inject(ExportExcelService);
  private readonly dealerLists = inject(DealerLists);
  private readonly popups = inject(Popups);
  private readonly progress = inject(Progress);

  protected readonly companies = serverResource(() => this.dealerLists.loadCompanies(), []);
  protected readonly current = signal<ListedCompany | undefined>(undefined);

  protected readonly table: Table<ListedCompany> = {
    rows: this.companies,
    emptyMessage: 'No companies',
    key: 'companyId',
    emptyCells: { text: '0' },
    columns: [
      { field: 'companyId', title: 'Company Id' },
      { field: 'companyName', title: 'Company Name' },
      { field: 'contact', title: 'Contact No' },
      { field: 'emailId', title: 'Email Id' },
      { field: 'vehicle_Count', title: 'Vehicle Count', kind: 'number' },
      { button: 'View', title: 'Details', onClick: company => this.showVehicles(company) },
      { button: 'Download', title: 'Download', onClick: company => this.downloadVehicles(company) },
    ],
    actions: [
      { label: 'Add', icon: 'add-outline', primary: true, run: () => this.openForm() },
      {
        label: 'Edit',
        icon: 'create-outline',
        refreshRowsFirst: true,
        noRowMessage: 'Please Select a row to edit',
        onRow: company => this.openForm(company),
      },
    ],
    exports: [{ ...excelFile('Company Vehicles Details'), skipIfEmpty: true }],
  };

  private async openForm(editedCompany?: ListedCompany) {
    const isSaved = await this.popups.open(CreateCompanyComponent, {
      value: editedCompany,
      value2: editedCompany ? 'edit' : 'add',
    });
    if (editedCompany) this.current.set(undefined);
    if (isSaved) this.companies.reload();
  }

  private async showVehicles({ companyId }: ListedCompany) {
    await this.popups.open(CompanyDetailsComponent, { value: companyId });
    this.current.set(undefined);
  }

  private async downloadVehicles({ companyId }: ListedCompany) {
    const vehicles = await this.progress.track(this.dealerLists.loadVehicles(companyId));
    if (!vehicles) return this.dialogs.presentToast('The vehicles could not be loaded.', 'error');
    return this.exportExcelService.generateExcelcompany({
      headers: ['Plate No', 'Imei No', 'Sim No', 'Purchase Date', 'Expiry Date'],
      data: vehicles.map(vehicle => [
        vehicle.plateNo,
        vehicle.imei,
        vehicle.sim,
        vehicle.dop,
        vehicle.warrantyExpiryDate,
      ]),
    });
  }
}
