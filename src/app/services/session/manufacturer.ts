/** Ids of the manufacturer's accounts on the servers. */
export const manufacturer = {
  companyId: 'qenta',
  companySuffix: '21',
  /** The back office, which sees all dealers and creates the invoices. */
  userId: 'qenta-sa',
  /** The account in whose name vehicles are assigned to dealers. */
  vehicleOwner: 'qenta-ca',
};
