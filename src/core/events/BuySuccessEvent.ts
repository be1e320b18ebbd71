/** The back end has checked a purchase, so plan and credits may have changed. */
export class BuySuccessEvent {}
