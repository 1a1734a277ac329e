/*
 * Builds a room update of realistic size, filled by hand and without any input. The values are the
 * same on every call, so measurements and fuzzer runs can be repeated.
 */
#pragma once

#include "data/games.h"

// Records as the server sends them, for fuzzers and benchmarks.

namespace samples {

/// Returns a card game with six players, who use all features of a seat.
inline data::LobbyRoom<data::QuarnGame>::Update MakeCardRoom() {
  using enum data::QuarnRoomPlayerGameplayState;
  // Needs one entry for each of the six seats that the loop below fills.
  constexpr data::QuarnRoomPlayerGameplayState Roles[] = {Attacker, Defender, Attacker, Passer, Finisher, Attacker};
  data::LobbyRoom<data::QuarnGame>::Update update;
  update.Id = "room-6f1d2c";
  update.GameId = "game-81f0a9";
  update.Bet = 500;
  update.ServerTimestamp = 1766500000000;
  update.SequentialNumber = 412;
  update.RoomState = data::LobbyRoomState::Gameplay;
  // The empty braces leave the upper card and its ordinal unset, so both attacks are still
  // unbeaten.
  update.GameData = {.TrumpCard = 781, .Table = {{{}, {}, 265, 4}, {{}, {}, 521, 5}}};
  for (int i = 0; i < 6; ++i) {
    auto& seat = update.Players.emplace_back();
    // This is 2^53 + 1, which a double cannot represent, so an id that passes through floating
    // point changes.
    seat.Id = 9007199254740993 + i;
    seat.Name = "Player number " + std::to_string(i);
    seat.AvatarUrl = "https://cdn.example.com/avatars/" + std::to_string(seat.Id) + "/";
    seat.HatId = "hat_gold_01";
    seat.LeagueId = "league_silver";
    seat.CityId = "city_lisbon";
    seat.TrophyTier = 2;
    seat.SeatIndex = i;
    seat.Timer = {{.StartTime = 1766500000, .EndTime = 1766500015}};
    seat.IsConnected = true;
    seat.ProfileStatusId = "status_collector";
    seat.State = data::LobbyRoomPlayerState::Gameplay;
    // All hands hold the same cards, but the ordinals differ: seat 0 has 0, 6, ... 30 and seat 5
    // has 5, 11, ... 35.
    seat.GameData = {.CardsCount = 6,
                     .Cards = {{777, 1033, 266, 522, 778, 1034}},
                     .CardsOrdinals = {i, i + 6, i + 12, i + 18, i + 24, i + 30},
                     .State = Roles[i]};
  }
  return update;
}

}  // namespace samples
