/** Everything of the camera that is loaded on first use. */
import { function_groups } from '#runtime/functions/function_groups.ts';
import { face_domain_functions } from './face/face_functions.ts';
import { camera_domain_functions } from './motion/camera_functions.ts';
import { qr_domain_functions } from './qr/qr_functions.ts';

export { FaceDetecterComponent } from './face/face_detecter.tsx';
export { QrcodeScannerComponent } from './qr/qrcode_scanner.tsx';
export { QrscanResultComponent } from './qr/qrscan_result.tsx';

export function start_camera() {
  function_groups.add({ camera: camera_domain_functions, qr: qr_domain_functions, face: face_domain_functions });
}
