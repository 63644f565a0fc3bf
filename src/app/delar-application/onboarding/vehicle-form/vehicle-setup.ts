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

/** Registers a new or existing customer with a device, then assigns the device and adds the vehicle. */
@Injectable()
export class VehicleSetup {
  private readonly companyCreation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly vehicleRegistration = inject(VehicleRegistration);
  private readonly dealerLists = inject(DealerLists);
  private readonly server = inject(Server);

  /** Companies created by this form. They are missing in the list of companies that the form has loaded. */
  private readonly createdCompanies = new Set<string>();

  /** Whether the company must be created. This includes companies that exist but still lack users. */
  isNew(companyName: string, companies: readonly string[]) {
    return (
      this.companyCreation.isUnfinished(companyName) ||
      !(companies.includes(companyName) || this.createdCompanies.has(companyName))
    );
  }

  /**
   * First step: creates the company if it is new, and adds the device to the inventory if it is missing there. Returns
   * the inventory's data of the device as `stocked`, or `undefined` if the step failed.
   */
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
      const isOwn = !isNew || this.companyCreation.isUnfinished(companyName);
      const refusal = findCheckError(checked.message, isOwn, !!stocked);
      if (refusal) throw new VehicleSetupError(refusal);

      if (isNew) {
        if (!(await this.companyCreation.create(records))) return undefined;
        this.createdCompanies.add(companyName);
      }
      if (!stocked && imeiNo.length === 15) await this.addToInventory(device, kind);
      return { stocked: await this.loadStockedDevice(imeiNo) };
    });
  }

  /** Second step: assigns the device to the company and adds its vehicle. Returns whether both succeeded. */
  async assignDeviceAndAddVehicle(customer: Customer, vehicle: Vehicle, kind: FormKind, managers: readonly string[]) {
    const isDone = await this.vehicleRegistration.runSteps(async () => {
      const { companyName, imeiNo } = customer;
      // A company created by this form has no other fleet managers yet.
      const companyManagers = this.createdCompanies.has(companyName) ? [] : managers;
      // An earlier attempt whose response was lost may have added the vehicle.
      const addedVin = await this.vehicleRegistration.findAddedVin(companyName, imeiNo);
      if (addedVin) await this.updateVehicle(addedVin, customer, vehicle, companyManagers);
      else {
        await this.assignDevice(customer, kind);
        await this.addVehicle(customer, vehicle, kind, companyManagers);
      }
      // Don't wait for the first commands to the device: the vehicle is saved even if they fail.
      this.server.sendRaw(get('/device/initial/smsCommands', { imeiNo })).subscribe();
      void this.dialogs.presentToast('Vehicle added Successfully!', 'success');
      return true;
    });
    return !!isDone;
  }

  private async addVehicle(customer: Customer, vehicle: Vehicle, kind: FormKind, managers: readonly string[]) {
    const vin = await findFreeVin(customer.companyName, vin => this.isTaken(vin));
    if (!vin) throw new VehicleSetupError(noFreeVinMessage);
    const response = await this.vehicleRegistration.addVehicle(
      buildNewVehicle(customer, vehicle, vin, kind, managers),
      customer.imeiNo,
    );
    if (response === undefined) throw createNoResponseError('The vehicle may not have been saved');
    if (response !== 'persisted') {
      throw new VehicleSetupError(`The vehicle was not saved: ${htmlToText(response) || 'the server gave no reason'}`);
    }
  }

  /** Updates a vehicle that an earlier attempt has added, because the user may have edited the form since. */
  private async updateVehicle(vin: string, customer: Customer, vehicle: Vehicle, managers: readonly string[]) {
    const request = post('/site/update/vehicleinfo', buildVehicleChange(customer, vehicle, vin, managers));
    const response = await firstValueFrom(this.server.loadText(request));
    if (response === null) throw createNoResponseError('The vehicle may not have been changed');
    if (response !== 'U') throw new VehicleSetupError(`The vehicle was not changed: ${htmlToText(response)}`);
  }

  /**
   * Returns the inventory's data of a device, or `undefined` if the device is not in stock. Throws if there is no
   * response.
   */
  async loadStockedDevice(imeiNo: string) {
    const device = await firstValueFrom(this.dealerLists.loadInventoryDevice(imeiNo));
    if (!device) throw createNoResponseError('The inventory could not be loaded');
    return device.manufacturerName || device.simCardNo ? toDeviceFields(device) : undefined;
  }

  /** Completes the form's entries with the inventory's data of the device, which takes precedence. */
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
    // Load the device's data again, because the form may still be waiting for it, for example after a change of the
    // IMEI.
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

  private async loadRecord<T extends object>(
    request: Request,
    failureMessage: string,
    expectedKeys: (keyof T & string)[],
  ) {
    const response = await firstValueFrom(this.server.loadRecord<T>(request, expectedKeys));
    if (!response) throw createNoResponseError(failureMessage);
    return response;
  }
}
