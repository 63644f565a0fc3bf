import { inject, Injectable } from '@angular/core';
import { ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { Deletions } from '@app/blocks/deletion';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get, post, remove, Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { getZoneKind, parseZones, ZoneKind, ZoneRecord } from './zone';

interface ZoneChange {
  zoneName: string;
  selectValue: ZoneKind;
  /** Centre and a point on the edge, in the servers' format. */
  latLng: string;
}

export type Operation = 'association' | 'disassociation';

/** Loads and changes the zones of a company. */
@Injectable({ providedIn: 'root' })
export class Zones {
  private readonly serverActions = inject(ServerActions);
  private readonly deletions = inject(Deletions);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  load(kind: ZoneKind, vin = '') {
    return this.server.loadParsed(this.buildListRequest(kind, vin), parseZones);
  }

  private buildListRequest(kind: ZoneKind, vin = '') {
    const [area, path] =
      kind === 'Preferred' ? ['prefer', '/mobile/prefer'] : ['restrict', provisionalPaths.restrictedZones];
    const { companyId } = this.session.user();
    return get(path, { compId: companyId, branchId: companyId, area, vechicle: vin });
  }

  /** Adds a zone, or changes the `editedZone`. */
  save({ zoneName, selectValue, latLng }: ZoneChange, editedZone?: ZoneRecord) {
    const { companyId, userId } = this.session.user();
    const zone = {
      type: selectValue,
      latLng,
      shape: editedZone?.Shape ?? 'Circle',
      name: zoneName,
      userID: userId,
      ...(editedZone && { id: editedZone.Id }),
      companyID: companyId,
      branchID: companyId,
    };
    const request = post(editedZone ? '/zone/updateshapezone' : '/zone/setshape', zone);
    const successMessage = `Your, Zone ${editedZone ? 'updated' : 'added'} successfully`;
    return this.submit(request, successMessage, 'Zone not saved successfully', {
      howToCheck: `Please check the ${selectValue.toLowerCase()} zones to see whether it was saved.`,
      retryWithoutAsking: !!editedZone,
    });
  }

  /** Associates a vehicle with zones, or removes it from them. */
  assign(vin: string, geoIds: ZoneRecord['Status'][], operation: Operation) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds, operation });
    const errorMessage = `Vehicle not ${operation === 'association' ? 'added' : 'removed'}`;
    return this.submit(request, 'Your,Vehicle updated successfully', errorMessage, associationOptions);
  }

  /** Removes the vehicle of the record from its zone. */
  removeVehicle({ Vin: vin, Status }: ZoneRecord) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds: [Status], operation: 'disassociation' });
    const successMessage = 'Your vehicle disassociated successfully';
    return this.submit(request, successMessage, 'Vehicle not deleted', associationOptions);
  }

  /** Associates all vehicles with all zones, or removes them from all zones. */
  assignAll(operation: Operation) {
    const request = get('/zone/geozone/allvehicle/associate', { companyid: this.session.user().companyId, operation });
    const participle = operation === 'association' ? 'associated' : 'disassociated';
    return this.serverActions.submit(request, {
      successResponse: { success: `Successfully ${participle} all vehicles` },
      safeToRepeat: true,
    });
  }

  delete(zone: ZoneRecord) {
    return this.deletions.delete(zone, {
      request: ({ Status: id }) => remove('/zone/deletezone', { id }),
      successMessage: 'Your zone deleted successfully',
      verifyInList: { listRequest: zone => this.buildListRequest(getZoneKind(zone)), idField: 'Status' },
      loader: false,
    });
  }

  /** Sends a change and tells the user the outcome. A refusal is shown as `errorMessage`, with the server's text. */
  private async submit(
    request: Request,
    successMessage: string,
    errorMessage: string,
    options: Pick<SubmitOptions<string>, 'loader' | 'retryWithoutAsking' | 'reloadIfRefused' | 'howToCheck'>,
  ) {
    const { accepted, text } = await this.serverActions.send(request, {
      successResponse: { success: successMessage },
      refusalMessages: '',
      showMessageAs: 'toast',
      ...options,
    });
    const isRefused = !accepted && text !== undefined;
    if (isRefused) {
      // "failed" gives no reason.
      const reason = text && text !== 'failed' ? `${errorMessage}: ${htmlToText(text)}` : errorMessage;
      void this.dialogs.presentAlert('Error', reason, 'refusal');
    }
    return accepted;
  }
}

/** Associations are idempotent, so they can be sent again without a question. */
const associationOptions = { loader: false, retryWithoutAsking: true, reloadIfRefused: true };
