import { inject, Injectable } from '@angular/core';
import { ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { Deletions } from '@app/blocks/deletion';
import { Dialogs } from '@app/services/dialogs';
import { htmlToText } from '@app/services/html-to-text';
import { assumedPaths } from '@app/services/server/assumed-paths';
import { get, post, remove, Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { getZoneKind, parseZones, ZoneKind, ZoneRecord } from './zone';

interface ZoneDraft {
  zoneName: string;
  selectValue: ZoneKind;
  /** Its centre and a point of its rim. */
  latLng: string;
}

export type Operation = 'association' | 'disassociation';

/** The zones that the server keeps for a company. */
@Injectable({ providedIn: 'root' })
export class Zones {
  private readonly serverActions = inject(ServerActions);
  private readonly deletions = inject(Deletions);
  private readonly dialogs = inject(Dialogs);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  load(kind: ZoneKind, vin = '') {
    return this.server.parsed(this.listed(kind, vin), parseZones);
  }

  private listed(kind: ZoneKind, vin = '') {
    const [area, path] =
      kind === 'Preferred' ? ['prefer', '/mobile/prefer'] : ['restrict', assumedPaths.restrictedZones];
    const { companyId } = this.session.user();
    return get(path, { compId: companyId, branchId: companyId, area, vechicle: vin });
  }

  save({ zoneName, selectValue, latLng }: ZoneDraft, former?: ZoneRecord) {
    const { companyId, userId } = this.session.user();
    const zone = {
      type: selectValue,
      latLng,
      shape: former?.Shape ?? 'Circle',
      name: zoneName,
      userID: userId,
      ...(former && { id: former.Id }),
      companyID: companyId,
      branchID: companyId,
    };
    const request = post(former ? '/zone/updateshapezone' : '/zone/setshape', zone);
    const said = `Your, Zone ${former ? 'updated' : 'added'} successfully`;
    return this.tell(request, said, 'Zone not saved successfully', {
      howToCheck: `Please check the ${selectValue.toLowerCase()} zones to see whether it was saved.`,
      retryWithoutAsking: !!former,
    });
  }

  assign(vin: string, geoIds: ZoneRecord['Status'][], operation: Operation) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds, operation });
    const failure = `Vehicle not ${operation === 'association' ? 'added' : 'removed'}`;
    return this.tell(request, 'Your,Vehicle updated successfully', failure, inZone);
  }

  removeVehicle({ Vin: vin, Status }: ZoneRecord) {
    const request = post('/zone/geozone/vehicle/associate', { vin, geoIds: [Status], operation: 'disassociation' });
    return this.tell(request, 'Your vehicle disassociated successfully', 'Vehicle not deleted', inZone);
  }

  assignAll(operation: Operation) {
    const request = get('/zone/geozone/allvehicle/associate', { companyid: this.session.user().companyId, operation });
    return this.serverActions.submit(request, {
      accepted: { success: `Successfully ${past[operation]} all vehicles` },
      safeToRepeat: true,
    });
  }

  delete(zone: ZoneRecord) {
    return this.deletions.delete(zone, {
      request: ({ Status: id }) => remove('/zone/deletezone', { id }),
      successMessage: 'Your zone deleted successfully',
      verifyInList: { in: zone => this.listed(getZoneKind(zone)), by: 'Status' },
      loader: false,
    });
  }

  private async tell(
    request: Request,
    said: string,
    failure: string,
    more: Pick<SubmitOptions<string>, 'loader' | 'retryWithoutAsking' | 'reloadIfRefused' | 'howToCheck'>,
  ) {
    const expected = { accepted: { success: said }, refused: '', showAs: 'toast', ...more } as const;
    const { accepted, text } = await this.serverActions.send(request, expected);
    const reason = text && text !== 'failed' ? `${failure}: ${htmlToText(text)}` : failure;
    if (!accepted && text !== undefined) void this.dialogs.presentAlert('Error', reason, 'refusal');
    return accepted;
  }
}

/** Vehicles are in a zone or not, however often that is sent. */
const inZone = { loader: false, retryWithoutAsking: true, reloadIfRefused: true };

const past = { association: 'associated', disassociation: 'disassociated' };
