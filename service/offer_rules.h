#pragma once

#include <functional>

#include "data/offers.h"

namespace service {

/// The same offer, which does not come up by itself.
json::Raw WithoutPopup(const json::Raw& offer);

/// What offers a player has, by rules for people who come every day. It knows no database and no clock.
class OfferRules {
 public:
  /// What is remembered of an offer.
  struct History {
    int count = 0;               // how often it was claimed, in the run or the day that goes on
    std::int64_t claimed = 0;    // the last time, in seconds
    std::int64_t seenOnDay = 0;  // when the player has turned it down or seen it
  };

  struct Player {
    std::int64_t id = 0;
    std::int64_t firstVisit = 0;  // when it began, in seconds
    std::int64_t visit = 0;       // the present one
    std::int64_t absence = 0;     // before that
    std::int64_t lastOffers = 0;  // when these were listed
    std::int64_t chips = 0;
    int games = 0;
    bool hasAvatar = false;
    bool hasName = false;
    bool isVip = false;
    bool hasJustPlayed = false;
    std::string league;                // none while it rests, or the player has not played in this season
    std::int64_t boostedUntil = 0;     // league points count twice before
    int greatestSeriesPrize = 0;       // in chips, of all cities
    std::optional<data::City> series;  // in which the player can go on
  };

  OfferRules(std::map<std::string, History>& histories, Player player, std::int64_t now)
      : _histories(histories), _player(player), _now(now) {}

  /// Of those that give nothing only one comes up at a time.
  data::Offers List() const;

  /// All offers for a return to the lobby: one alone comes up, and newcomers play first.
  data::Offers ListForLobby() const;

  /// None if there is no such offer now.
  std::optional<json::Raw> Find(const std::string& name) const;

  struct Reward {
    std::vector<data::ResourceData> resources;
    std::string reason;
    std::int64_t boost = 0;  // for how many seconds more league points count twice
  };

  /// Gives what the player gets. None if it can't be claimed now.
  std::optional<Reward> Claim(const std::string& name);

  /// It does not come up by itself again on this day.
  void Hide(const std::string& name) { _histories[name].seenOnDay = Today(); }

  static constexpr std::int64_t Day = 24 * 60 * 60;

  /// What the shop sells for each offer that is paid.
  static constexpr std::pair<const char*, const char*> ShopItems[] = {{"emaOffer", "offer_chips_25000"},
                                                                      {"lifetimeOffer", "offer_chips_10000"},
                                                                      {"tournamentTicketsOffer", "offer_tickets_30"}};

 private:
  struct Kind;
  static const std::vector<Kind>& Kinds();
  static const Kind* FindKind(std::string_view name);
  int GamesBeforePopup(const Kind& kind) const;

  std::int64_t Today() const { return _now / Day; }
  std::int64_t Tomorrow() const { return (Today() + 1) * Day; }
  static std::int64_t DayOf(std::int64_t time) { return time / Day; }
  History HistoryOf(const std::string& name) const;
  std::int64_t NextTime(const std::string& name, std::int64_t pause) const;
  int CountToday(const std::string& name) const;

  /// Fills what all offers have.
  void Begin(data::ClaimableOfferWithPopupResponse& offer, const char* name, bool canClaim,
             data::ClaimType type = data::ClaimType::Click) const;

  std::optional<data::DailyBonusOfferResponse> DailyBonus() const;
  std::optional<data::WheelOfFortuneOfferResponse> Wheel() const;
  std::optional<data::RewardedOfferResponse> Rewarded() const;
  std::optional<data::TicketsAdOfferResponse> TicketsAd() const;
  std::optional<data::BankruptOfferResponse> Bankrupt() const;
  std::optional<data::WelcomeBackBonusOfferResponse> WelcomeBack() const;
  std::optional<data::NameAndAvatarOfferResponse> NameAndAvatar() const;
  std::optional<data::LeagueRatingOfferResponse> LeagueRating() const;
  std::optional<data::LeagueRatingMultiplierOfferResponse> LeagueRatingMultiplier() const;
  std::optional<data::PaymentOfferResponse> Payment(const char* name) const;
  std::optional<data::TournamentsOfferResponse> Tournaments() const;
  std::optional<data::VipOfferResponse> Vip() const;
  std::optional<data::ClaimableOfferWithPopupResponse> RateUs() const;
  std::optional<data::ClaimableOfferWithPopupResponse> Interstitial() const;
  int DailyRun() const;

  std::map<std::string, History>& _histories;
  const Player _player;
  const std::int64_t _now;
};

}  // namespace service
