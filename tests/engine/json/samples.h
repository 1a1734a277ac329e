/*
 * Defines records with many kinds of members and fills them with fixed values, so that each run
 * works on the same data. Profile is flat and wide, while RoomUpdate nests seats, hands, slots and
 * a table through vectors and optionals. MakeProfile and MakeRoomUpdate build one filled instance
 * of each, leaving some members at their defaults so that empty optionals and false flags occur
 * too.
 */
#pragma once

#include <map>

#include "engine/json/json.h"

// Records like those of the game, for tests, fuzzers and benchmarks.

namespace samples {

/// A record with 30 members.
struct Profile {
  std::int64_t PlayerId = 0;
  std::string DisplayName;
  std::string AvatarUrl;
  std::string HatId;
  std::string LeagueId;
  std::string CityId;
  std::string ProfileStatusId;
  std::int64_t Chips = 0;
  int Tickets = 0;
  int Rating = 0;
  int GamesPlayed = 0;
  int GamesWon = 0;
  std::int64_t BestWin = 0;
  std::int64_t RegisteredAt = 0;
  bool IsOnline = false;
  bool IsFriend = false;
  bool IsBanned = false;
  bool IsVip = false;
  bool HasBindings = false;
  double WinRate = 0;
  double AverageBet = 0;
  double Luck = 0;
  std::string Region;
  std::string Language;
  std::string Title;
  std::string About;
  std::optional<int> TrophyTier;
  std::optional<std::int64_t> LeagueScore;
  std::optional<int> SeasonPlace;
  std::int64_t LastSeenAt = 0;

  // The list must name each member of the record, or it doesn't compile. A new member therefore
  // has to be added here as well.
  JSON(PlayerId, DisplayName, AvatarUrl, HatId, LeagueId, CityId, ProfileStatusId, Chips, Tickets, Rating, GamesPlayed,
       GamesWon, BestWin, RegisteredAt, IsOnline, IsFriend, IsBanned, IsVip, HasBindings, WinRate, AverageBet, Luck,
       Region, Language, Title, About, TrophyTier, LeagueScore, SeasonPlace, LastSeenAt)
};

enum class SeatState { None, Waiting, Confirmation, Ready, Gameplay };
enum class Role { Cuckold, Defender, Attacker, Taker, Passer, Finisher };
// Starts at 1, so 0 has no name here. RoomUpdate therefore sets Lobby as its default explicitly.
enum class RoomType { Lobby = 1, Tournament = 2 };

struct Timer {
  std::int64_t StartTime = 0;
  std::int64_t EndTime = 0;

  JSON(StartTime, EndTime)
};

struct Hand {
  // The type needs its namespace because the member has the same name and hides it inside the
  // record.
  samples::Role Role = Role::Attacker;
  std::vector<int> Cards;
  std::vector<int> Ordinals;
  bool CanAttack = false;
  bool CanPass = false;

  JSON(Role, Cards, Ordinals, CanAttack, CanPass)
};

struct Seat {
  std::int64_t Id = 0;
  std::string Name;
  std::string AvatarUrl;
  std::optional<std::string> HatId;
  std::optional<std::string> LeagueId;
  std::optional<std::string> CityId;
  std::optional<int> TrophyTier;
  std::optional<int> SeatIndex;
  std::optional<samples::Timer> Timer;
  bool IsConnected = false;
  std::optional<std::string> ProfileStatusId;

  JSON(Id, Name, AvatarUrl, HatId, LeagueId, CityId, TrophyTier, SeatIndex, Timer, IsConnected, ProfileStatusId)
};

template <class Game>
struct LobbySeat : Seat {
  std::optional<Game> GameData;
  std::optional<int> Revenue;
  std::optional<int> Place;
  SeatState State = SeatState::None;

  // A derived record needs a list of its own, and Base adds the members of Seat to it. Without
  // this list, reading the record wouldn't compile.
  JSON(Base<Seat>(this), GameData, Revenue, Place, State)
};

struct Slot {
  int Down = 0;
  int DownOrdinal = 0;
  std::optional<int> Up;
  std::optional<int> UpOrdinal;

  JSON(Down, DownOrdinal, Up, UpOrdinal)
};

struct Table {
  std::optional<int> TrumpCard;
  int DeckCount = 0;
  std::vector<int> Release;
  std::vector<Slot> Slots;

  // Slots appears as "table" in JSON, so renaming the field doesn't change the format, but
  // changing this text does.
  JSON(TrumpCard, DeckCount, Release, Named("table", Slots))
};

struct RoomUpdate {
  // A virtual function keeps the record from being an aggregate, so it can't be filled with a
  // braced list of its members as Slot and Timer are below.
  virtual ~RoomUpdate() = default;

  std::string Id;
  samples::RoomType RoomType = RoomType::Lobby;
  bool IsPrivate = false;
  std::optional<std::string> GameId;
  int Bet = 0;
  std::optional<int> BetToRaise;
  std::int64_t ServerTimestamp = 0;
  int SequentialNumber = 0;
  std::vector<LobbySeat<Hand>> Players;
  std::optional<Table> GameData;

  JSON(Id, RoomType, IsPrivate, GameId, Bet, BetToRaise, ServerTimestamp, SequentialNumber, Players, GameData)
};

inline Profile MakeProfile() {
  Profile profile;
  // This is 2^53 + 1, which gets rounded if it passes through a double.
  profile.PlayerId = 9007199254740993;
  // The quotes need escaping in JSON, and the é in About takes more than one byte in UTF-8.
  profile.DisplayName = "Ann of the \"Green\" Table";
  profile.AvatarUrl = "https://cdn.example.com/avatars/9007199254740993/";
  profile.HatId = "hat_gold_01";
  profile.LeagueId = "league_silver";
  profile.CityId = "city_lisbon";
  profile.ProfileStatusId = "status_collector";
  profile.Chips = 125000;
  profile.Tickets = 14;
  profile.Rating = 1830;
  profile.GamesPlayed = 5120;
  profile.GamesWon = 2071;
  profile.BestWin = 250000;
  profile.RegisteredAt = 1650000000000;
  profile.IsOnline = profile.IsVip = true;
  // Matches the counts above: 2071 / 5120 = 0.4044921875.
  profile.WinRate = 0.4044921875;
  profile.AverageBet = 512.5;
  profile.Luck = 0.25;
  profile.Region = "eu-west";
  profile.Language = "pt";
  profile.Title = "Queen of Spades";
  profile.About = "Plays every evening, loves domino and café tables";
  profile.TrophyTier = 3;
  profile.LeagueScore = 88120;
  profile.SeasonPlace = 17;
  profile.LastSeenAt = 1766500000000;
  return profile;
}

/// Returns a game with six players.
inline RoomUpdate MakeRoomUpdate() {
  RoomUpdate update;
  update.Id = "room-6f1d2c";
  update.GameId = "game-81f0a9";
  update.Bet = 500;
  update.ServerTimestamp = 1766500000000;
  update.SequentialNumber = 412;
  for (int i = 0; i < 6; ++i) {
    // The reference is valid until the next emplace_back, which may move the seats, so it mustn't
    // be used beyond this pass.
    LobbySeat<Hand>& seat = update.Players.emplace_back();
    seat.Id = 9007199254740993 + i;
    seat.Name = "Player number " + std::to_string(i);
    seat.AvatarUrl = "https://cdn.example.com/avatars/" + std::to_string(seat.Id) + "/";
    seat.HatId = "hat_gold_01";
    seat.LeagueId = "league_silver";
    seat.CityId = "city_lisbon";
    seat.ProfileStatusId = "status_collector";
    seat.SeatIndex = i;
    seat.IsConnected = true;
    seat.State = SeatState::Gameplay;
    Hand& hand = seat.GameData.emplace();
    for (int card = 0; card < 16; ++card) {
      // The card's remainder by 4 picks a multiple of 256, and the card is added: 0 gives 256, 5
      // gives 2 * 256 + 5 = 517 and 15 gives 4 * 256 + 15 = 1039.
      hand.Cards.push_back((card % 4 + 1) * 256 + card);
      // Ranges of neighbouring seats overlap: the first has 0 to 15, the second 6 to 21.
      hand.Ordinals.push_back(i * 6 + card);
    }
  }
  // Just one seat gets a timer, so the output has both a nested record and empty optionals in the
  // same place.
  update.Players[2].Timer = {{.StartTime = 1766500000, .EndTime = 1766500015}};
  Table& table = update.GameData.emplace();
  table.TrumpCard = 781;
  table.DeckCount = 12;
  // Copies the 16 cards of the first seat. This relies on the loop above having set its GameData.
  table.Release = update.Players[0].GameData->Cards;
  // The last slot leaves Up and UpOrdinal empty, while the other two set both.
  table.Slots = {{262, 4, 268, 9}, {263, 5, 269, 10}, {518, 11, {}, {}}};
  return update;
}

}  // namespace samples
