import { inject, InputSignal, Type } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { crudTable } from '@app/blocks/list-page/crud-table';
import { ServerResource, listResource } from '@app/services/server-resource';
import { post } from '@app/services/server/request';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { Operator, operatorDeletion } from './operator';

const name: FieldColumn<Operator> = { field: 'name', title: 'Operator Name' };
const contact: FieldColumn<Operator> = { field: 'telNo', title: 'Contact' };
const address: FieldColumn<Operator> = { field: 'address', title: 'Address Line' };
const city: FieldColumn<Operator> = { field: 'address2', title: 'City' };
const plate: FieldColumn<Operator> = { field: 'plateNo', title: 'Plate No' };
const country: FieldColumn<Operator> = { field: 'nationality', title: 'Country' };
const email: FieldColumn<Operator> = { field: 'eMailAddress', title: 'Email Address' };
const licence: FieldColumn<Operator> = { field: 'licenseNo', title: 'Licence' };
const expiry: FieldColumn<Operator> = { field: 'licenseExpiry', title: 'Licence Expiry Date', kind: 'date' };
const emergency = (title: string): FieldColumn<Operator> => ({ field: 'emergencyContactNo', title });

export const operatorColumns = [
  name,
  contact,
  address,
  city,
  plate,
  country,
  email,
  emergency('Emergency ContactNo'),
  licence,
  expiry,
];

export function companyOperators() {
  const session = inject(Session);
  return listResource<Operator>(() => {
    const { companyId } = session.user();
    return post('/operator/operatorinfo', undefined, { companyId, branchId: companyId });
  });
}

/** The drivers of a company. */
export function operatorRegister(
  rows: ServerResource<readonly Operator[]>,
  form: Type<{ value: InputSignal<Operator | undefined> }>,
) {
  const rights = inject(Rights);
  return crudTable<Operator>({
    rows,
    key: 'operatorID',
    emptyMessage: 'No operators',
    emptyCells: { text: '----' },
    columns: [name, contact, address, city, email, country, emergency('Emergency Contact No'), licence, expiry],
    form,
    removal: {
      when: () => rights.can('Delete'),
      ask: { header: 'delete ', message: 'Are you sure you want to delete?' },
      deletion: operatorDeletion,
    },
    card: {
      headingField: 'name',
      detailColumns: [contact, plate, email, licence, expiry],
      emptyCells: { text: '-NA-', alsoEmpty: [0, false] },
    },
  });
}
