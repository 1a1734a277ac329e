#pragma once

#include "service/rooms/game_room.h"
#include "tournaments.h"

namespace service {

/// A table for one stage of a tournament series. Each player plays their own series, and everybody leaves when the
/// stage is over.
class TournamentRoom final : public GameRoom<data::TournamentRoom<data::QuarnGame>> {
 public:
  TournamentRoom(Service& service, const Tournaments::Series& series);

  /// Returns true if a player with this series can join.
  bool Accepts(const Tournaments::Series& series) const;

  void SitDown(std::int64_t player, const Tournaments::Series& series);

  void UpdateLobby() override {}
  int EntryFee() const override { return 0; }  // already paid at the start of the series

 private:
  struct Stage {
    data::SeriesProgress series;
    data::StageStatus status = data::StageStatus::StageNotFinished;
  };

  void OnMove() override;
  void OnGameOver() override;
  bool IsOut(int seat) const override;
  void FillTypeSpecificFields(data::TournamentRoomUpdateData<data::QuarnGame>& update,
                              const RoomPlayer& receiver) const override;
  std::optional<data::PlayerGameResultType> ResultOf(const RoomPlayer& roomPlayer) const;

  const CityRules& _city;
  const int _stage;
  std::map<std::int64_t, Stage> _stages;  // by player; bots have none
};

}  // namespace service
