#include "offer_rules.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// Applies OfferRules to the players, and pays the rewards. Stores which offers each player has claimed and seen.
class Offers {
 public:
  explicit Offers(Service& service) : _service(service) {
    service.database.Run(R"(
      create table if not exists offer_pages (
        player integer not null references players on delete cascade,
        offer text not null,
        count integer not null,
        claimed integer not null,
        seen integer not null,
        primary key (player, offer)) without rowid)");
    service.database.Run(R"(
      create table if not exists visits (
        player integer primary key references players on delete cascade,
        first integer not null,
        begin integer not null,
        last integer not null,
        absence integer not null))");
  }

  data::LobbyOfferResponse List(const Call& call) {
    constexpr int CooldownBetweenPopups = 2 * 60;
    data::LobbyOfferResponse response{
        .CycleCooldownSeconds = _service.settings.OfferPause,
        .CooldownBetweenPopupsSeconds = std::min(CooldownBetweenPopups, _service.settings.OfferPause)};
    Histories histories = Load(call.player);
    OfferRules rules = MakeRules(call, histories);
    bool canShowSeveralPopups = _service.settings.OfferPause <= 0;  // for tests
    response.Offers = canShowSeveralPopups ? rules.List() : rules.ListForLobby();
    for (auto& [name, offer] : response.Offers) {
      offer = ApplyPopupSetting(offer);
      if (name == "dailyBonus" && HasPopup(offer)) {
        response.CycleCooldownSeconds = 0;  // the bonus can only be claimed in its popup, so show that now
      }
    }
    for (const auto& [name, offer] : _service.settings.Offers) {
      response.Offers[name] = offer;
    }
    for (const auto& [name, item] : OfferRules::ShopItems) {
      if (response.Offers.contains(name)) {
        data::ShopOfferItemResponse& shopItem = response.OfferShopItems.emplace_back();
        shopItem.Id = item;
        shopItem.OfferName = name;
      }
    }
    return response;
  }

  data::ClaimOfferResponse Claim(const Call& call) {
    std::string name(call.pathParameters[0]);
    data::ClaimOfferResponse response;
    _service.database.Transaction([&] {
      Histories histories = Load(call.player);
      OfferRules rules = MakeRulesForClaim(call, histories, name);
      if (!rules.Find(name)) {
        throw ApiError(Keys::OfferNotAssigned);
      }
      std::optional<OfferRules::Reward> reward = rules.Claim(name);
      if (!reward) {
        throw ApiError(Keys::OfferNotClaimableByPlayer);
      }
      Save(call.player, name, histories[name]);
      for (const data::ResourceData& resource : reward->resources) {
        Pay(call.player, resource, reward->reason);
      }
      if (reward->boostSeconds > 0) {
        _service.leagues.ExtendBoost(call.player, reward->boostSeconds);
      }
      std::optional<json::Raw> updatedOffer = MakeRules(call, histories).Find(name);
      json::Raw noOffer;  // null, which removes the offer from the client
      response.UpdatedOffers[name] = ApplyPopupSetting(updatedOffer.value_or(noOffer));
    });
    return response;
  }

  void HidePopup(const Call& call) {
    std::string name(call.pathParameters[0]);
    Histories histories = Load(call.player);
    MakeRules(call, histories).HidePopup(name);
    Save(call.player, name, histories[name]);
  }

  net::Reply Get(const Call& call) {
    Histories histories = Load(call.player);
    std::optional<json::Raw> offer = MakeRules(call, histories).Find(call.Get("offerName"));
    if (!offer) {
      throw ApiError(Keys::OfferNotAssigned);
    }
    return {.body = "{\"offer\":" + offer->text + "}", .headers = {{"Content-Type", "application/json"}}};
  }

  /// Call this when the client loads its offers.
  void RecordVisit(std::int64_t player) {
    constexpr std::int64_t MaxVisitGapSeconds = 60 * 60;  // a longer gap starts a new visit
    std::int64_t now = _service.settings.NowSeconds();
    _service.database.Run("insert or ignore into visits values (?1, ?2, ?2, ?2, 0)", player, now);
    auto visits = _service.database.Get<std::int64_t, std::int64_t, std::int64_t>(
        "select begin, last, absence from visits where player = ?", player);
    auto [begin, last, absence] = visits.front();
    std::int64_t gap = now - last;
    if (gap > MaxVisitGapSeconds) {
      // An absence counts until the player has collected the bonus for it, which may be during a later visit.
      bool isBonusCollected = Load(player)["welcomeBackBonus"].claimTime >= begin;
      absence = isBonusCollected ? gap : std::max(absence, gap);
      begin = now;
    }
    begin = std::min(begin, now);  // the clock may have been set back since the visit began
    _service.database.Run("update visits set begin = ?, last = ?, absence = ? where player = ?", begin, now, absence,
                          player);
  }

 private:
  using Histories = std::map<std::string, OfferRules::History>;

  /// League points are not part of the wallet, but clients expect a wallet update for them, too.
  void Pay(std::int64_t player, const data::ResourceData& resource, const std::string& reason) {
    if (resource.Currency != data::Currency::LeaguePoints) {
      _service.accounts.AdjustBalance(player, resource.Currency, resource.Amount, reason);
      return;
    }
    int multiplier = _service.leagues.GetPointsMultiplier(player);
    // The offer already includes the multiplier, and AddPoints applies it again.
    _service.leagues.AddPoints(player, resource.Amount / multiplier);
    std::int64_t newScore = _service.leagues.GetStatistics(player).Data->Score.value_or(0);
    data::ResourceUpdateMessage message{.UpdatedResources = {{resource.Currency, newScore, resource.Amount}},
                                        .Reason = reason};
    _service.database.AfterCommit([this, player, message] { _service.accounts.OnWalletChanged(player, message); });
  }

  OfferRules MakeRules(const Call& call, Histories& histories) {
    return {histories, GetPlayer(call), _service.settings.NowSeconds()};
  }

  /// Lets the player claim yesterday's offers until ten minutes after midnight, because the client may still be showing
  /// them. Such a claim is backdated to the last second of yesterday. For each offer, this is possible only once, and
  /// only before the player claims the offer of the new day.
  OfferRules MakeRulesForClaim(const Call& call, Histories& histories, const std::string& name) {
    constexpr std::int64_t GraceSeconds = 10 * 60;
    OfferRules::Player player = GetPlayer(call);
    player.hasJustPlayed = true;  // some offers only appear after a game, but can still be claimed later
    std::int64_t now = _service.settings.NowSeconds();
    std::int64_t midnight = now - now % OfferRules::SecondsPerDay;
    std::int64_t endOfYesterday = midnight - 1;
    bool showsYesterdaysOffers =
        player.lastOfferRequestTime < midnight && player.lastOfferRequestTime >= midnight - OfferRules::SecondsPerDay;
    if (showsYesterdaysOffers && now < midnight + GraceSeconds && histories[name].claimTime < endOfYesterday) {
      Histories historiesCopy = histories;
      bool couldClaimYesterday = OfferRules(historiesCopy, player, endOfYesterday).Claim(name).has_value();
      if (couldClaimYesterday) {
        return {histories, player, endOfYesterday};
      }
    }
    return {histories, player, now};
  }

  OfferRules::Player GetPlayer(const Call& call) {
    // Players who are out first may leave during the game, and get their bet back when it ends.
    std::int64_t chips = _service.accounts.CountChips(call.player) + _service.pots.CountBets(call.player);
    std::int64_t now = _service.settings.NowSeconds();
    OfferRules::Player player{.id = call.player,
                              .firstVisit = now,  // the shop may load before the offers, which record the visit
                              .chips = chips,
                              .isVip = _service.vips.IsVip(call.player),
                              .hasJustPlayed = call.Get("isGameEnded") == "True",
                              .hasTournaments = !call.IsFromDomino(),
                              .league = _service.leagues.LeagueOf(call.player).id,
                              .isCompeting = _service.leagues.IsCompeting(call.player),
                              .boostEnd = _service.leagues.GetBoostEnd(call.player)};
    auto visits = _service.database.Get<std::int64_t, std::int64_t, std::int64_t, std::int64_t>(
        "select first, begin, last, absence from visits where player = ?", call.player);
    if (!visits.empty()) {
      std::tie(player.firstVisit, player.visitStart, player.lastOfferRequestTime, player.absenceSeconds) =
          visits.front();
    }
    auto [name, avatar, games] =
        _service.database
            .Get<std::string, std::string, int>("select name, avatar, won + lost + drawn from players where id = ?",
                                                call.player)
            .at(0);
    player.hasName = name != "Player" + std::to_string(call.player);
    player.hasAvatar = !avatar.empty();
    player.games = games;
    for (const data::City& city : _service.tournaments.GetCities(call.player)) {
      for (const data::TournamentBet& bet : city.AvailableBets) {
        bool isFirst = player.maxSeriesPrize == 0;  // counts even if the player can't afford any
        if (isFirst || bet.Bet <= player.chips) {
          player.maxSeriesPrize = std::max(player.maxSeriesPrize, bet.MaxReward);
        }
      }
      if (city.SeriesProgress && !player.activeSeries) {
        player.activeSeries = city;
      }
    }
    return player;
  }

  Histories Load(std::int64_t player) {
    Histories histories;
    for (auto& [offer, count, claimed, seen] : _service.database.Get<std::string, int, std::int64_t, std::int64_t>(
             "select offer, count, claimed, seen from offer_pages where player = ?", player)) {
      histories[offer] = {count, claimed, seen};
    }
    return histories;
  }

  void Save(std::int64_t player, const std::string& offer, const OfferRules::History& history) {
    _service.database.Run("insert or replace into offer_pages values (?, ?, ?, ?, ?)", player, offer, history.count,
                          history.claimTime, history.dismissedOnDay);
  }

  /// Disables the popup if HasOfferPopups is false. The offer stays available.
  json::Raw ApplyPopupSetting(const json::Raw& offer) const {
    return _service.settings.HasOfferPopups ? offer : WithoutPopup(offer);
  }

  Service& _service;
};

}  // namespace

void AddOfferRoutes(Service& service) {
  auto offers = std::make_shared<Offers>(service);
  service.getOfferPackIds = [=](const Call& call) {
    std::vector<std::string> packs;
    for (const data::ShopOfferItemResponse& item : offers->List(call).OfferShopItems) {
      packs.push_back(item.Id);
    }
    return packs;
  };
  Api& api = service.api;
  api.Add("POST /offers/lobby", {.isPlayerAction = false}, [=](const Call& call) {  // clients send it by themselves
    offers->RecordVisit(call.player);
    return offers->List(call);
  });
  api.Add("GET /offers/lobby/getOffer", [=](const Call& call) { return offers->Get(call); });
  api.Add("POST /offers/lobby/claim/{}", [=](const Call& call) { return offers->Claim(call); });
  api.Add("POST /offers/lobby/reject/{}", [=](const Call& call) { offers->HidePopup(call); });
  api.Add("POST /offers/lobby/markAsSeen/{}", [=](const Call& call) { offers->HidePopup(call); });
}

}  // namespace service
