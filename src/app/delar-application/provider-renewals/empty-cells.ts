import { EmptyCells } from '@app/blocks/data-grid/column';
import { loneComma } from '../shared/lone-comma';

/** Dashes for missing values. In place of some of them, the servers send 0. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, loneComma] };
