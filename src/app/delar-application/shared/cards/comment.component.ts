import { Component, input } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { parseJson } from '@app/services/json';
import { post } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { activationStage, CardStage } from './card-stages';
import { EsimDevice } from './esim-device';

interface Comment {
  comment: string;
}

/** Shows the comments of a row in an eSIM list. If a stage is given, the user can add comments. */
@Component({
  selector: 'app-comment',
  imports: [ListPage, recordParts],
  template: `
    <app-list-page popup [heading]="value().imei ? 'Comments on ' + value().imei : heading()" [table]="table">
      @if (nexttab()) {
        <app-record-form noun="comment" [record]="commentForm">
          <app-input label="Comment" [lines]="2" [formField]="commentForm.entries.comment" />
        </app-record-form>
      }
    </app-list-page>
  `,
  styles: `
    @media (min-width: 768px) {
      app-input {
        grid-column: span 2;
      }
    }
  `,
})
export class CommentComponent {
  /** `comment` is JSON text of a list, or empty. */
  readonly value = input<Partial<EsimDevice>>({});
  readonly heading = input('Comment');
  readonly nexttab = input<CardStage>();

  protected readonly table: Table<Comment> = {
    rows: () => {
      const comments = parseJson<unknown>(this.value().comment);
      return isRecordList<Comment>(comments) ? comments : [];
    },
    emptyCells: { text: '--', alsoEmpty: [','] },
    columns: (): Column<Comment>[] => [{ field: 'comment', title: this.heading(), multiline: true }],
  };

  protected readonly commentForm = recordForm({
    defaults: () => ({ comment: '' }),
    request: ({ comment }) => {
      const { iccidno1: iccidno, renewalno, createdby } = this.value();
      const isActivation = this.nexttab() === activationStage;
      return isActivation
        ? post('/esim/saveEsimCAComment', { iccidno, comment, createdby })
        : post('/esim/saveEsimRenewalComment', { renewalno: String(renewalno ?? ''), iccidno, comment, createdby });
    },
    successResponse: {
      'Esim CA Comment Saved Successfully': 'Esim CA Comment Saved Successfully',
      'Esim Renewal Comment Saved Successfully': 'Esim Renewal Comment Saved Successfully',
    },
    howToCheck: 'Please open the comments again to see whether yours was saved.',
    loader: false,
  });
}
