import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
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
  const answers = inject(Answers);
  return (
    { assetCategory: icon, plateNo, engineno, chassisno }: typeof noVehicle,
    owner: Omit<NewVehicle, 'icon' | 'plateNo' | 'engineno' | 'chassisno'>,
  ) => {
    const vehicle: NewVehicle = { ...owner, icon, plateNo, engineno, chassisno };
    return answers.tell(post('/site/NewVehicleCreation', vehicle), {
      accepted: 'Added Successfully',
      unsure: 'Please check Companies to see whether the vehicle was added.',
      by: 'toast',
      refusedBy: 'alert',
    });
  };
}
