#pragma once

#include <chrono>

#include "data/client_outdated_info_response.h"
#include "data/configs.h"
#include "data/offers.h"
#include "data/technical_works.h"

namespace service {

/// What goes wrong with the answers to some calls, and with hubs that are opened.
struct Fault {
  std::string Path;  // how the path of the calls begins, with {} for any part
  int Times = -1;    // after which all is well again
  double Delay = 0;  // in seconds
  double Way = 0;    // of the calls, in seconds: until they arrive the client can drop them
  int Status = 0;    // instead of an answer
  std::optional<std::string> Body;
  bool IsCut = false;   // the line is lost before the last byte
  bool IsLost = false;  // and before anybody has heard the call

  JSON(Path, Times, Delay, Way, Status, Body, IsCut, IsLost)
};

/// What the service finds itself in. A start with a control road lets others change it.
struct Situation {
  double ClockShift = 0;     // in seconds, against the clock of the machine
  int TokenLifetime = 3600;  // in seconds
  bool IsCaptchaNeeded = false;
  std::optional<data::TechnicalWorksDataResponse> Works;
  std::optional<data::ClientOutdatedInfoResponse> Outdated;
  std::optional<data::FeaturesConfig> Features;  // in place of the usual ones
  bool IsTutorialPaid = true;                    // players get something when they are new
  double TableChanges = 0.8;                     // a second, in each list of the lobby
  double OpponentDelay = 1;                      // times what those who are made up take to come, to think and to leave
  double OpponentWhims = 1;                      // times how often they smile, raise the stakes and leave
  double RoomPause = 1;                          // times the pauses in which clients show what has happened
  int ReadyTime = 15;                            // in seconds, to confirm that one plays
  int TurnTime = 30;                             // in seconds
  std::int64_t SeasonSeconds = 7 * 24 * 3600;    // of the leagues; without any they rest
  bool DoOffersComeUp = true;                    // by themselves, in the lobby
  int OfferPause = 5 * 60;                       // in seconds, from one round of them to the next
  data::Offers Offers;                           // in place of the usual ones of these names, for all players
  std::optional<int> Seed;                       // deals alike in every game
  std::vector<Fault> Faults;

  JSON(ClockShift, TokenLifetime, IsCaptchaNeeded, Works, Outdated, Features, IsTutorialPaid, TableChanges,
       OpponentDelay, OpponentWhims, RoomPause, ReadyTime, TurnTime, SeasonSeconds, DoOffersComeUp, OfferPause, Offers,
       Seed, Faults)

  /// The time of the service, since 1970.
  std::int64_t Milliseconds() const {
    auto now = std::chrono::system_clock::now().time_since_epoch() + std::chrono::duration<double>(ClockShift);
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
  }
  std::int64_t Seconds() const { return Milliseconds() / 1000; }
};

}  // namespace service
