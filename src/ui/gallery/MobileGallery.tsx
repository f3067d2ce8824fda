export default function MobileGallery() {
  return null;
}
