#pragma once

#include "league_reel_position_component.h"
#include "ui/framework/popup_base.h"

namespace client {

class IGameRoomActions;
class RoomStateService;

/// Base class for popups that show a change of the player's place. The numbers roll from the old place to the new one,
/// like the reel of a slot machine. If a game is in progress, the popup waits for its results first.
class ReelPopup : public PopupBase {
 public:
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnActivate() override { Start(ShowAfterGame()); }

 protected:
  ReelPopup() : PopupBase(ScreenLayer::Reels) {}

  std::optional<SoundType> OpenSound() const override { return {}; }
  std::optional<SoundType> CloseSound() const override { return {}; }

  /// Runs the whole animation. The popup closes when it completes.
  virtual Task<> AnimateReel() = 0;

  virtual std::string FormatPlace(std::int64_t place) const = 0;

  /// Rolls the reel slightly past the new place, and then back to it. Calls `onProgress` with the progress from 0 to 1.
  Task<> Roll(std::int64_t oldPlace, std::int64_t newPlace, std::function<void(float progress)> onProgress);

  Inject<IGameRoomActions> _roomActions;
  Setting<float> _rollSeconds{"durationSeconds", 1.5f};
  Setting<float> _staySeconds{"staySeconds", 1};

 private:
  Task<> ShowAfterGame();
  void MakeVisible() { PopupBase::OnActivate(); }
  bool IsGameInProgress() const;

  /// Moves the reel. At a `reelPosition` of 3.5, place 3 is in the middle.
  void SetReelPositionsState(float reelPosition);
  void PlayTickForNewPlace(std::int64_t place);

  Inject<RoomStateService> _roomStateService;
  Inject<SoundsAndVibrations> _sounds;
  Child<Node> _positionsContainer{"positions"};
  Children<LeagueReelPositionComponent> _rows{"positions"};
  Setting<float> _rollbackSeconds{"rollbackSeconds", 0.25f};
  Setting<float> _overshootPlaces{"overshootPlaces", 0.4f};
  std::int64_t _lastRolledPosition = 0;
  double _rollSoundLastPlayTime = 0;
};

}  // namespace client
