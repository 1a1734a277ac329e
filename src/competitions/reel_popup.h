#pragma once

#include "league_reel_position_component.h"
#include "ui/framework/popup_base.h"

namespace client {

class IGameRoomActions;
class RoomStateService;

/// A column of places that rolls from the old place of the player to the new one, as that of a slot machine does. While
/// a game goes on it waits for the results.
class ReelPopup : public PopupBase {
 public:
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }
  void OnActivate() override { Start(Run()); }

 protected:
  ReelPopup() : PopupBase(ScreenLayer::Reels) {}

  std::optional<SoundType> OpenSound() const override { return {}; }
  std::optional<SoundType> CloseSound() const override { return {}; }

  /// Shows all that there is. Then the popup closes.
  virtual Task<> AnimateReel() = 0;

  virtual std::string TextOf(std::int64_t place) const = 0;

  /// Goes a little too far, and back. `showPoints` gets how much of the way to the new place is over.
  Task<> Roll(std::int64_t oldPlace, std::int64_t newPlace, std::function<void(float share)> showPoints);

  Inject<IGameRoomActions> _room;
  Setting<float> _durationSeconds{"durationSeconds", 1.5f};
  Setting<float> _staySeconds{"staySeconds", 1};

 private:
  Task<> Run();

  /// A place and a half is that place in the middle, as one looks at a reel that stands.
  void SetReelPositionsState(float value);

  Inject<RoomStateService> _roomStateService;
  Inject<SoundsAndVibrations> _sounds;
  Child<Node> _positionsContainer{"positions"};
  Children<LeagueReelPositionComponent> _positions{"positions"};
  Setting<float> _rollbackSeconds{"rollbackSeconds", 0.25f};
  Setting<float> _exceedingPlaces{"exceedingPlaces", 0.4f};
  std::int64_t _lastRolledPosition = 0;
  double _rollSoundLastPlayTime = 0;
};

}  // namespace client
