/**
 * The factor by which Android enlarges text, but no other lengths. Measured only once, because Android restarts the app
 * if the user changes the text size.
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
