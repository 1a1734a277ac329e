#pragma once

#include "replay_recorder.h"
#include "room.h"
#include "service/live_tables.h"

namespace service {

/// A room with what depends on the game and on what it is played for.
template <class Kind>
class RoomOf : public Room {
 public:
  using Game = typename Kind::Game;
  using Settings = data::RoomSettingsOf<Game>;

  RoomOf(Service& service, Lobby<Game>& lobby, const Settings& settings, std::int64_t owner);
  ~RoomOf() override;

  Settings GetSettings() const;
  data::RoomType Type() const override { return Kind::Type; }
  std::string GameName() const override { return Kind::Game::Name; }
  json::Raw GetSettingsText() const override;

  /// Keeps the list in the lobby up to date.
  void ShowInLobby() override;

 protected:
  /// Adds what only some kinds of rooms have.
  virtual void Describe(typename Kind::Update& /*update*/, const Sitter& /*receiver*/) const {}

  bool IsInPairs() const override;
  bool IsOut(int seat) const override;

 private:
  std::unique_ptr<AnyMatch> Deal(core::Random& random) const override;
  void Tell(const Sitter& receiver) const override;
  void Record() override;

  typename Kind::Player Show(const Sitter& sitter, int receiver) const;
  const Match<Game>& GetMatch() const { return static_cast<const Match<Game>&>(*_match); }

  Lobby<Game>& _lobby;
  const Settings _settings;
  std::optional<ReplayRecorder> _recorder;  // of the card game
  int _shownNumber = -1;                    // of the change that the lobby knows
  bool _isShown = false;
};

}  // namespace service
