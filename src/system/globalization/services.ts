/** The browser's own tables of how people write. Making one of these objects takes far longer than using it, so all are kept. */
function keep<T, O>(Service: new (locale: string, options: O) => T): (locale: string, options: O) => T {
  const made = new Map<string, T>();
  return (locale, options) => {
    const key = `${locale} ${JSON.stringify(options)}`;
    let service = made.get(key);
    if (!service) made.set(key, (service = new Service(locale, options)));
    return service;
  };
}

export const collator = keep<Intl.Collator, Intl.CollatorOptions>(Intl.Collator);
export const numberFormat = keep<Intl.NumberFormat, Intl.NumberFormatOptions>(Intl.NumberFormat);
export const dateFormat = keep<Intl.DateTimeFormat, Intl.DateTimeFormatOptions>(Intl.DateTimeFormat);
