#pragma once

#include "data/presets.h"
#include "engine/ui/list.h"
#include "players/badge/trophy_container.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class TournamentsService;

/// The popup that shows all trophies that players can win, with a tab for each city. Opens with the tab for `cityId`.
class TrophiesPopup : public PopupBase {
 public:
  void Initialize(const std::string& cityId);

 private:
  void ShowCity(const data::City& city);
  void ApplyCityLook(const data::CityColors& colours);
  void ShowTrophies(const data::City& city, int achievedTier);

  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<ToggleSwitcher> _tabs{"tabs"};
  Child<Box> _background{"background"};
  Child<Box> _glow{"glow"};
  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _description{"description"};
  Child<Text> _logoEmoji{"logo"};
  Child<List> _trophies{"trophies"};
};

}  // namespace client
