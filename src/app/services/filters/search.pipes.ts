import { Injectable, Pipe, PipeTransform } from '@angular/core';
import { createFirstFieldFilter } from './text-filter';

@Pipe({ name: 'search' })
export class SearchPipe implements PipeTransform {
  readonly transform = createFirstFieldFilter({ plateNo: 'code' });
}

@Pipe({ name: 'searchuser' })
export class SearchuserPipe implements PipeTransform {
  readonly transform = createFirstFieldFilter({ userName: 'words', contact: 'code' });
}

@Pipe({ name: 'searchReport' })
export class SearchReportService implements PipeTransform {
  readonly transform = createFirstFieldFilter({ plateNo: 'code', operator: 'code' });
}

@Injectable({ providedIn: 'root' })
@Pipe({ name: 'searchmanage' })
export class SearchManageFleetsService implements PipeTransform {
  readonly transform = createFirstFieldFilter({
    name: 'words',
    email: 'words',
    companyName: 'words',
    type: 'words',
    state: 'words',
    companyId: 'words',
    plateNo: 'words',
    imeiNo: 'words',
    make: 'words',
    model: 'words',
    icon: 'words',
  });
}

@Injectable({ providedIn: 'root' })
@Pipe({ name: 'searchDealer' })
export class SearchFilterService implements PipeTransform {
  readonly transform = createFirstFieldFilter({ companyName: 'words', plateno: 'words', imei: 'words' });
}

/** Finds devices by IMEI and dealers by name. */
@Pipe({ name: 'searchDealerStock' })
export class SearchDealerStockPipe implements PipeTransform {
  readonly transform = createFirstFieldFilter({ imeiNo: 'code', name: 'words' });
}

@Pipe({ name: 'assigndealer' })
export class AssigndealerPipe extends SearchDealerStockPipe implements PipeTransform {}

@Pipe({ name: 'searchDealerAssign' })
export class SearchDealerAssignPipe implements PipeTransform {
  readonly transform = createFirstFieldFilter({ imei: 'code', name: 'words' });
}
