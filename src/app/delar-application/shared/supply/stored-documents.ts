import { inject, Injectable } from '@angular/core';
import { Dialogs } from '@app/services/dialogs';
import { openLink } from '@app/services/open-link';

/** Opens the documents attached to records, such as invoices. */
@Injectable({ providedIn: 'root' })
export class StoredDocuments {
  private readonly dialogs = inject(Dialogs);

  open(url: string | null) {
    if (!openLink(url)) void this.dialogs.showAlert('Invoice Document Not Uploaded');
  }
}
