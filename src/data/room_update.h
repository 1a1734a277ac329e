#pragma once

#include <algorithm>

#include "game_over.h"
#include "rooms.h"
#include "series_progress.h"

namespace data {

/// The start and end of a player's turn, in seconds since 1970.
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

/// True if a player in this state has nothing left to confirm: they are ready to play, or have proposed, accepted or
/// declined a higher bet.
bool IsReady(LobbyRoomPlayerState state);

/// The parts of a player's state that lobby and tournament rooms have in common.
struct SeatStatus {
  std::optional<int> Revenue;  // in chips
  std::optional<int> Place;
  LobbyRoomPlayerState State = LobbyRoomPlayerState::None;
};

/// The parts of a player's state that all games have in common.
struct RoomUpdatePlayerData {
  virtual ~RoomUpdatePlayerData() = default;

  std::int64_t Id = 0;
  std::string Name;
  std::string AvatarUrl;
  std::string HatId;
  std::string LeagueId;
  std::string CityId;  // of the displayed trophy
  std::optional<int> TrophyTier;
  std::optional<int> SeatIndex;
  std::optional<TimerDataResponse> Timer;  // only during the player's turn
  bool IsConnected = false;
  std::string ProfileStatusId;

  JSON(Id, Name, AvatarUrl, HatId, LeagueId, CityId, TrophyTier, SeatIndex, Timer, IsConnected, ProfileStatusId)

  virtual bool IsAnonymized() const = 0;
  virtual bool IsGameFinished() const = 0;
  virtual SeatStatus Status() const = 0;
  bool IsReady() const { return data::IsReady(Status().State); }
};

/// A player in a room, including their state in a specific game.
template <class Game>
struct RoomUpdatePlayerDataOf : RoomUpdatePlayerData {
  std::optional<typename Game::PlayerData> GameData;

  JSON(Base<RoomUpdatePlayerData>(this), GameData)

  bool IsGameFinished() const override { return GameData && GameData->IsGameFinished(); }
};

/// The parts of a room's state that all games and room types have in common. The server sends the state after every
/// change.
struct RoomUpdateData {
  virtual ~RoomUpdateData() = default;

  std::string Id;
  data::RoomType RoomType = data::RoomType::Lobby;
  bool IsPrivate = false;
  std::string GameId;  // empty between games
  int Bet = 0;
  std::optional<int> BetToRaise;  // while players are asked to accept a higher bet
  std::int64_t ServerTimestamp = 0;
  int SequentialNumber = 0;  // increases by 1 with each update
  std::optional<std::int64_t> OwnerId;
  std::optional<GameOverData<PlayerResultData>> GameOver;        // when the game has ended for all players
  std::optional<GameOverData<BasePlayerGameResult>> GameResult;  // when it has ended only for the local player

  JSON(Id, RoomType, IsPrivate, GameId, Bet, BetToRaise, ServerTimestamp, SequentialNumber, OwnerId, GameOver,
       GameResult)

  /// True if the game has ended at least for the local player.
  bool IsGameOver() const { return GameOver || GameResult; }

  /// Returns std::nullopt until the game has a result.
  std::optional<std::vector<BasePlayerGameResult>> PlayerGameResults() const;

  virtual bool IsInGame() const = 0;
  virtual bool IsWaitingForPlayers() const = 0;
  virtual bool IsCheckingPlayers() const = 0;

  virtual std::vector<const RoomUpdatePlayerData*> GetPlayers() const = 0;

  /// Returns null if the player is not in the room.
  const RoomUpdatePlayerData* GetPlayerRoomDataById(std::optional<std::int64_t> playerId) const;
  bool IsGameFinishedForPlayer(std::int64_t playerId) const;
};

/// The state of a room, including that of a specific game. Common to lobby and tournament rooms.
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

  /// Returns the players ordered by seat. Players without a seat come first.
  std::vector<const Player*> SeatOrderedPlayers() const {
    std::vector<const Player*> players = GetSpecificPlayers();
    // Players without a seat are sorted by address, which keeps them in their original order.
    std::ranges::sort(players, {}, [](const Player* player) { return std::pair(player->SeatIndex, player); });
    return players;
  }

  const typename Game::PlayerData* GetPlayerGameDataById(std::optional<std::int64_t> playerId) const {
    auto* player = static_cast<const Player*>(GetPlayerRoomDataById(playerId));
    return player && player->GameData ? &*player->GameData : nullptr;
  }
};

/// A player at a lobby table.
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

/// The state of a lobby table.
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

/// A player at a tournament table.
template <class Game>
struct TournamentRoomUpdatePlayerData final : RoomUpdatePlayerDataOf<Game> {
  bool Anonymized = false;
  TournamentRoomPlayerState State = TournamentRoomPlayerState::None;

  JSON(Base<RoomUpdatePlayerDataOf<Game>>(this), Anonymized, State)

  bool IsAnonymized() const override { return Anonymized; }
  SeatStatus Status() const override { return {.State = LobbyRoomPlayerState(State)}; }  // the enum values are equal
};

enum class TournamentRoomState { Waiting = 0, Checking = 1, Gameplay = 2 };

/// The state of a tournament table.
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
  bool PlayGameOverSound = true;  // false if an earlier defeat is shown again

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
