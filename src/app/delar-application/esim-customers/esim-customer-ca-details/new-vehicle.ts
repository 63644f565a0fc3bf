import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';

/** A new vehicle and the device installed in it. */
export interface NewVehicle {
  companyId: string;
  imeiNo: string;
  /** The asset category. */
  icon: string;
  plateNo: string;
  engineno: string;
  chassisno: string;
  /** The end user's phone number and address. Both are omitted if the vehicle belongs to a company. */
  contactNo?: string;
  address?: string;
}

export const emptyVehicle = { plateNo: '', assetCategory: '', engineno: '', chassisno: '' };

/** Creates a function that adds a vehicle on the server and returns whether the server confirmed it. */
export function createVehicleSaver() {
  const serverActions = inject(ServerActions);
  return (
    { assetCategory, plateNo, engineno, chassisno }: typeof emptyVehicle,
    ownerAndDevice: Omit<NewVehicle, 'icon' | 'plateNo' | 'engineno' | 'chassisno'>,
  ) => {
    const vehicle: NewVehicle = { ...ownerAndDevice, icon: assetCategory, plateNo, engineno, chassisno };
    return serverActions.submit(post('/site/NewVehicleCreation', vehicle), {
      successResponse: 'Added Successfully',
      noResponseHint: 'Please check Companies to see whether the vehicle was added.',
      showMessageAs: 'toast',
      showRefusalAs: 'alert',
    });
  };
}
