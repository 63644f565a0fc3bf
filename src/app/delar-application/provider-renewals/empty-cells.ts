import { EmptyCells } from '@app/blocks/data-grid/column';

/** Dashes for missing values. In place of some of them, the servers send 0 or a single comma. */
export const missingValueDashes: EmptyCells = { text: '---', alsoEmpty: [0, ','] };
