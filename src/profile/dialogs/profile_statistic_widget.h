/*
 * Shows one statistic: the name is a key for LocalizedText, and the value is text that is already
 * formatted.
 */
#pragma once

#include "ui/widgets/localized_text.h"

namespace client {

class ProfileStatisticWidget : public Component {
 public:
  void SetValue(std::string_view nameKey, std::string_view value) {
    _statisticName->SetText(nameKey);
    _statisticValue->SetText(value);
  }

 private:
  Child<LocalizedText> _statisticName{"name"};
  Child<Text> _statisticValue{"value"};
};

}  // namespace client
