import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import {
  findFreeVin,
  VehicleRegistration,
  noFreeVinMessage,
  VehicleSetupError,
} from '@app/components/vehicle-registration/vehicle-registration';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { get, post, Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { CompanyCreation } from '../../shared/companies/company-creation';
import {
  buildNewVehicle,
  buildVehicleChange,
  findCheckError,
  findCompanyError,
  Customer,
  buildDealerAssignment,
  toDeviceFields,
  FormKind,
  buildInventoryRecord,
  buildCompanyRecords,
  Vehicle,
} from './vehicle-records';

const createNoResponseError = (what: string) =>
  new VehicleSetupError(`${what}: the server did not answer. Please try again.`);

/** Brings a device to a customer, who may be new, and then into a vehicle. */
@Injectable()
export class VehicleSetup {
  private readonly creation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly vehicleRegistration = inject(VehicleRegistration);
  private readonly lists = inject(DealerLists);
  private readonly server = inject(Server);

  /** Companies that were created here. The list that the form began with lacks them. */
  private readonly createdCompanies = new Set<string>();

  /** A company that still lacks its users is as good as new, though its id is taken. */
  isNew(companyName: string, companies: readonly string[]) {
    return (
      this.creation.isUnfinished(companyName) ||
      !(companies.includes(companyName) || this.createdCompanies.has(companyName))
    );
  }

  /** The first half: the company, and its device in the inventory. Tells what that one knows of the device, if anything. */
  registerCompanyAndDevice(customer: Customer, kind: FormKind, companies: readonly string[], countryCode?: string) {
    return this.vehicleRegistration.runSteps(async () => {
      const { companyName, imeiNo } = customer;
      const records = buildCompanyRecords(customer, this.dealer, countryCode);
      const isNew = this.isNew(companyName, companies);
      const problem = isNew && findCompanyError(customer);
      if (problem) throw new VehicleSetupError(problem);

      const { device, stocked } = await this.completeDeviceFields(customer);
      const check = get('/device/validate/info', {
        companyId: companyName,
        imeiNo,
        simcardNo: device.simNo,
      });
      const checked = await this.loadRecord<{ message?: string | string[] }>(
        check,
        'The company, IMEI and SIM could not be checked',
        ['message'],
      );
      const isOwn = !isNew || this.creation.isUnfinished(companyName);
      const refusal = findCheckError(checked.message, isOwn, !!stocked);
      if (refusal) throw new VehicleSetupError(refusal);

      if (isNew) {
        if (!(await this.creation.create(records))) return undefined;
        this.createdCompanies.add(companyName);
      }
      if (!stocked && imeiNo.length === 15) await this.addToInventory(device, kind);
      return { stocked: await this.loadStockedDevice(imeiNo) };
    });
  }

  /** The second half: the device goes to the company and into its vehicle. Tells whether all is done. */
  async assignDeviceAndAddVehicle(customer: Customer, vehicle: Vehicle, kind: FormKind, managers: readonly string[]) {
    const isDone = await this.vehicleRegistration.runSteps(async () => {
      const { companyName, imeiNo } = customer;
      const others = this.createdCompanies.has(companyName) ? [] : managers;
      const arrivedVin = await this.vehicleRegistration.findAddedVin(companyName, imeiNo);
      if (arrivedVin) await this.updateVehicle(arrivedVin, customer, vehicle, others);
      else {
        await this.assignDevice(customer, kind);
        await this.addVehicle(customer, vehicle, kind, others);
      }
      // The device has its vehicle, whatever becomes of its first commands.
      this.server.exchange(get('/device/initial/smsCommands', { imeiNo })).subscribe();
      void this.dialogs.presentToast('Vehicle added Successfully!', 'success');
      return true;
    });
    return !!isDone;
  }

  private async addVehicle(customer: Customer, vehicle: Vehicle, kind: FormKind, others: readonly string[]) {
    const vin = await findFreeVin(customer.companyName, vin => this.isTaken(vin));
    if (!vin) throw new VehicleSetupError(noFreeVinMessage);
    const answer = await this.vehicleRegistration.addVehicle(
      buildNewVehicle(customer, vehicle, vin, kind, others),
      customer.imeiNo,
    );
    if (answer === undefined) throw createNoResponseError('The vehicle may not have been saved');
    if (answer !== 'persisted') {
      throw new VehicleSetupError(`The vehicle was not saved: ${htmlToText(answer) || 'the server gave no reason'}`);
    }
  }

  /** It arrived, though its answer was lost. What has been typed since holds. */
  private async updateVehicle(vin: string, customer: Customer, vehicle: Vehicle, others: readonly string[]) {
    const request = post('/site/update/vehicleinfo', buildVehicleChange(customer, vehicle, vin, others));
    const answer = await firstValueFrom(this.server.text(request));
    if (answer === null) throw createNoResponseError('The vehicle may not have been changed');
    if (answer !== 'U') throw new VehicleSetupError(`The vehicle was not changed: ${htmlToText(answer)}`);
  }

  /** What the inventory knows of a device; nothing where it is not there. */
  async loadStockedDevice(imeiNo: string) {
    const found = await firstValueFrom(this.lists.inventoryDevice(imeiNo));
    if (!found) throw createNoResponseError('The inventory could not be loaded');
    return found.manufacturerName || found.simCardNo ? toDeviceFields(found) : undefined;
  }

  /** What the inventory knows of the device goes before what the form holds. */
  private async completeDeviceFields(customer: Customer) {
    const stocked = await this.loadStockedDevice(customer.imeiNo);
    const device = { ...customer, ...stocked };
    if (!device.simNo) {
      throw new VehicleSetupError(
        stocked ? 'The inventory has no SIM number for this device' : 'Please enter the SIM number',
      );
    }
    return { device, stocked };
  }

  private async addToInventory(device: Customer, kind: FormKind) {
    const request = post('/simcard/company/branch/inventory', buildInventoryRecord(device, kind));
    const { result, simCardNo, imeiNo } = await this.loadRecord<
      Record<'result' | 'simCardNo' | 'imeiNo', string | undefined>
    >(request, 'The device may not have been added to the inventory', ['result', 'simCardNo', 'imeiNo']);
    if (result === 'persisted successfully') return;
    if (simCardNo === 'NotAvailable') throw new VehicleSetupError('sim card not available');
    if (imeiNo === 'exists') throw new VehicleSetupError('imeiNo already available');
    throw new VehicleSetupError(
      simCardNo === 'exists' ? 'simCardNo already exists' : 'The device was not added to the inventory',
    );
  }

  private async assignDevice(customer: Customer, kind: FormKind) {
    // The form lacks the device's fields while it still waits for them, say after another IMEI was typed and taken back.
    const { device } = await this.completeDeviceFields(customer);
    await this.vehicleRegistration.assignDevice(
      buildDealerAssignment(device, kind),
      'There was a problem to assign this Imei, Please check the IMEI and SIM NO',
      createNoResponseError('The IMEI may not have been assigned').message,
    );
    void this.dialogs.presentToast('Your Imei assign successfully', 'success');
  }

  private async isTaken(vin: string) {
    const isTaken = await this.vehicleRegistration.isVinTaken(vin);
    if (isTaken === undefined) throw new VehicleSetupError('please contact support team');
    return isTaken;
  }

  private async loadRecord<T extends object>(request: Request, undone: string, known: (keyof T & string)[]) {
    const answer = await firstValueFrom(this.server.record<T>(request, known));
    if (!answer) throw createNoResponseError(undone);
    return answer;
  }
}
