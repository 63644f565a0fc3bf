import { EmptyCells } from '@app/blocks/data-grid/column';
import { loneComma } from '../shared/lone-comma';

/** Shows missing values as dashes. That includes 0 and a lone comma, which servers send for some missing values. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };
