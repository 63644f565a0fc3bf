import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { ServerResource, listResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { Operator, operatorDeletion } from './operator';

const nameColumn: FieldColumn<Operator> = { field: 'name', title: 'Operator Name' };
const contactColumn: FieldColumn<Operator> = { field: 'telNo', title: 'Contact' };
const addressColumn: FieldColumn<Operator> = { field: 'address', title: 'Address Line' };
const cityColumn: FieldColumn<Operator> = { field: 'address2', title: 'City' };
const plateColumn: FieldColumn<Operator> = { field: 'plateNo', title: 'Plate No' };
const countryColumn: FieldColumn<Operator> = { field: 'nationality', title: 'Country' };
const emailColumn: FieldColumn<Operator> = { field: 'eMailAddress', title: 'Email Address' };
const licenceColumn: FieldColumn<Operator> = { field: 'licenseNo', title: 'Licence' };
const licenceExpiryColumn: FieldColumn<Operator> = {
  field: 'licenseExpiry',
  title: 'Licence Expiry Date',
  kind: 'date',
};
const emergencyContactColumn = (title: string): FieldColumn<Operator> => ({ field: 'emergencyContactNo', title });

export const operatorColumns = [
  nameColumn,
  contactColumn,
  addressColumn,
  cityColumn,
  plateColumn,
  countryColumn,
  emailColumn,
  emergencyContactColumn('Emergency ContactNo'),
  licenceColumn,
  licenceExpiryColumn,
];

export function operatorsResource() {
  const session = inject(Session);
  return listResource<Operator>(() => {
    const { companyId } = session.user();
    return post('/operator/operatorinfo', undefined, { companyId, branchId: companyId });
  });
}

/** Creates a table for adding, editing and deleting a company's operators. */
export function createOperatorTable(
  rows: ServerResource<readonly Operator[]>,
  form: Type<{ value: InputSignal<Operator | undefined> }>,
) {
  const rights = inject(Rights);
  return crudTable<Operator>({
    rows,
    key: 'operatorID',
    emptyMessage: 'No operators',
    emptyCells: { text: '----' },
    columns: [
      nameColumn,
      contactColumn,
      addressColumn,
      cityColumn,
      emailColumn,
      countryColumn,
      emergencyContactColumn('Emergency Contact No'),
      licenceColumn,
      licenceExpiryColumn,
    ],
    form,
    removal: {
      when: () => rights.can('Delete'),
      confirmation: { header: 'delete ', message: 'Are you sure you want to delete?' },
      deletion: operatorDeletion,
    },
    card: {
      headingField: 'name',
      detailColumns: [contactColumn, plateColumn, emailColumn, licenceColumn, licenceExpiryColumn],
      emptyCells: { text: '-NA-', alsoEmpty: [0, false] },
    },
  });
}
