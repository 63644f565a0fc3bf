/** The maker of the devices, from whom all dealers buy, as the servers know it. */
export const manufacturer = {
  companyId: 'qenta',
  companySuffix: '21',
  /** The back office's login, which sees all dealers and makes the invoices. */
  userId: 'qenta-sa',
  /** The login on whose behalf vehicles are assigned to dealers. */
  vehicleOwner: 'qenta-ca',
};
