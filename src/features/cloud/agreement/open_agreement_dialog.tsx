import { createRoot } from 'react-dom/client';
import type { AgreementProps } from './velmora_agreement.tsx';

/** Leads the user through signing the community agreement, which comes before publishing. */
export async function open_agreement_dialog({ onClose, ...props }: AgreementProps) {
  const { VelmoraAgreement } = await import('./velmora_agreement.tsx');
  const root = createRoot(document.createElement('div'));
  const close = () =>
    setTimeout(() => {
      root.unmount();
      onClose?.();
    });
  root.render(<VelmoraAgreement {...props} onClose={close} />);
}
