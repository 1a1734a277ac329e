#pragma once

#include "data/presets.h"
#include "engine/ui/list.h"
#include "players/badge/trophy_container.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class TournamentsService;

/// All trophies of a city, and those of the others behind their tabs. It begins with the city that it gets.
class TrophiesPopup : public PopupBase {
 public:
  void Initialize(const std::string& cityId);

 private:
  void ShowCity(const data::City& city);
  int TierIn(const std::string& cityId) const;  // 0 for none

  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<ToggleSwitcher> _tabs{"tabs"};
  Child<Box> _background{"background"};
  Child<Box> _glow{"glow"};
  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _description{"description"};
  Child<Text> _logo{"logo"};
  Child<List> _trophies{"trophies"};
};

}  // namespace client
