/**
 * The factor by which the phone enlarges text, as set by the user. Android enlarges text but no other lengths, and
 * restarts the app when the setting changes.
 */
export const TEXT_SCALE = measureTextScale();

function measureTextScale(): number {
  const sample = document.createElement('p');
  sample.style.fontSize = '100px';
  document.body.append(sample);
  const size = parseFloat(getComputedStyle(sample).fontSize) / 100;
  sample.remove();
  return size;
}
