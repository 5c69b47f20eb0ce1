import { maskWords, splitWords } from './texts';

let reading: Promise<string[]> | undefined;

/** Masks blocked words in a comment. Returns the text unchanged if the list of words can't be loaded. */
export async function checkWords(text: string): Promise<string> {
  reading ??= readWords();
  try {
    return maskWords(text, await reading);
  } catch (error) {
    console.debug('blocked words:', error);
    reading = undefined;
    return text;
  }
}

async function readWords(): Promise<string[]> {
  const response = await fetch('assets/words.txt');
  if (!response.ok) throw new Error(`the list answered ${response.status}`);
  return splitWords(new TextDecoder('gbk').decode(await response.arrayBuffer()));
}
