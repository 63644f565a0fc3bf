import { EmptyCells } from '@app/blocks/data-grid/column';
import { loneComma } from '../shared/lone-comma';

/** Shows dashes for missing values. Servers send some of them as 0 or as a lone comma. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };
