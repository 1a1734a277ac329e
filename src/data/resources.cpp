/*
 * Builds a resource that also records its amount before the multiplier was applied.
 */
#include "resources.h"

namespace data {

MultipliedResource MakeMultipliedResource(std::int64_t amount, Currency currency, std::optional<int> multiplier) {
  MultipliedResource resource{{currency, amount}, {}, multiplier};
  if (multiplier) {
    // 300 with multiplier 3 gives 100; zero is handled apart to avoid dividing by it.
    resource.OriginalAmount = *multiplier == 0 ? 0 : amount / *multiplier;
  }
  return resource;
}

}  // namespace data
