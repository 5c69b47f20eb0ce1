/**
 * How many times larger than designed this phone shows text, as its user has asked for. Android grows whatever the
 * pages write, but no other length, and starts the app anew when the setting changes.
 */
export const TEXT_SIZE = measured();

function measured(): number {
  const sample = document.createElement('p');
  sample.style.fontSize = '100px';
  document.body.append(sample);
  const size = parseFloat(getComputedStyle(sample).fontSize) / 100;
  sample.remove();
  return size;
}
