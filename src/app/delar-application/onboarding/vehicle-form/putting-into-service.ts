import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Refusal } from '@app/components/fleet-form/refusal';
import { Dialogs } from '@app/services/dialogs';
import { plainText } from '@app/services/plain-text';
import { get, post, Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { freeVin, noFreeVin } from '../free-vin';
import {
  assignment,
  changedVehicleRecord,
  checkProblem,
  companyProblem,
  Customer,
  deviceFields,
  FormKind,
  inventoryRecord,
  newCompanyRecords,
  newVehicleRecord,
  Vehicle,
} from './vehicle-records';

const silent = (what: string) => new Refusal(`${what}: the server did not answer. Please try again.`);

interface SentVehicle {
  vin: string;
  vehicle: Vehicle;
}

/**
 * Brings a device to a customer, who may be new, and then into a vehicle. What the server has accepted stays there, so
 * another attempt goes on from that point.
 */
@Injectable()
export class PuttingIntoService {
  private readonly creation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly server = inject(Server);

  /** Companies that were created here. The list that the form began with lacks them. */
  private readonly created = new Set<string>();
  /** The device that was assigned last, with the vehicle that was sent for it and may have arrived. */
  private assigned?: { to: string; sent?: SentVehicle };

  /** A company that still lacks its users is as good as new, though its id is taken. */
  isNew(companyName: string, companies: readonly string[]) {
    const query = { providerName: this.dealer.companyId, companyid: companyName };
    return this.creation.isUnfinished(query) || !(companies.includes(companyName) || this.created.has(companyName));
  }

  /** The first half: the company, and its device in the inventory. Tells what that one knows of the device, if anything. */
  prepare(customer: Customer, kind: FormKind, companies: readonly string[], countryCode?: string) {
    return this.attempt(async () => {
      const { companyName, imeiNo } = customer;
      const records = newCompanyRecords(customer, kind, this.dealer, countryCode);
      const isNew = this.isNew(companyName, companies);
      const problem = isNew && companyProblem(customer);
      if (problem) throw new Refusal(problem);

      const stocked = await this.device(imeiNo);
      const device = { ...customer, ...stocked };
      if (!device.simNo) {
        throw new Refusal(stocked ? 'The inventory has no SIM number of this device' : 'Please enter the SIM number');
      }
      const check = get('/device/validate/info', { companyId: companyName, imeiNo, simcardNo: device.simNo });
      const checked = await this.ask<{ message?: string | string[] }>(check, 'Company, IMEI and SIM were not checked');
      const isOwn = !isNew || this.creation.isUnfinished(records.query);
      const refusal = checkProblem(checked.message, isOwn, !!stocked);
      if (refusal) throw new Refusal(refusal);

      if (isNew) {
        if (!(await this.creation.create(records))) return undefined;
        this.created.add(companyName);
      }
      if (!stocked && imeiNo.length === 15) await this.addToInventory(device, kind);
      return { stocked: await this.device(imeiNo) };
    });
  }

  /** The second half: the device goes to the company and into its vehicle. Tells whether all is done. */
  async fit(customer: Customer, vehicle: Vehicle, kind: FormKind, managers: readonly string[]) {
    const isDone = await this.attempt(async () => {
      const { companyName, imeiNo } = customer;
      const to = `${companyName} ${imeiNo}`;
      if (this.assigned?.to !== to) {
        await this.assign(customer, kind);
        this.assigned = { to };
      }
      const others = this.created.has(companyName) ? [] : managers;
      const { sent } = this.assigned!;
      if (sent && (await this.isTaken(sent.vin))) await this.change(sent, customer, vehicle, others);
      else await this.add(customer, vehicle, kind, others);
      this.assigned = undefined;
      // The device has its vehicle, whatever becomes of its first commands.
      this.server.exchange(get('/device/initial/smsCommands', { imeiNo })).subscribe();
      void this.dialogs.presentToast('Vehicle added Successfully!', 'success');
      return true;
    });
    return !!isDone;
  }

  private async add(customer: Customer, vehicle: Vehicle, kind: FormKind, others: readonly string[]) {
    const vin = await freeVin(customer.companyName, vin => this.isTaken(vin));
    if (!vin) throw new Refusal(noFreeVin);
    this.assigned!.sent = { vin, vehicle };
    const record = newVehicleRecord(customer, vehicle, vin, kind, others);
    const reply = await firstValueFrom(this.server.reply(post('/site/add/vehicle', record)));
    if (!reply.answered) throw silent('The vehicle was not saved');
    if (reply.text === 'persisted') return;
    this.assigned!.sent = undefined;
    throw new Refusal(`The vehicle was not saved: ${plainText(reply.text) || 'the server gave no reason'}`);
  }

  /** It arrived, though its answer was lost. What has been typed since holds. */
  private async change(sent: SentVehicle, customer: Customer, vehicle: Vehicle, others: readonly string[]) {
    if (JSON.stringify(sent.vehicle) === JSON.stringify(vehicle)) return;
    const request = post('/site/update/vehicleinfo', changedVehicleRecord(customer, vehicle, sent.vin, others));
    const answer = await firstValueFrom(this.server.text(request));
    if (answer === null) throw silent('The vehicle was not changed');
    if (answer !== 'U') throw new Refusal(`The vehicle was not changed: ${plainText(answer)}`);
  }

  /** What the inventory knows of a device; nothing where it is not there. */
  async device(imeiNo: string) {
    const found = await firstValueFrom(this.lists.inventoryDevice(imeiNo));
    if (!found) throw silent('The inventory could not be read');
    return found.manufacturerName || found.simCardNo ? deviceFields(found) : undefined;
  }

  private async addToInventory(device: Customer, kind: FormKind) {
    const request = post('/simcard/company/branch/inventory', inventoryRecord(device, kind));
    const { result, simCardNo, imeiNo } = await this.ask<Record<'result' | 'simCardNo' | 'imeiNo', string | undefined>>(
      request,
      'The device was not added to the inventory',
    );
    if (result === 'persisted successfully') return;
    if (simCardNo === 'NotAvailable') throw new Refusal('sim card not available');
    if (imeiNo === 'exists') throw new Refusal('imeiNo already available');
    throw new Refusal(
      simCardNo === 'exists' ? 'simCardNo already exists' : 'The device was not added to the inventory',
    );
  }

  private async assign(customer: Customer, kind: FormKind) {
    const problem = 'There was a problem to assign this Imei, Please check the IMEI and SIM NO';
    const request = post('/simcard/assignimei', [assignment(customer, kind)]);
    const { devicestatus } = await this.ask<{ devicestatus?: string }>(request, 'The IMEI was not assigned');
    if (devicestatus !== 'persisted') throw new Refusal(problem);
    void this.dialogs.presentToast('Your Imei assign successfully', 'success');
  }

  /** "available" means that a vehicle with this VIN is there. */
  private async isTaken(vin: string) {
    const answer = await firstValueFrom(this.server.text(get('/device/validate/vin', { vin })));
    if (answer !== 'available' && answer !== 'notavailable') throw new Refusal('please contact support team');
    return answer === 'available';
  }

  private async ask<T extends object>(request: Request, undone: string) {
    const answer = await firstValueFrom(this.server.record<T>(request));
    if (!answer) throw silent(undone);
    return answer;
  }

  private async attempt<T>(steps: () => Promise<T>) {
    try {
      return await steps();
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      await this.dialogs.presentToast(error.message, 'refusal');
      return undefined;
    }
  }
}
