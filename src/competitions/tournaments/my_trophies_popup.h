#pragma once

#include "engine/ui/list.h"
#include "ui/framework/popup_base.h"

namespace client {

class PresetsService;
class TournamentsService;

/// The popup that shows the player's trophies, one for each city.
class MyTrophiesPopup : public PopupBase {
 public:
  void OnActivate() override;

 private:
  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<List> _trophies{"trophies"};
};

}  // namespace client
