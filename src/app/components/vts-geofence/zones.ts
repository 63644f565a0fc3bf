import { inject, Injectable } from '@angular/core';
import { ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { Deletions } from '@app/blocks/deletion';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { serverPaths } from '@app/services/server/server-paths';
import { get, post, remove, Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { getZoneType, parseZones, ZoneType, ZoneRecord } from './zone';

/** The parts of a zone that the user can edit. */
interface ZoneChange {
  zoneName: string;
  zoneType: ZoneType;
  /** The zone's bounds, in the same format as `ZoneRecord.Latlng`. */
  latLng: string;
}

export type AssociationChange = 'association' | 'disassociation';

const listRequests: Record<ZoneType, { area: string; path: string }> = {
  Preferred: { area: 'prefer', path: '/mobile/prefer' },
  Restricted: { area: 'restrict', path: serverPaths.restrictedZones },
};

/** Suppresses the default message when the server refuses a change, because `Zones` shows its own. */
const noGeneralMessage = '';
const refusalWithoutReason = 'failed';

@Injectable({ providedIn: 'root' })
export class Zones {
  private readonly serverActions = inject(ServerActions);
  private readonly deletions = inject(Deletions);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  load(zoneType: ZoneType, vin?: string) {
    return this.server.loadParsed(this.buildListRequest(zoneType, vin), parseZones);
  }

  private buildListRequest(zoneType: ZoneType, vin = '') {
    const { area, path } = listRequests[zoneType];
    const { companyId } = this.session.user();
    return get(path, { compId: companyId, branchId: companyId, area, vechicle: vin });
  }

  /** Adds a zone, or updates the `editedZone` if there is one. */
  save({ zoneName, zoneType, latLng }: ZoneChange, editedZone?: ZoneRecord) {
    const { companyId, userId } = this.session.user();
    const idOfEditedZone = editedZone ? { id: editedZone.Id } : {};
    const zone = {
      type: zoneType,
      latLng,
      // The form turns every zone whose bounds have changed into a circle.
      shape: (latLng === editedZone?.Latlng && editedZone.Shape) || 'Circle',
      name: zoneName,
      userID: userId,
      ...idOfEditedZone,
      companyID: companyId,
      branchID: companyId,
    };
    const request = post(editedZone ? '/zone/updateshapezone' : '/zone/setshape', zone);
    const successMessage = `Your, Zone ${editedZone ? 'updated' : 'added'} successfully`;
    return this.submit(request, successMessage, 'Zone not saved successfully', {
      noResponseHint: `Please check the ${zoneType.toLowerCase()} zones to see whether it was saved.`,
      skipRetryConfirmation: !!editedZone,
    });
  }

  changeAssociations(vin: string, zoneIds: ZoneRecord['Status'][], operation: AssociationChange) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds: zoneIds, operation });
    const errorMessage = `Vehicle not ${operation === 'association' ? 'added' : 'removed'}`;
    return this.submit(request, 'Your,Vehicle updated successfully', errorMessage, associationOptions);
  }

  removeVehicle({ Vin: vin, Status: zoneId }: ZoneRecord) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds: [zoneId], operation: 'disassociation' });
    const successMessage = 'Your vehicle disassociated successfully';
    return this.submit(request, successMessage, 'Vehicle not deleted', associationOptions);
  }

  /** Associates all vehicles with all zones, or removes them from all zones. */
  changeAllAssociations(operation: AssociationChange) {
    const request = get('/zone/geozone/allvehicle/associate', { companyid: this.session.user().companyId, operation });
    const participle = operation === 'association' ? 'associated' : 'disassociated';
    return this.serverActions.submit(request, {
      successResponse: { success: `Successfully ${participle} all vehicles` },
      isIdempotent: true,
    });
  }

  delete(zone: ZoneRecord) {
    return this.deletions.delete(zone, {
      request: ({ Status: id }) => remove('/zone/deletezone', { id }),
      successMessage: 'Your zone deleted successfully',
      verifyInList: { listRequest: zone => this.buildListRequest(getZoneType(zone)), idField: 'Status' },
      loader: false,
    });
  }

  /**
   * Sends a change and shows the user the outcome: `successMessage`, or `errorMessage` along with the server's reason,
   * if it gives one. If there is no clear response, `ServerActions` shows its own message. Returns whether the server
   * confirmed the change.
   */
  private async submit(
    request: Request,
    successMessage: string,
    errorMessage: string,
    options: Pick<SubmitOptions<string>, 'loader' | 'skipRetryConfirmation' | 'reloadIfRefused' | 'noResponseHint'>,
  ) {
    const { accepted, text: responseText } = await this.serverActions.send(request, {
      successResponse: { success: successMessage },
      refusalMessages: noGeneralMessage,
      showMessageAs: 'toast',
      ...options,
    });
    const isRefused = !accepted && responseText !== undefined;
    if (isRefused) {
      const hasReason = responseText && responseText !== refusalWithoutReason;
      const message = hasReason ? `${errorMessage}: ${htmlToText(responseText)}` : errorMessage;
      void this.dialogs.presentAlert('Error', message, 'error');
    }
    return accepted;
  }
}

/**
 * Adding a vehicle to a zone twice, or removing it twice, does no harm, so we don't ask for confirmation before a
 * retry.
 */
const associationOptions = { loader: false, skipRetryConfirmation: true, reloadIfRefused: true };
