#pragma once

#include <functional>
#include <map>
#include <memory>

#include "data/configs.h"
#include "data/game_messages.h"
#include "data/player.h"
#include "data/room_update.h"
#include "engine/core/random.h"
#include "service/games/match.h"

namespace service {

struct Service;
class Hub;

/// A human or a bot at a table.
struct RoomPlayer {
  data::PlayerPublic publicInfo;
  int seat = 0;
  data::LobbyRoomPlayerState state = data::LobbyRoomPlayerState::Waiting;
  std::optional<data::TimerDataResponse> timer;
  double deadline = 0;                 // on the room's clock, shortly after the timer ends
  int promptNumber = 0;                // number of the update that last asked the player to act
  int missedTurns = 0;                 // number of turns missed in a row
  bool hasTimedOut = false;            // until the turn ends; the rest of it is played automatically
  std::optional<double> autoPlayTime;  // when the next automatic move is due, if any
  bool isBot = false;
  bool isConnected = false;
  double lastSeenTime = 0;  // on the room's clock
  bool hasLeft = false;     // the seat stays occupied until the game is over
  std::optional<int> revenue;
  std::optional<int> place;

  std::int64_t Id() const { return publicInfo.Id; }

  /// Copies the player's public data to a message for clients.
  void FillPlayerInfo(auto& player) const {
    player.Id = publicInfo.Id;
    player.Name = publicInfo.Name;
    player.AvatarUrl = publicInfo.AvatarUrl;
    player.LeagueId = publicInfo.LeagueId;
    player.CityId = publicInfo.CityId;
    player.TrophyTier = publicInfo.TrophyTier;
    player.ProfileStatusId = publicInfo.ProfileStatusId;
  }
};

/// An invitation to a table.
struct RoomInvite {
  std::int64_t from = 0;
  double time = 0;  // on the room's clock
};

/// A table, from the first player who sits down until the last one leaves. Manages seats, bets, timers and the game,
/// and sends each change to everybody at the table. Actions that are not allowed throw ApiError and change nothing.
class Room {
 public:
  using State = data::LobbyRoomState;
  using PlayerState = data::LobbyRoomPlayerState;

  struct Context {
    Service& service;
    Hub& hub;  // shared by all tables of the game
    const data::LobbyConfig& config;
  };

  Room(const Context& context, const data::RoomSettings& settings, int seatCount, std::int64_t owner);
  virtual ~Room() = default;

  const std::string id = core::NewId();

  void SitDown(std::int64_t player);
  void Exit(std::int64_t player);
  void Kick(std::int64_t player, data::KickReason reason);

  void ChangeSeat(std::int64_t player, int seat);
  void SetPrivacy(std::int64_t player, bool isPrivate);
  void ConfirmReady(std::int64_t player);
  void InitiateRaise(std::int64_t player);
  void AcceptRaise(std::int64_t player);
  void DeclineRaise(std::int64_t player);
  void Surrender(std::int64_t player);
  void SendSmile(std::int64_t player, const std::string& smile);
  void SendPhrase(std::int64_t player, const std::string& phrase);

  /// Invites a player, and reserves a seat for a while. Only invited players can join a private room.
  void Invite(std::int64_t from, std::int64_t to);
  void ReserveSeatsForFriends();  // while a player selects friends to invite
  void RemoveInvite(std::int64_t player);

  /// A move of the game. Returns an error key if the move is not allowed, or else NoError.
  using Move = std::function<std::string(AnyMatch& match, int seat)>;
  static constexpr const char* NoError = "";
  void Play(std::int64_t player, const Move& move);

  /// Like Play, but for actions that don't end the turn: all timers keep running.
  void PlayOutOfTurn(std::int64_t player, const Move& move);

  /// Lets the game choose a move for a player. Returns false if there was no move to make.
  bool PlayFor(std::int64_t player, bool isCareless = false);
  double ThinkingTime(std::int64_t player);

  /// Call this when a player's client has connected or disconnected. After a disconnect, the seat stays reserved for a
  /// while.
  void SetConnected(std::int64_t player, bool isConnected);

  /// Advances the room's clock and does everything that is due.
  void Tick(double seconds);

  /// Call this after the computer has been suspended. The room's clock has stood still, but that of the clients hasn't.
  void PostponeClientTimers(std::int64_t seconds);

  /// Plays the game to its end without any pauses, unless a human has to act. Called when the service ends.
  void FinishGame();

  virtual void UpdateLobby() = 0;

  /// Returns the amount that each player pays for a game.
  virtual int EntryFee() const { return _bet; }

  virtual data::RoomType Type() const = 0;
  virtual std::string GameName() const = 0;
  virtual json::Raw GetSettingsJson() const = 0;  // in the format that clients expect

  Hub& GetHub() const { return _hub; }
  data::RoomConnectionData Connection() const;   // tells clients how to connect to the room
  double Time() const { return _time; }          // in seconds
  double PauseEnd() const { return _pauseEnd; }  // until then, clients show the last event
  State GetState() const { return _state; }
  int Bet() const { return _bet; }
  std::optional<int> NextHigherBet() const { return _nextHigherBet; }
  bool IsPrivate() const { return _isPrivate; }
  std::int64_t Owner() const { return _owner; }
  const std::vector<RoomPlayer>& Players() const { return _players; }
  const RoomPlayer* Find(std::int64_t player) const;
  bool HasHumans() const;
  bool HasPlayingHumans() const;  // ignores those who have already finished the current game
  bool IsFull() const { return std::ssize(_players) == _seatCount; }
  bool IsOpen() const { return !_isPrivate && _state == State::Waiting && !IsFull(); }
  bool HasStartedGame() const { return _hasStartedGame; }
  bool HasHadHumans() const { return _hasHadHumans; }
  bool IsInvited(std::int64_t player) const { return _invites.contains(player); }
  const std::map<std::int64_t, RoomInvite>& Invites() const { return _invites; }  // by invited player
  int CountUnreservedSeats() const;  // free seats that are not reserved for friends
  bool HasSeatFor(std::int64_t player) const { return !IsFull() && (IsInvited(player) || CountUnreservedSeats() > 0); }
  int UpdateNumber() const { return _updateNumber; }

 protected:
  virtual std::unique_ptr<AnyMatch> MakeMatch(core::Random& random) const = 0;
  virtual bool IsTeamGame() const { return false; }
  virtual bool IsOut(int seat) const = 0;  // true if the player has finished, even if others still play
  virtual void SendUpdate(const RoomPlayer& receiver) const = 0;

  /// Called after each update, to record the game.
  virtual void Record() {}

  /// Called after each move, including the last one.
  virtual void OnMove() {}

  /// Called after the result has been sent to everybody.
  virtual void OnGameOver() {}

  /// Increments the update number and sends the current state to everybody.
  void BroadcastUpdate();

  Service& _service;
  Hub& _hub;
  const int _seatCount;
  int _bet;
  bool _isPrivate;
  std::int64_t _owner;
  std::vector<RoomPlayer> _players;  // sorted by seat
  State _state = State::Waiting;
  std::optional<int> _nextHigherBet;
  int _updateNumber = 0;  // number of the last update
  std::string _gameId;
  core::Random _random;
  std::unique_ptr<AnyMatch> _match;
  std::optional<data::GameOverData<data::PlayerResultData>> _gameOver;

 private:
  static constexpr double MaxAbsenceSeconds = 30;

  RoomPlayer& Get(std::int64_t player);  // throws ApiError if the player isn't in this room
  void RequireRoomPlayer(std::int64_t player) { Get(player); }
  void MoveBotFromFriendSeat(std::int64_t player);
  int ChooseSeat(std::int64_t player) const;
  void SendReaction(std::int64_t player, data::CollectionItemType type, const std::string& item);
  std::optional<int> FindFriendSeat(std::int64_t player) const;
  bool IsPlaying(const RoomPlayer& roomPlayer) const { return _match && !_gameOver && !IsOut(roomPlayer.seat); }
  void Remove(std::int64_t player);
  void ChooseNextOwner();
  void EndInvites();
  void SetTimer(RoomPlayer& roomPlayer, double pauseSeconds, double durationSeconds);
  void Prompt(RoomPlayer& roomPlayer) { roomPlayer.promptNumber = _updateNumber + 1; }
  void ResetToWaiting();
  double ReadyTimeoutSeconds() const;

  bool StartReadyCheck();  // returns false if it is not possible yet
  std::optional<int> FindNextHigherBet() const;
  void RespondToRaise(std::int64_t player, PlayerState response);
  bool IsRaiseAccepted() const;
  void StartGameIfReady();
  void CollectBets();
  void KickBankruptPlayers();

  void StartGame();
  void ApplyMove(std::int64_t player, const Move& move);
  void UpdateAfterMove();
  void RestartTurnTimers(double pauseSeconds);
  void UpdateAutoPlay(RoomPlayer& roomPlayer);
  void EndGame(const std::vector<Outcome>& outcomes);
  void AwardLeaguePoints(const std::vector<Outcome>& outcomes);
  void FillPlayerResults(const std::vector<Outcome>& outcomes);
  void ClearTable();
  void EndExpiredTurns();
  void HandleTurnTimeout(RoomPlayer& roomPlayer);
  void ResetMissedTurns(std::int64_t player);
  bool IsConfirmationOverdue(const RoomPlayer& roomPlayer) const;
  bool HasIgnoredRaise(const RoomPlayer& roomPlayer) const;
  bool DeclineIgnoredRaise();
  void KickUnavailablePlayers();
  std::optional<data::KickReason> FindKickReason(const RoomPlayer& roomPlayer) const;

  const data::LobbyConfig& _config;
  std::map<std::int64_t, RoomInvite> _invites;
  double _friendReservationEnd = 0;
  double _time = 0;
  double _pauseEnd = 0;
  bool _hasStartedGame = false;
  bool _hasHadHumans = false;
  int _initialBet;
};

}  // namespace service
