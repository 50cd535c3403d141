export * from './classicCool';
export * from './classicInline';
export * from './classicWarm';
