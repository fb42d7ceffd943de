/**
 * Lets the page's own `drawPicture` draw a canvas, and takes that as JPEG; null when it answers none.
 * Much faster than a picture of the whole page.
 */
export async function jpeg(page, moment) {
  const url = await page.evaluate(
    async (moment) => (await window.drawPicture(moment))?.toDataURL('image/jpeg', 0.95),
    moment,
  );
  return url ? Buffer.from(url.split(',')[1], 'base64') : null;
}
