import { EmptyCells } from '@app/blocks/data-grid/column';
import { loneComma } from '../shared/lone-comma';

/** Shows dashes for missing values, some of which the servers send as 0. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };
