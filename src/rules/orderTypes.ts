/** The kinds of orders by the codes that pages hand on and orders carry. */
export const orderTypes = {
  ordinary: 1,
  community: 2,
  seckill: 3,
  group: 4,
  /** Delivered within the city. */
  city: 5,
  newcomers: 6,
  bargain: 7,
  crossBorder: 10,
  /** Paid in points and money. */
  points: 11,
  bundle: 12,
  /** Placed by staff for a customer. */
  staff: 13,
  /** The store took it off the customer's balance. */
  deduction: 16,
  /** Goods that are activated online. */
  online: 17,
  /** Services used at a store. */
  service: 18,
  /** Rows of an activity together with others. */
  mixed: 20,
  /** Paid in instalments or by a deposit first. */
  instalments: 22,
  /** A product that is opened for the buyer as an account. */
  open: 25,
  packaging: 28,
  registration: 47,
} as const
