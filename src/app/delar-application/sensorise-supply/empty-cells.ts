import { EmptyCells } from '@app/blocks/data-grid/column';
import { loneComma } from '../shared/lone-comma';

/** Shows dashes for missing values. Servers send some of these as 0 or a lone comma, so both count as missing. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };
