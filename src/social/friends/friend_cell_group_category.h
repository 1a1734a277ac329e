#pragma once

#include "ui/widgets/localized_text.h"

namespace client {

/// The heading above a category in a player list, such as "Friends".
class FriendCellGroupCategory : public Component {
 public:
  void ShowHeader(const std::string& key) { _text->SetText(key); }

 private:
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
