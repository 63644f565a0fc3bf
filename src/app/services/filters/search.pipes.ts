import { Injectable, Pipe, PipeTransform } from '@angular/core';
import { createTextFilter } from './text-filter';

@Pipe({ name: 'search' })
export class SearchPipe implements PipeTransform {
  readonly transform = createTextFilter({ plateNo: 'code' });
}

@Pipe({ name: 'searchuser' })
export class SearchuserPipe implements PipeTransform {
  readonly transform = createTextFilter({ userName: 'words', contact: 'code' });
}

@Pipe({ name: 'searchReport' })
export class SearchReportService implements PipeTransform {
  readonly transform = createTextFilter({ plateNo: 'code', operator: 'code' });
}

@Injectable({ providedIn: 'root' })
@Pipe({ name: 'searchmanage' })
export class SearchManageFleetsService implements PipeTransform {
  readonly transform = createTextFilter({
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
  readonly transform = createTextFilter({ companyName: 'words', plateno: 'words', imei: 'words' });
}

/** Finds devices by their IMEI, or dealers by their name. */
@Pipe({ name: 'searchDealerStock' })
export class SearchDealerStockPipe implements PipeTransform {
  readonly transform = createTextFilter({ imeiNo: 'code', name: 'words' });
}

@Pipe({ name: 'assigndealer' })
export class AssigndealerPipe extends SearchDealerStockPipe implements PipeTransform {}

@Pipe({ name: 'searchDealerAssign' })
export class SearchDealerAssignPipe implements PipeTransform {
  readonly transform = createTextFilter({ imei: 'code', name: 'words' });
}
