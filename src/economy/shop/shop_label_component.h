#pragma once

#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

struct ResourceShopItem;

/// A label that promotes a pack, such as "best price".
class ShopLabelComponent : public Component {
 public:
  /// Shows the pack's label. Returns the name of the matching look for the pack's tile, or an empty string if there is
  /// no label.
  std::string_view TryApplyGroup(const ResourceShopItem& item) const;

 private:
  Child<States> _look{"look"};
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
