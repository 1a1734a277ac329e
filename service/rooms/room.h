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

/// Somebody who sits at a table.
struct Sitter {
  data::PlayerPublic card;
  int seat = 0;
  data::LobbyRoomPlayerState state = data::LobbyRoomPlayerState::Waiting;
  std::optional<data::TimerDataResponse> timer;
  double deadline = 0;             // the end of the timer on the clock of the room
  int asked = 0;                   // the number of the change with which the timer began
  int missed = 0;                  // turns in a row
  bool isAsleep = false;           // and what is left of this turn is played for him
  std::optional<double> helpTime;  // when the next move is made for him, if he needs not make it himself
  bool isMadeUp = false;
  bool isConnected = false;
  double lastSeen = 0;   // on the clock of the room
  bool hasLeft = false;  // and only the game still needs the seat
  std::optional<int> revenue;
  std::optional<int> place;

  std::int64_t Id() const { return card.Id; }

  /// Says in a record of the protocol who this is.
  void Introduce(auto& player) const {
    player.Id = card.Id;
    player.Name = card.Name;
    player.AvatarUrl = card.AvatarUrl;
    player.LeagueId = card.LeagueId;
    player.CityId = card.CityId;
    player.TrophyTier = card.TrophyTier;
    player.ProfileStatusId = card.ProfileStatusId;
  }
};

/// A table from the first who sits down until the last has left: who sits where and is ready, what they play for and
/// whose time runs. Everybody there is told of each change. What a player asks for is refused with the key of the
/// reason, and then changes nothing.
class Room {
 public:
  using State = data::LobbyRoomState;
  using PlayerState = data::LobbyRoomPlayerState;

  struct Place {
    Service& service;
    Hub& hub;  // of all tables of the game
    const data::LobbyConfig& config;
  };

  Room(const Place& place, const data::RoomSettings& settings, int seats, std::int64_t owner);
  virtual ~Room() = default;

  const std::string id = core::NewId();

  void SitDown(std::int64_t player);
  void Exit(std::int64_t player);
  void Kick(std::int64_t player, data::KickReason reason);

  void ChangeSeat(std::int64_t player, int seat);
  void SetPrivacy(std::int64_t player, bool isPrivate);
  void Ready(std::int64_t player);
  void InitiateRaise(std::int64_t player);
  void AcceptRaise(std::int64_t player);
  void DeclineRaise(std::int64_t player);
  void Surrender(std::int64_t player);
  void SendSmile(std::int64_t player, const std::string& smile);
  void SendPhrase(std::int64_t player, const std::string& phrase);

  /// Keeps a seat free for a while. Into a private room only those come who are invited.
  void Invite(std::int64_t from, std::int64_t to);
  void LetChooseGuests();  // before strangers take all places
  void ForgetInvited(std::int64_t player);

  /// A move of the game. What it answers is the reason to refuse it, or an empty text.
  using Move = std::function<std::string(AnyMatch& match, int seat)>;
  void Play(std::int64_t player, const Move& move);

  /// Does what is part of the game but no turn, so that everybody's time goes on.
  void PlayAside(std::int64_t player, const Move& move);

  /// Plays for somebody with a move that the game finds itself. Tells whether there was one worth making.
  bool PlayFor(std::int64_t player, bool isCasual = false);
  double ThinkingTime(std::int64_t player);

  /// The player has come with a client, or the line is lost, which takes nobody's seat.
  void Connect(std::int64_t player, bool isConnected);

  /// Lets time pass for those who sit there.
  void Pass(double seconds);

  virtual void ShowInLobby() = 0;

  /// What each player puts in for a game.
  virtual int Stake() const { return _bet; }

  virtual data::RoomType Type() const = 0;
  virtual std::string GameName() const = 0;
  virtual json::Raw GetSettingsText() const = 0;  // as clients read them

  Hub& GetHub() const { return _hub; }
  data::RoomConnectionData Connection() const;   // for those who sit here
  double Time() const { return _time; }          // in seconds
  double PauseEnd() const { return _pauseEnd; }  // until then clients show what has happened last
  State GetState() const { return _state; }
  int Bet() const { return _bet; }
  std::optional<int> BetToRaise() const { return _betToRaise; }
  bool IsPrivate() const { return _isPrivate; }
  std::int64_t Owner() const { return _owner; }
  const std::vector<Sitter>& Sitters() const { return _sitters; }
  const Sitter* Find(std::int64_t player) const;
  bool HasPeople() const;  // who are not made up
  bool IsFull() const { return std::ssize(_sitters) == _seats; }
  bool IsOpen() const { return !_isPrivate && _state == State::Waiting && !IsFull(); }
  bool HasPlayed() const { return _hasPlayed; }
  bool IsInvited(std::int64_t player) const { return _invited.contains(player); }
  const std::map<std::int64_t, double>& Invited() const { return _invited; }  // with the times
  int CountFreeSeats() const;  // that nobody who is invited is likely to take
  int CountChanges() const { return _number; }

 protected:
  virtual std::unique_ptr<AnyMatch> Deal(core::Random& random) const = 0;
  virtual bool IsInPairs() const { return false; }
  virtual bool IsOut(int seat) const = 0;  // has nothing to do any more in the game that goes on
  virtual void Tell(const Sitter& receiver) const = 0;

  /// Is called with each change, for what is to be kept of a game.
  virtual void Record() {}

  /// A move has been made, and maybe the last one.
  virtual void Judge() {}

  /// Everybody has been told how the game has ended.
  virtual void CloseGame() {}

  /// Each change is told with the next number.
  void Change();

  Service& _service;
  Hub& _hub;
  const int _seats;
  int _bet;
  bool _isPrivate;
  std::int64_t _owner;
  std::vector<Sitter> _sitters;  // by their seats
  State _state = State::Waiting;
  std::optional<int> _betToRaise;
  int _number = 0;  // of the last change
  std::string _gameId;
  core::Random _random;
  std::unique_ptr<AnyMatch> _match;
  std::optional<data::GameOverData<data::PlayerResultData>> _gameOver;

 private:
  static constexpr double LongestAbsence = 30;  // in seconds

  Sitter& Get(std::int64_t player);
  int ChooseSeat(std::int64_t player) const;
  void React(std::int64_t player, data::CollectionItemType type, const std::string& item);
  void Remove(std::int64_t player);
  void EndInvites();
  void SetTimer(Sitter& sitter, double pause, double duration);
  void WaitForPlayers();
  double ReadyTime() const;

  bool BeginChecking();  // whether all are ready, once everybody has come
  void AnswerRaise(std::int64_t player, PlayerState answer);
  void BeginWhenReady();
  void SendAwayBankrupt();

  void Begin();
  void Apply(std::int64_t player, const Move& move);
  void AfterMove();
  void EndGame(const std::vector<Outcome>& outcomes);
  void CountForLeagues();
  void ClearTable();
  void EndTurns();
  void EndTurn(Sitter& sitter);
  void Wake(std::int64_t player);
  void SendAway();

  const data::LobbyConfig& _config;
  std::map<std::int64_t, double> _invited;
  double _choosesUntil = 0;
  double _time = 0;
  double _pauseEnd = 0;
  bool _hasPlayed = false;
  int _usualBet;
};

}  // namespace service
