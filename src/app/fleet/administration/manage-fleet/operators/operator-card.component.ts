import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Operator } from '@app/components/operatorform/operator';
import { createOperatorTable } from '@app/components/operatorform/operator-table';
import { OperatorformComponent } from '@app/components/operatorform/operatorform.component';
import { listResource } from '@app/services/server-resource';
import { get, toPathSegments } from '@app/services/server/request';
import { Session } from '@app/services/session/session';

/** The company's drivers as cards, for phones. */
@Component({
  selector: 'app-operator-card',
  imports: [ListPage],
  template: `<app-list-page heading="Operators" [table]="table" />`,
})
export class OperatorCardComponent {
  private readonly session = inject(Session);

  private readonly operators = listResource<Operator>(() => {
    const { companyId, userId } = this.session.user();
    const filter = JSON.stringify({ compnyID: companyId, branchID: companyId, companyNme: userId });
    return get(`/api/vts/company/operator${toPathSegments(filter)}`);
  });

  protected readonly table = createOperatorTable(this.operators, OperatorformComponent);
}
