import { maskWords, splitWords } from './texts';

let blockedWords: Promise<string[]> | undefined;

/** Masks blocked words in a text. Returns the text unchanged if the list of words can't be loaded. */
export async function checkWords(text: string): Promise<string> {
  blockedWords ??= loadWords();
  try {
    return maskWords(text, await blockedWords);
  } catch (error) {
    console.debug('blocked words:', error);
    blockedWords = undefined;
    return text;
  }
}

async function loadWords(): Promise<string[]> {
  const response = await fetch('assets/words.txt');
  if (!response.ok) throw new Error(`HTTP status ${response.status}`);
  return splitWords(new TextDecoder('gbk').decode(await response.arrayBuffer()));
}
