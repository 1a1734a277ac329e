#pragma once

#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

struct ResourceShopItem;

/// Says why one should take a pack.
class ShopLabelComponent : public Component {
 public:
  /// Gives the look for the pack, or none if nothing is to be said.
  std::string_view TryApplyGroup(const ResourceShopItem& item) const;

 private:
  Child<States> _look{"look"};
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
