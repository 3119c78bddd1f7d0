import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'

export const villageRoles = ['accountant', 'villageApproval']
export const guaranteeRoles = ['guaranteeFirst', 'guaranteeApproval', 'guaranteeCheck']
/** The roles of bank staff who handle repayments and release loans from the guarantee. */
export const lendingRoles = ['bankFirst', 'bankApproval', 'bankLoan']

/** Whether the user holds any of these roles. */
export const holdsRole = (roles: string[]) => !!usePermitStore().roles?.some(role => roles.includes(role))
