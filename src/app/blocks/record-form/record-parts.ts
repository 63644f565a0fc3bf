import { ChoiceFieldComponent } from '../choice-field/choice-field.component';
import { DocumentFieldComponent } from '../document-field/document-field.component';
import { formParts } from '../form/form-parts';
import { RecordFormComponent } from './record-form.component';

// The Angular compiler imports the components of `recordParts` from this file, so it has to export all of them.
export * from '../choice-field/choice-field.component';
export * from '../document-field/document-field.component';
export * from '../form/form-parts';
export * from './record-form.component';

/** Imports for components with a record form. */
export const recordParts = [ChoiceFieldComponent, DocumentFieldComponent, formParts, RecordFormComponent] as const;
