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
import { loneComma } from '../lone-comma';
import { showAsReceived } from '../show-as-received';

interface Comment {
  comment: string;
}

/** Shows the comments on a row of an eSIM list. Users can only add comments if the caller passes a stage. */
@Component({
  selector: 'app-comment',
  imports: [ListPage, recordParts],
  template: `
    <app-list-page popup [heading]="device().imei ? 'Comments on ' + device().imei : heading()" [table]="table">
      @if (stage()) {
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
  /** The device to show comments for. Its `comment` field is a JSON string with a list of comments, or empty. */
  readonly value = input<Partial<EsimDevice>>({});
  protected readonly device = this.value;
  readonly heading = input('Comment');
  readonly nexttab = input<CardStage>();
  protected readonly stage = this.nexttab;

  protected readonly table: Table<Comment> = {
    rows: () => {
      const comments = parseJson<unknown>(this.device().comment);
      return isRecordList<Comment>(comments) ? comments : [];
    },
    emptyCells: { text: '--', alsoEmpty: [loneComma] },
    columns: (): Column<Comment>[] => [{ field: 'comment', title: this.heading(), multiline: true }],
  };

  protected readonly commentForm = recordForm({
    defaults: () => ({ comment: '' }),
    request: ({ comment }) => {
      // The server expects `createdby` to be the user who created the service request, not the one commenting on it.
      const { iccidno1: iccidno, renewalno, createdby: requestCreator } = this.device();
      return this.stage() === activationStage
        ? post('/esim/saveEsimCAComment', { iccidno, comment, createdby: requestCreator })
        : post('/esim/saveEsimRenewalComment', {
            renewalno: String(renewalno ?? ''),
            iccidno,
            comment,
            createdby: requestCreator,
          });
    },
    successResponse: showAsReceived('Esim CA Comment Saved Successfully', 'Esim Renewal Comment Saved Successfully'),
    noResponseHint: 'Please open the comments again to see whether yours was saved.',
    loader: false,
  });
}
