import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { listResource } from '@app/services/server-resource';
import { post, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion, emptyCells, buildExports, deselectOnReload, contactSupportMessage } from '../../registers';
import { getCompanyIds } from '../../school';
import { Parent } from '../parent';
import { ParentAdditionalComponent } from '../parent-additional/parent-additional.component';

const columns: FieldColumn<Parent>[] = [
  { field: 'parentFsName', title: 'Parent Name', centred: true },
  { field: 'address', title: 'Address of Student', centred: true },
  { field: 'fax', title: 'Email Address', centred: true },
  { field: 'contactNo', title: 'Contact No', centred: true },
];

/** Makes the server return all of the school's parents. */
const allParentsFilter = { emailId: '', value: 'search' };

@Component({
  selector: 'app-parent-table',
  imports: [ListPage],
  template: `<app-list-page heading="Parents" [table]="parentTable" />`,
})
export class ParentTablePage {
  private readonly user = inject(Session).user();

  protected readonly parentTable = crudTable<Parent>({
    rows: listResource<Parent>(() => {
      const { companyId } = this.user;
      return post('/parent/parentdetails', { ...allParentsFilter, companyId });
    }),
    columns,
    key: 'emailAddress',
    deselectOnReload,
    emptyCells,
    form: ParentAdditionalComponent,
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ emailAddress }) => remove('/parent/deleteParent', { ...getCompanyIds(this.user), emailAddress }),
        successMessage: ' Parent Details Deleted successfully',
        successResponse: 'success',
        refusalMessages: contactSupportMessage,
      },
    },
    exports: buildExports({ title: 'Parent-details report', columns, printoutTitle: 'Parent Details' }),
  });
}
