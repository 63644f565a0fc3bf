import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';

/** A vehicle that a device is fitted into. */
export interface NewVehicle {
  companyId: string;
  imeiNo: string;
  /** The asset category. */
  icon: string;
  plateNo: string;
  engineno: string;
  chassisno: string;
  /** Of a customer without a company. */
  contactNo?: string;
  address?: string;
}

export const noVehicle = { plateNo: '', assetCategory: '', engineno: '', chassisno: '' };

/** Tells whether the vehicle was created. */
export function savingVehicles() {
  const serverActions = inject(ServerActions);
  return (
    { assetCategory: icon, plateNo, engineno, chassisno }: typeof noVehicle,
    owner: Omit<NewVehicle, 'icon' | 'plateNo' | 'engineno' | 'chassisno'>,
  ) => {
    const vehicle: NewVehicle = { ...owner, icon, plateNo, engineno, chassisno };
    return serverActions.submit(post('/site/NewVehicleCreation', vehicle), {
      accepted: 'Added Successfully',
      howToCheck: 'Please check Companies to see whether the vehicle was added.',
      showAs: 'toast',
      showRefusalAs: 'alert',
    });
  };
}
