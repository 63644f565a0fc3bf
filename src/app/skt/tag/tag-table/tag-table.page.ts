import { Component, inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { Dialogs } from '@app/services/dialogs';
import { listResource } from '@app/services/server-resource';
import { get, remove } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { deletionQuestion, emptyCells, buildExports, deselectOnReload } from '../../registers';
import { getSchoolIds } from '../../school';
import { TagAdditionalComponent } from '../tag-additional/tag-additional.component';
import { Tag } from '../tag';

const idColumn: FieldColumn<Tag> = { field: 'tagId', title: 'Tag Id', centred: true };
const listColumns: FieldColumn<Tag>[] = [idColumn, { field: 'tagType', title: 'Tag Type', centred: true }];
const exportColumns: FieldColumn<Tag>[] = [idColumn, { field: 'tagType', title: 'tagType' }];

/** Lists the tags that students carry. */
@Component({
  selector: 'app-tag-table',
  imports: [ListPage],
  template: `<app-list-page heading="Tags" [table]="tagTable" />`,
})
export class TagTablePage {
  private readonly dialogs = inject(Dialogs);
  private readonly schoolIds = getSchoolIds(inject(Session).user());

  private readonly tags = listResource<Tag>(() => get('/tag/getTag', this.schoolIds));

  protected readonly tagTable = crudTable<Tag>({
    rows: this.tags,
    columns: listColumns,
    key: 'tagId',
    deselectOnReload,
    emptyCells,
    form: TagAdditionalComponent,
    removal: {
      confirmation: deletionQuestion,
      deletion: {
        request: ({ tagId }) => remove('/tag/deletetag', { tagId }),
        successMessage: 'Tag Details Deleted successfully',
        successResponse: 'Deleted Successfully',
        showRefusalAs: 'alert',
      },
    },
    actions: [{ label: 'Refresh', icon: 'refresh-outline', run: () => this.refresh() }],
    exports: buildExports({ title: 'Tag-details report', columns: exportColumns }),
  });

  private refresh() {
    void this.dialogs.presentToast('please wait');
    this.tags.reload();
  }
}
