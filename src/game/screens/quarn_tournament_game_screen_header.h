#pragma once

#include "competitions/tournaments/series_progress_container.h"
#include "data/presets.h"
#include "game_screen_header.h"
#include "ui/widgets/localized_text.h"

namespace client {

class GameSpecificPresetsService;

/// The header of a tournament table, with buttons, the series progress, the prize and the rules.
class QuarnTournamentGameScreenHeader : public ScreenBase {
 public:
  Event<>& ExitButtonClicked() { return _buttons->ExitClicked; }

  void OnCreate() override;

  /// Lets the header's buttons handle the event. Always returns Block, so that no other screen handles it as well.
  HandleBackButtonResult HandleBackButton() override;

  void SetExitButtonInteractable(bool isInteractable) { _buttons->SetExitInteractable(isInteractable); }

 private:
  void Refresh();
  void ApplyColours(const data::TablePreset& table);

  Inject<ConfigsKeeper> _configsKeeper;
  Inject<GameSpecificPresetsService> _presets;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Child<Box> _background{"background"};
  Child<GameScreenHeaderButtons> _buttons{"buttons"};
  Child<SeriesProgressContainer> _seriesProgress{"seriesProgress"};
  Child<LocalizedText> _rewardLabel{"rewardLabel"};
  Child<Text> _reward{"reward"};
  Child<LocalizedText> _rulesLabel{"rulesLabel"};
  Child<Text> _rules{"rules"};
};

}  // namespace client
