/** The store has delivered a purchase, and the back end has had its say: plan and credits may be others now. */
export class BuySuccessEvent {}
