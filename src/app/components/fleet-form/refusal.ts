/** Ends the saving of a vehicle; the text tells the user why. */
export class Refusal extends Error {}
