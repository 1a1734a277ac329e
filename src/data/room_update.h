#pragma once

#include <algorithm>

#include "game_over.h"
#include "rooms.h"
#include "series_progress.h"

namespace data {

/// The time that a player has for a turn, in seconds since 1970.
struct TimerDataResponse {
  std::int64_t StartTime = 0;
  std::int64_t EndTime = 0;

  JSON(StartTime, EndTime)

  std::int64_t Duration() const { return EndTime - StartTime; }
};

enum class LobbyRoomPlayerState {
  None = 0,
  Waiting = 1,
  Confirmation = 2,
  Ready = 3,
  Gameplay = 4,
  RaiseBetInitiate = 5,
  RaiseBetConfirmation = 6,
  RaiseBetAccept = 7,
  RaiseBetDecline = 8,
  RaiseBetConfirmationButReady = 9,
};

/// Whether such a player has nothing to confirm any more.
bool IsReady(LobbyRoomPlayerState state);

/// How things stand for a player, whatever the table is for.
struct SeatStatus {
  std::optional<int> Revenue;  // in chips
  std::optional<int> Place;
  LobbyRoomPlayerState State = LobbyRoomPlayerState::None;
};

/// A seat, whatever is played.
struct RoomUpdatePlayerData {
  virtual ~RoomUpdatePlayerData() = default;

  std::int64_t Id = 0;
  std::string Name;
  std::string AvatarUrl;
  std::string HatId;
  std::string LeagueId;
  std::string CityId;  // of the trophy that is shown
  std::optional<int> TrophyTier;
  std::optional<int> SeatIndex;
  std::optional<TimerDataResponse> Timer;  // while it is the player's turn
  bool IsConnected = false;
  std::string ProfileStatusId;

  JSON(Id, Name, AvatarUrl, HatId, LeagueId, CityId, TrophyTier, SeatIndex, Timer, IsConnected, ProfileStatusId)

  virtual bool IsAnonymized() const = 0;
  virtual bool IsGameFinished() const = 0;
  virtual SeatStatus Status() const = 0;
  bool IsReady() const { return data::IsReady(Status().State); }
};

/// A seat with what the game knows of the player.
template <class Game>
struct RoomUpdatePlayerDataOf : RoomUpdatePlayerData {
  std::optional<typename Game::PlayerData> GameData;

  JSON(Base<RoomUpdatePlayerData>(this), GameData)

  bool IsGameFinished() const override { return GameData && GameData->IsGameFinished(); }
};

/// A room after a change, whatever is played there and for what.
struct RoomUpdateData {
  virtual ~RoomUpdateData() = default;

  std::string Id;
  data::RoomType RoomType = data::RoomType::Lobby;
  bool IsPrivate = false;
  std::string GameId;  // empty between games
  int Bet = 0;
  std::optional<int> BetToRaise;  // while the players are asked for more
  std::int64_t ServerTimestamp = 0;
  int SequentialNumber = 0;  // each update has the next one
  std::optional<std::int64_t> OwnerId;
  std::optional<GameOverData<PlayerResultData>> GameOver;
  std::optional<GameOverData<BasePlayerGameResult>> GameResult;

  JSON(Id, RoomType, IsPrivate, GameId, Bet, BetToRaise, ServerTimestamp, SequentialNumber, OwnerId, GameOver,
       GameResult)

  bool IsGameOver() const { return GameOver || GameResult; }

  /// None while there is no result.
  std::optional<std::vector<BasePlayerGameResult>> PlayerGameResults() const;

  virtual bool IsInGame() const = 0;
  virtual bool IsWaitingForPlayers() const = 0;
  virtual bool IsCheckingPlayers() const = 0;

  virtual std::vector<const RoomUpdatePlayerData*> GetPlayers() const = 0;

  /// None if nobody sits there with this id.
  const RoomUpdatePlayerData* GetPlayerRoomDataById(std::optional<std::int64_t> playerId) const;
  bool IsGameFinishedForPlayer(std::int64_t playerId) const;
};

/// A room of a game, for those who do not care what it is played for.
template <class Game>
struct RoomUpdateDataOf : RoomUpdateData {
  using Player = RoomUpdatePlayerDataOf<Game>;

  std::optional<typename Game::RoomData> GameData;  // none between games

  JSON(Base<RoomUpdateData>(this), GameData)

  virtual std::vector<const Player*> GetSpecificPlayers() const = 0;

  std::vector<const RoomUpdatePlayerData*> GetPlayers() const override {
    std::vector<const Player*> players = GetSpecificPlayers();
    return {players.begin(), players.end()};
  }

  /// By their seats; those who have none come first.
  std::vector<const Player*> SeatOrderedPlayers() const {
    std::vector<const Player*> players = GetSpecificPlayers();
    std::ranges::sort(players, {}, [](const Player* player) { return std::pair(player->SeatIndex, player); });
    return players;
  }

  const typename Game::PlayerData* GetPlayerGameDataById(std::int64_t playerId) const {
    auto* player = static_cast<const Player*>(GetPlayerRoomDataById(playerId));
    return player && player->GameData ? &*player->GameData : nullptr;
  }
};

/// A seat at a table of the lobby.
template <class Game>
struct LobbyRoomUpdatePlayerData final : RoomUpdatePlayerDataOf<Game> {
  std::optional<int> Revenue;  // in chips
  std::optional<int> Place;
  LobbyRoomPlayerState State = LobbyRoomPlayerState::None;

  JSON(Base<RoomUpdatePlayerDataOf<Game>>(this), Revenue, Place, State)

  bool IsAnonymized() const override { return false; }
  SeatStatus Status() const override { return {Revenue, Place, State}; }
};

enum class LobbyRoomState { Waiting = 0, Checking = 1, Gameplay = 2 };

/// A table of the lobby.
template <class Game>
struct LobbyRoomUpdateData final : RoomUpdateDataOf<Game> {
  std::vector<LobbyRoomUpdatePlayerData<Game>> Players;
  LobbyRoomState RoomState = LobbyRoomState::Waiting;

  JSON(Base<RoomUpdateDataOf<Game>>(this), Players, RoomState)

  bool IsInGame() const override { return RoomState == LobbyRoomState::Gameplay; }
  bool IsWaitingForPlayers() const override { return RoomState == LobbyRoomState::Waiting; }
  bool IsCheckingPlayers() const override { return RoomState == LobbyRoomState::Checking; }

  std::vector<const RoomUpdatePlayerDataOf<Game>*> GetSpecificPlayers() const override {
    std::vector<const RoomUpdatePlayerDataOf<Game>*> players;
    std::ranges::transform(Players, std::back_inserter(players), [](const auto& player) { return &player; });
    return players;
  }
};

enum class StageStatus {
  StageNotStarted = 0,
  StageNotFinished = 1,
  StageWon = 2,
  StageDraw = 3,
  SeriesCompleted = 4,
  StageDefeated = 5,
  StageDefeatedWithoutOptions = 6,
};

SeriesStageStatus ToSeriesStageStatus(StageStatus status);

enum class TournamentRoomPlayerState { None = 0, Waiting = 1, Confirmation = 2, Ready = 3, Gameplay = 4 };

/// A seat at a table of a tournament.
template <class Game>
struct TournamentRoomUpdatePlayerData final : RoomUpdatePlayerDataOf<Game> {
  bool Anonymized = false;
  TournamentRoomPlayerState State = TournamentRoomPlayerState::None;

  JSON(Base<RoomUpdatePlayerDataOf<Game>>(this), Anonymized, State)

  bool IsAnonymized() const override { return Anonymized; }
  SeatStatus Status() const override { return {.State = LobbyRoomPlayerState(State)}; }  // the first ones are the same
};

enum class TournamentRoomState { Waiting = 0, Checking = 1, Gameplay = 2 };

/// A table of a tournament.
template <class Game>
struct TournamentRoomUpdateData final : RoomUpdateDataOf<Game> {
  std::vector<TournamentRoomUpdatePlayerData<Game>> Players;
  std::string CityId;
  int SeriesStage = 0;
  data::StageStatus StageStatus = data::StageStatus::StageNotStarted;
  int StagesCount = 0;
  int BetReward = 0;
  int PointsReward = 0;
  TournamentRoomState RoomState = TournamentRoomState::Waiting;
  bool PlayGameOverSound = true;  // not for a defeat that is shown again

  JSON(Base<RoomUpdateDataOf<Game>>(this), Players, CityId, SeriesStage, As<ByName>(StageStatus), StagesCount,
       BetReward, PointsReward, RoomState, Local(PlayGameOverSound))

  bool IsInGame() const override { return RoomState == TournamentRoomState::Gameplay; }
  bool IsWaitingForPlayers() const override { return RoomState == TournamentRoomState::Waiting; }
  bool IsCheckingPlayers() const override { return RoomState == TournamentRoomState::Checking; }

  std::vector<const RoomUpdatePlayerDataOf<Game>*> GetSpecificPlayers() const override {
    std::vector<const RoomUpdatePlayerDataOf<Game>*> players;
    std::ranges::transform(Players, std::back_inserter(players), [](const auto& player) { return &player; });
    return players;
  }

  SeriesProgress ToSeriesProgress() const {
    return {this->Bet, BetReward, PointsReward, SeriesStage, ToSeriesStageStatus(StageStatus)};
  }
};

}  // namespace data
