import { EmptyCells } from '@app/blocks/data-grid/column';
import { loneComma } from '../shared/lone-comma';

/** Shows missing values as dashes. The servers send some missing values as 0 or as a comma. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };
