import { Component, inject } from '@angular/core';
import { pdf, sheet } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Operator } from '@app/components/operatorform/operator';
import { latest } from '@app/services/latest';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { fileColumns, operatorRegister } from './operator-list';

/** The company's drivers. */
@Component({
  selector: 'app-operator',
  imports: [ListPage],
  template: `<app-list-page heading="Operators" [of]="table" />`,
})
export class OperatorComponent {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  private readonly operators = latest(() => {
    const { companyId } = this.session.user();
    return this.server.list<Operator>(post('/operator/operatorinfo', undefined, { companyId, branchId: companyId }));
  }, []);

  protected readonly table = {
    ...operatorRegister(this.operators),
    empty: { text: '----' },
    exports: [sheet('Operator', fileColumns), pdf('Operator_List', fileColumns)],
  };
}
