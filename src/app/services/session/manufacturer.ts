/** The manufacturer's IDs on the servers. */
export const manufacturer = {
  companyId: 'qenta',
  companySuffix: '21',
  /** The back office, which sees all dealers and invoices their service requests. */
  userId: 'qenta-sa',
  /** Sent as `companyId` when a dealer assigns or unassigns vehicles. */
  vehicleOwner: 'qenta-ca',
};
