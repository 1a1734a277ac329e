#pragma once

#include "client.h"
#include "ui/widgets/localized_text.h"

namespace data {
struct PlayerStats;
}  // namespace data

namespace client {

/// A number, and what it counts.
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

/// How many games a player has played, and won.
class ProfileStatisticsBlock : public Component {
 public:
  void SetValue(const data::PlayerStats& stats);
  void ClearStatistics();

 private:
  Children<ProfileStatisticWidget> _statisticWidgets{"statistics"};
};

}  // namespace client
