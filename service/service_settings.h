#pragma once

#include <chrono>

#include "data/client_outdated_info_response.h"
#include "data/configs.h"
#include "data/offers.h"
#include "data/technical_works.h"
#include "engine/core/system.h"

namespace service {

/// A fault that is injected into requests and new hub connections.
struct Fault {
  std::string Path;         // prefix of the affected paths; {} matches any segment
  int Times = -1;           // number of affected requests; -1 for all
  double ReplyDelay = 0;    // delay of the response, in seconds
  double RequestDelay = 0;  // delay of the request, in seconds; the client can cancel it in the meantime
  int Status = 0;           // returned instead of handling the request, unless it is 0
  std::optional<std::string> Body;
  bool IsReplyTruncated = false;  // the connection closes before the last byte of the response
  bool IsRequestLost = false;     // like IsReplyTruncated, but the request isn't handled either

  JSON(Path, Times, Named("delay", ReplyDelay), Named("way", RequestDelay), Status, Body,
       Named("isCut", IsReplyTruncated), Named("isLost", IsRequestLost))
};

/// Settings that can change while the service runs. Tests change them through the /control routes.
struct ServiceSettings {
  double ClockShift = 0;     // in seconds, relative to the clock of this machine
  int TokenLifetime = 3600;  // in seconds
  bool IsCaptchaNeeded = false;
  std::optional<data::TechnicalWorksDataResponse> Maintenance;
  std::optional<data::ClientOutdatedInfoResponse> Outdated;
  data::FeaturesConfig Features{.StableFeatures = {.ShowOffersInShop = true}};
  bool IsTutorialPaid = true;                  // whether players get a reward for completing it
  double TableChanges = 0.8;                   // simulated changes per second in each list of the lobby
  double BotDelayFactor = 1;                   // factor for the time that bots take to join, think and leave
  double BotActivity = 1;                      // factor for how often bots send smiles, raise bets and leave
  double PauseFactor = 1;                      // factor for the pauses in which clients show events
  int ReadyTime = 15;                          // in seconds, for players to confirm that they are ready
  int TurnTime = 30;                           // in seconds
  std::int64_t SeasonSeconds = 7 * 24 * 3600;  // length of a league season; 0 disables the leagues
  bool HasOfferPopups = true;                  // whether offers open popups in the lobby
  int OfferPause = 5 * 60;                     // in seconds, between two cycles of offer popups
  data::Offers Offers;                         // replace the players' own offers with the same names
  std::optional<int> Seed;                     // if set, all games start with the same deal
  std::vector<Fault> Faults;

  JSON(ClockShift, TokenLifetime, IsCaptchaNeeded, Named("works", Maintenance), Outdated, Features, IsTutorialPaid,
       TableChanges, Named("opponentDelay", BotDelayFactor), Named("opponentWhims", BotActivity),
       Named("roomPause", PauseFactor), ReadyTime, TurnTime, SeasonSeconds, Named("doOffersComeUp", HasOfferPopups),
       OfferPause, Offers, Seed, Faults)

  /// Current Unix time of the service, including ClockShift.
  std::int64_t NowMilliseconds() const {
    auto now = core::System::Get().UnixTime() + std::chrono::duration<double>(ClockShift);
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
  }
  std::int64_t NowSeconds() const { return NowMilliseconds() / 1000; }
};

}  // namespace service
