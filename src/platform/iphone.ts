/** The browsers of iPhones and iPads, which are all Safari inside; no other one knows this style. */
export const ON_IPHONE: boolean = globalThis.CSS?.supports?.('-webkit-touch-callout', 'none') ?? false;
