#pragma once

#include "service/rooms/room_of.h"
#include "tournaments.h"

namespace service {

/// The table of one stage. Each player has a series of his own there. Once that stage is over nobody stays.
class TournamentTable final : public RoomOf<data::TournamentRoom<data::QuarnGame>> {
 public:
  TournamentTable(Service& service, const Tournaments::Series& series);

  /// Whether somebody with such a series is welcome.
  bool IsFor(const Tournaments::Series& series) const;

  void SitDown(std::int64_t player, const Tournaments::Series& series);

  void ShowInLobby() override {}
  int Stake() const override { return 0; }  // it was paid with the series

 private:
  struct Stage {
    data::SeriesProgress series;
    data::StageStatus status = data::StageStatus::StageNotFinished;
  };

  void Judge() override;
  void CloseGame() override;
  void Describe(data::TournamentRoomUpdateData<data::QuarnGame>& update, const Sitter& receiver) const override;
  std::optional<data::PlayerGameResultType> ResultOf(const Sitter& sitter) const;

  const CityRules& _city;
  const int _stage;
  std::map<std::int64_t, Stage> _stages;  // of the people
};

}  // namespace service
