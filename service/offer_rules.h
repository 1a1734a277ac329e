#pragma once

#include <functional>

#include "data/offers.h"

namespace service {

/// Returns whether the offer opens a popup in the lobby.
bool HasPopup(const json::Raw& offer);

/// Returns a copy of the offer with its popup disabled.
json::Raw WithoutPopup(const json::Raw& offer);

/// Decides which offers a player has. Uses neither the database nor the clock: the caller provides all data.
class OfferRules {
 public:
  /// A player's history with an offer.
  struct History {
    /// For the daily bonus, the number of claims in the current streak. For other offers, the number of claims on the
    /// day of the last claim.
    int count = 0;
    std::int64_t claimTime = 0;       // time of the last claim, in seconds
    std::int64_t dismissedOnDay = 0;  // day on which the player last closed the offer's popup without a claim
  };

  struct Player {
    std::int64_t id = 0;
    std::int64_t firstVisit = 0;            // start of the first visit, in seconds
    std::int64_t visitStart = 0;            // start of the current visit
    std::int64_t absenceSeconds = 0;        // the longest since the player last collected the bonus for returning
    std::int64_t lastOfferRequestTime = 0;  // when the player last loaded the list of offers
    std::int64_t chips = 0;
    int games = 0;
    bool hasAvatar = false;
    bool hasName = false;
    bool isVip = false;
    bool hasJustPlayed = false;
    bool hasTournaments = true;  // false in Domino
    std::string league;
    bool isCompeting = false;                // in the current season of the league
    std::int64_t boostEnd = 0;               // until then, league points count double
    int maxSeriesPrize = 0;                  // in chips, for a bet that the player can afford
    std::optional<data::City> activeSeries;  // a city whose series the player can resume
  };

  OfferRules(std::map<std::string, History>& histories, Player player, std::int64_t now)
      : _histories(histories), _player(player), _now(now) {}

  /// Returns all of the player's offers. Of those without a reward, at most one opens a popup.
  data::Offers List() const;

  /// Like List, but for a player who returns to the lobby: at most one offer opens a popup, apart from the bonus
  /// for returning players, and new players see no popups until they have played a few games.
  data::Offers ListForLobby() const;

  /// Returns nothing if the player doesn't currently have this offer.
  std::optional<json::Raw> Find(const std::string& name) const;

  struct Reward {
    std::vector<data::ResourceData> resources;
    std::string reason;
    std::int64_t boostSeconds = 0;  // extends the period in which league points count double
  };

  /// Records a claim and returns its reward, or nothing if the offer can't be claimed now.
  std::optional<Reward> Claim(const std::string& name);

  /// Disables the popup of the offer for the rest of the day.
  void HidePopup(const std::string& name) { _histories[name].dismissedOnDay = Today(); }

  static constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;

  /// The offers that cost money, with the ids of their shop items.
  static constexpr std::pair<const char*, const char*> ShopItems[] = {{"emaOffer", "offer_chips_25000"},
                                                                      {"lifetimeOffer", "offer_chips_10000"},
                                                                      {"tournamentTicketsOffer", "offer_tickets_30"}};

 private:
  struct Kind;
  static const std::vector<Kind>& Kinds();
  static const Kind* FindKind(std::string_view name);
  int GamesBeforePopup(const Kind& kind) const;

  std::int64_t Today() const { return _now / SecondsPerDay; }
  std::int64_t NextMidnight() const { return (Today() + 1) * SecondsPerDay; }
  static std::int64_t DayOf(std::int64_t time) { return time / SecondsPerDay; }
  History HistoryOf(const std::string& name) const;
  std::int64_t NextClaimTime(const std::string& name, std::int64_t cooldown) const;
  int CountClaimsToday(const std::string& name) const;
  bool IsWithinCooldown(std::int64_t lastDay, std::int64_t cooldownDays) const;

  void FillCommonFields(data::ClaimableOfferWithPopupResponse& offer, const char* name, bool canClaim,
                        data::ClaimType type = data::ClaimType::Click) const;

  std::optional<data::DailyBonusOfferResponse> MakeDailyBonusOffer() const;
  std::optional<data::WheelOfFortuneOfferResponse> MakeWheelOffer() const;
  std::optional<data::RewardedOfferResponse> MakeRewardedOffer() const;
  std::optional<data::TicketsAdOfferResponse> MakeTicketsAdOffer() const;
  std::optional<data::BankruptOfferResponse> MakeBankruptOffer() const;
  std::optional<data::WelcomeBackBonusOfferResponse> MakeWelcomeBackOffer() const;
  std::optional<data::NameAndAvatarOfferResponse> MakeNameAndAvatarOffer() const;
  std::optional<data::LeagueRatingOfferResponse> MakeLeagueRatingOffer() const;
  std::optional<data::LeagueRatingMultiplierOfferResponse> MakeLeagueRatingMultiplierOffer() const;
  std::int64_t GetPaymentOfferEnd(std::string_view name) const;  // 0 or in the past if it isn't available
  std::optional<data::PaymentOfferResponse> MakePaymentOffer(const char* name) const;
  std::optional<data::TournamentsOfferResponse> MakeTournamentsOffer() const;
  std::optional<data::VipOfferResponse> MakeVipOffer() const;
  std::optional<data::ClaimableOfferWithPopupResponse> MakeRateUsOffer() const;
  std::optional<data::ClaimableOfferWithPopupResponse> MakeInterstitialOffer() const;
  int DailyStreak() const;

  std::map<std::string, History>& _histories;
  const Player _player;
  const std::int64_t _now;
};

}  // namespace service
