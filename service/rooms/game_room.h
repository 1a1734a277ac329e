#pragma once

#include "replay_recorder.h"
#include "room.h"
#include "service/live_tables.h"

namespace service {

/// The parts of a room that depend on its game, and on whether it belongs to the lobby or to a tournament.
template <class Kind>
class GameRoom : public Room {
 public:
  using Game = typename Kind::Game;
  using Settings = data::RoomSettingsOf<Game>;

  GameRoom(Service& service, Lobby<Game>& lobby, const Settings& settings, std::int64_t owner);
  ~GameRoom() override;

  Settings GetSettings() const;
  data::RoomType Type() const override { return Kind::Type; }
  std::string GameName() const override { return Kind::Game::Name; }
  json::Raw GetSettingsJson() const override;

  /// Updates the room's entry in the lobby, or removes it if no more players can join.
  void UpdateLobby() override;

 protected:
  virtual void FillTypeSpecificFields(typename Kind::Update& /*update*/, const RoomPlayer& /*receiver*/) const {}

  bool IsTeamGame() const override;
  bool IsOut(int seat) const override;

 private:
  std::unique_ptr<AnyMatch> MakeMatch(core::Random& random) const override;
  void SendUpdate(const RoomPlayer& receiver) const override;
  void Record() override;

  typename Kind::Player MakePlayerUpdate(const RoomPlayer& roomPlayer, int receiverSeat) const;
  const Match<Game>& GetMatch() const { return static_cast<const Match<Game>&>(*_match); }

  Lobby<Game>& _lobby;
  const Settings _initialSettings;
  std::optional<ReplayRecorder> _recorder;  // only for the card game
  int _lobbyUpdateNumber = -1;              // number of the last update sent to the lobby
  bool _isInLobby = false;
};

}  // namespace service
