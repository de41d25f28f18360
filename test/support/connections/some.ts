/** Any part of an official client's record. A stand-in's answer that names a field which is not there does not compile. */
export type Some<T> = T extends readonly (infer Item)[]
  ? Some<Item>[]
  : T extends object
    ? { [Key in keyof T]?: Some<T[Key]> }
    : T;
