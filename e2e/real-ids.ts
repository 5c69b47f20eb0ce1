type Change = (data: unknown) => unknown;

export interface RealIds {
  /** The records' own ids are numbers, and references to them are texts. */
  numericIds: Change;
  /** References are numbers, and the records' own ids are texts. */
  numericReferences: Change;
  texts: Change;
  /** Restores the sample ids in an address or a body, so that the sample server understands the request. */
  restore(text: string): string;
}

/**
 * Runs in the browser. Returns functions that replace the ids of the sample school, which are words, with numbers as in
 * real schools. One service sends the same id as a number, the next as a text.
 */
export function createRealIds(): RealIds {
  const SAMPLE_ID = /^[a-z]+(-[a-z0-9.]+)+$/;
  const FIELDS_WITHOUT_IDS = /^(domain|bundleId|permissions?|type|frontUrl|key|icon|status|code|message)$/;
  /** Always texts, because they can hold several ids, joined by ",". */
  const JOINED_IDS = /^(handler|acceptor|assistors?|police|defuseId|helperId|policeId)$/;
  const FIRST_NUMBER = 77_000_000;
  const numbers = new Map<string, number>();
  const sampleIds = new Map<string, string>();

  const numberOf = (id: string) => {
    const number = numbers.get(id) ?? FIRST_NUMBER + numbers.size;
    numbers.set(id, number);
    sampleIds.set(`${number}`, id);
    return number;
  };
  const isId = (text: string) => SAMPLE_ID.test(text) && text !== 'security-ledger';

  const replacing = (isNumeric: (field: string) => boolean): Change => {
    const replace = (value: unknown, field = ''): unknown => {
      if (typeof value === 'string') {
        const ids = value.split(',');
        if (FIELDS_WITHOUT_IDS.test(field) || !ids.every(isId)) return value;
        return isNumeric(field) && !ids[1] && !JOINED_IDS.test(field) ? numberOf(value) : ids.map(numberOf).join();
      }
      if (Array.isArray(value)) return value.map((one) => replace(one, field));
      if (typeof value !== 'object' || !value) return value;
      const entries = Object.entries(value);
      return Object.fromEntries(entries.map(([name, one]) => [isId(name) ? numberOf(name) : name, replace(one, name)]));
    };
    return replace;
  };

  const restore = (text: string): string => {
    if (!/^[[{]/.test(text)) return text.replace(/\b77\d{6}\b/g, (number) => sampleIds.get(number) ?? number);
    return JSON.stringify(JSON.parse(text), (_, one) =>
      typeof one === 'string' ? restore(one) : (sampleIds.get(`${one}`) ?? one),
    );
  };

  return {
    numericIds: replacing((field) => field === 'id'),
    numericReferences: replacing((field) => field !== 'id'),
    texts: replacing(() => false),
    restore,
  };
}
