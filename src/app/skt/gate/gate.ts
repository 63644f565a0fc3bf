/** A gate of the school, with the device that reads the pupils' tags there. */
export interface Gate {
  gateid: string;
  gateName: string;
  location: string;
  description: string;
  deviceimei: string;
}
