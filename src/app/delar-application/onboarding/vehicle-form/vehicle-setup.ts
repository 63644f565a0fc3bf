import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import {
  generateUnusedVin,
  VehicleRegistration,
  noUnusedVinMessage,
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
  findRegistrationError,
  findCompanyError,
  CustomerDevice,
  buildCustomerAssignment,
  toDeviceFields,
  VehiclePageOptions,
  buildInventoryRecord,
  buildCompanyRecords,
  Vehicle,
} from './vehicle-records';

/**
 * The server's response when we add a device to the inventory. `result` says whether it worked. If it didn't,
 * `simCardNo` or `imeiNo` may say what's wrong with that number.
 */
interface InventoryResponse {
  result?: string;
  simCardNo?: string;
  imeiNo?: string;
}

/** The server's response after a successful vehicle update. */
const vehicleUpdatedText = 'U';

const createNoResponseError = (problem: string) =>
  new VehicleSetupError(`${problem}: the server did not answer. Please try again.`);

/**
 * Sets up a vehicle for a new or existing customer. The first step registers the company and its device, the second
 * assigns the device and adds the vehicle.
 */
@Injectable()
export class VehicleSetup {
  private readonly companyCreation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly vehicleRegistration = inject(VehicleRegistration);
  private readonly dealerLists = inject(DealerLists);
  private readonly server = inject(Server);

  /** IDs of companies created with this form. The form's list of companies may not include them yet. */
  private readonly createdCompanies = new Set<string>();

  /**
   * Whether we still have to create the company, or complete one that an earlier attempt left without all its users.
   */
  isNewCompany(companyName: string, loadedCompanyIds: readonly string[]) {
    if (this.companyCreation.isUnfinished(companyName)) return true;
    return !loadedCompanyIds.includes(companyName) && !this.createdCompanies.has(companyName);
  }

  /**
   * First step: creates the company if it's new, and adds the device to the inventory if it isn't there yet and its
   * IMEI has 15 digits. Returns `undefined` if the step failed. Otherwise, `stockedDevice` contains the device's
   * details from the inventory, or is `undefined` if the device isn't in stock.
   */
  registerCompanyAndDevice(
    customer: CustomerDevice,
    pageOptions: VehiclePageOptions,
    loadedCompanyIds: readonly string[],
    countryCode?: string,
  ) {
    return this.vehicleRegistration.runSteps(async () => {
      const { companyName, imeiNo } = customer;
      const isNewCompany = this.isNewCompany(companyName, loadedCompanyIds);
      const companyError = isNewCompany ? findCompanyError(customer) : undefined;
      if (companyError) throw new VehicleSetupError(companyError);

      const { device, isInStock } = await this.completeDeviceFields(customer);
      await this.checkCompanyAndDevice(device, { isNewCompany, isInStock });

      if (isNewCompany) {
        // If the company was started on another page, it may already have a name. Otherwise, its ID is also its name.
        const name = this.companyCreation.getUnfinishedName(companyName) ?? companyName;
        const records = buildCompanyRecords(customer, name, this.dealer, countryCode);
        if (!(await this.companyCreation.create(records))) return undefined;
        this.createdCompanies.add(companyName);
      }
      // The "Vehicle creation" page also accepts IMEIs that don't have 15 digits, but we don't add those devices to the
      // inventory.
      const isImeiComplete = imeiNo.length === 15;
      const canBeAddedToInventory = !isInStock && isImeiComplete;
      if (canBeAddedToInventory) await this.addToInventory(device, pageOptions);
      return { stockedDevice: await this.loadStockedDevice(imeiNo) };
    });
  }

  /** Throws an error if the server rejects the company name, IMEI or SIM number, or if there's no usable response. */
  private async checkCompanyAndDevice(
    { companyName, imeiNo, simNo }: CustomerDevice,
    { isNewCompany, isInStock }: { isNewCompany: boolean; isInStock: boolean },
  ) {
    const request = get('/device/validate/info', { companyId: companyName, imeiNo, simcardNo: simNo });
    const { message } = await this.requestRecord<{ message?: string | string[] }>(
      request,
      'The company, IMEI and SIM could not be checked',
      ['message'],
    );
    // The server may know an unfinished company from an earlier attempt, even though we still treat it as new.
    const mayCompanyExist = !isNewCompany || this.companyCreation.isUnfinished(companyName);
    const registrationError = findRegistrationError(message, { mayCompanyExist, isInStock });
    if (registrationError) throw new VehicleSetupError(registrationError);
  }

  /**
   * Second step: assigns the device to the company and adds the vehicle. Returns whether the server confirmed both.
   * `dealerManagers` are the fleet managers of the dealer's own company.
   */
  async assignDeviceAndAddVehicle(
    customer: CustomerDevice,
    vehicle: Vehicle,
    pageOptions: VehiclePageOptions,
    dealerManagers: readonly string[],
  ) {
    const isAdded = await this.vehicleRegistration.runSteps(async () => {
      const { companyName, imeiNo } = customer;
      // Don't exclude any managers from the vehicle if the company was created with this form.
      const isJustCreated = this.createdCompanies.has(companyName);
      const managers = isJustCreated ? [] : dealerManagers;
      // If the response to an earlier attempt got lost, the vehicle may already exist. In that case, just update it.
      const addedVin = await this.vehicleRegistration.findAddedVin(companyName, imeiNo);
      if (addedVin) await this.updateVehicle(addedVin, customer, vehicle, managers);
      else {
        await this.assignDevice(customer, pageOptions);
        await this.addVehicle(customer, vehicle, pageOptions, managers);
      }
      this.sendFirstCommands(imeiNo);
      void this.dialogs.presentToast('Vehicle added Successfully!', 'success');
      return true;
    });
    return !!isAdded;
  }

  /**
   * Asks the server to text the device its first commands. We don't wait for the response, because the vehicle is saved
   * even if this fails.
   */
  private sendFirstCommands(imeiNo: string) {
    this.server.sendRaw(get('/device/initial/smsCommands', { imeiNo })).subscribe();
  }

  private async addVehicle(
    customer: CustomerDevice,
    vehicle: Vehicle,
    pageOptions: VehiclePageOptions,
    managers: readonly string[],
  ) {
    const vin = await generateUnusedVin(customer.companyName, vin => this.isVinTaken(vin));
    if (!vin) throw new VehicleSetupError(noUnusedVinMessage);
    const response = await this.vehicleRegistration.addVehicle(
      buildNewVehicle(customer, vehicle, vin, pageOptions, managers),
      customer.imeiNo,
    );
    if (response === undefined) throw createNoResponseError('The vehicle may not have been saved');
    if (response !== 'persisted') {
      throw new VehicleSetupError(`The vehicle was not saved: ${htmlToText(response) || 'the server gave no reason'}`);
    }
  }

  /** Updates a vehicle that an earlier attempt added, because the user may have edited the form since then. */
  private async updateVehicle(vin: string, customer: CustomerDevice, vehicle: Vehicle, managers: readonly string[]) {
    const request = post('/site/update/vehicleinfo', buildVehicleChange(customer, vehicle, vin, managers));
    const response = await firstValueFrom(this.server.loadText(request));
    if (response === null) throw createNoResponseError('The vehicle may not have been changed');
    if (response !== vehicleUpdatedText)
      throw new VehicleSetupError(`The vehicle was not changed: ${htmlToText(response)}`);
  }

  /**
   * Loads a device's details from the inventory. Returns `undefined` if the device isn't in stock, and throws an error
   * if there's no usable response.
   */
  async loadStockedDevice(imeiNo: string) {
    const device = await firstValueFrom(this.dealerLists.loadInventoryDevice(imeiNo));
    if (!device) throw createNoResponseError('The inventory could not be loaded');
    const isInStock = !!device.manufacturerName || !!device.simCardNo;
    return isInStock ? toDeviceFields(device) : undefined;
  }

  /**
   * Merges the form's entries with the device's details from the inventory, which take precedence. Throws an error if
   * there's no usable response or no SIM number.
   */
  private async completeDeviceFields(customer: CustomerDevice) {
    const stockedDevice = await this.loadStockedDevice(customer.imeiNo);
    const isInStock = !!stockedDevice;
    const device = { ...customer, ...stockedDevice };
    if (!device.simNo) {
      throw new VehicleSetupError(
        isInStock ? 'The inventory has no SIM number for this device' : 'Please enter the SIM number',
      );
    }
    return { device, isInStock };
  }

  private async addToInventory(device: CustomerDevice, pageOptions: VehiclePageOptions) {
    const request = post('/simcard/company/branch/inventory', buildInventoryRecord(device, pageOptions));
    const { result, simCardNo, imeiNo } = await this.requestRecord<InventoryResponse>(
      request,
      'The device may not have been added to the inventory',
      ['result', 'simCardNo', 'imeiNo'],
    );
    if (result === 'persisted successfully') return;
    if (simCardNo === 'NotAvailable') throw new VehicleSetupError('sim card not available');
    if (imeiNo === 'exists') throw new VehicleSetupError('imeiNo already available');
    if (simCardNo === 'exists') throw new VehicleSetupError('simCardNo already exists');
    throw new VehicleSetupError('The device was not added to the inventory');
  }

  private async assignDevice(customer: CustomerDevice, pageOptions: VehiclePageOptions) {
    // Look up the device again. If the user has just changed the IMEI, the form may still be waiting for the details.
    const { device } = await this.completeDeviceFields(customer);
    await this.vehicleRegistration.assignDevice(
      buildCustomerAssignment(device, pageOptions),
      'There was a problem to assign this Imei, Please check the IMEI and SIM NO',
      createNoResponseError('The IMEI may not have been assigned').message,
    );
    void this.dialogs.presentToast('Your Imei assign successfully', 'success');
  }

  private async isVinTaken(vin: string) {
    const isTaken = await this.vehicleRegistration.isVinTaken(vin);
    if (isTaken === undefined) throw new VehicleSetupError('please contact support team');
    return isTaken;
  }

  private async requestRecord<T extends object>(
    request: Request,
    failureMessage: string,
    expectedKeys: (keyof T & string)[],
  ) {
    const response = await firstValueFrom(this.server.loadRecord<T>(request, { anyOf: expectedKeys }));
    if (!response) throw createNoResponseError(failureMessage);
    return response;
  }
}
