/*
 * Answers the lobby's requests about offers and keeps, in two tables, what the offer rules need to
 * remember of a player. A request loads the player's histories, opens an OfferRules over them with
 * a snapshot of the player and one fixed time, and asks it to list, find, claim or hide. Changes
 * the rules make to the histories last only once Save writes them back. Listing also notes the
 * visit, and claiming later reads that time to decide whether yesterday's offers still count, so
 * the two depend on each other through the visits table.
 */
#include "offer_rules.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// Keeps what is remembered of the offers of all players.
class OffersOffice {
 public:
  explicit OffersOffice(Service& service) : _service(service) {
    // One row per player and offer. The column claimed is a time in seconds, while seen is the
    // number of a day.
    service.database.Run(R"(
      create table if not exists offer_pages (
        player integer not null references players on delete cascade,
        offer text not null,
        count integer not null,
        claimed integer not null,
        seen integer not null,
        primary key (player, offer)) without rowid)");
    // The first three times are in seconds. The column absence is the length of the gap before the
    // current visit, and 0 during the first one.
    service.database.Run(R"(
      create table if not exists visits (
        player integer primary key references players on delete cascade,
        first integer not null,
        begin integer not null,
        last integer not null,
        absence integer not null))");
  }

  // The visit is noted before Open reads it, so the rules already see the new visit and the
  // absence before it.
  data::LobbyOfferResponse List(const Call& call) {
    constexpr int CooldownBetweenPopups = 2 * 60;
    NoteVisit(call.player);
    // The popup cooldown never exceeds the pause: a pause of 45 gives 45, one of 600 gives 120,
    // and 0 gives 0.
    data::LobbyOfferResponse response{
        .CycleCooldownSeconds = _service.situation.OfferPause,
        .CooldownBetweenPopupsSeconds = std::min(CooldownBetweenPopups, _service.situation.OfferPause)};
    Histories histories = Load(call.player);
    OfferRules rules = Open(call, histories);
    response.Offers = _service.situation.OfferPause > 0 ? rules.ListForLobby() : rules.List();
    for (auto& [name, offer] : response.Offers) {
      offer = Change(offer);
      // WithoutPopup alters the text only if the popup is enabled, so a difference means it still
      // is. This must come after Change, which may have disabled it.
      if (name == "dailyBonus" && offer.text != WithoutPopup(offer).text) {
        response.CycleCooldownSeconds = 0;  // as it has no tile, and the last round may have brought nothing
      }
    }
    // These replace computed offers of the same name and do not go through Change, so their popups
    // stay as configured.
    for (const auto& [name, offer] : _service.situation.Offers) {
      response.Offers[name] = offer;
    }
    // Runs after the replacements, so that configured offers get their shop items too.
    for (const auto& [name, item] : OfferRules::ShopItems) {
      if (response.Offers.contains(name)) {
        data::ShopOfferItemResponse& shopItem = response.OfferShopItems.emplace_back();
        shopItem.Id = item;
        shopItem.OfferName = name;
      }
    }
    return response;
  }

  /// In one step, so that nothing is paid twice.
  data::ClaimOfferResponse Claim(const Call& call) {
    std::string name(call.places[0]);
    data::ClaimOfferResponse response;
    _service.database.AtOnce([&] {
      Histories histories = Load(call.player);
      OfferRules rules = OpenForClaim(call, histories, name);
      // Find fails for an unknown name or an offer the player does not have now. An offer that is
      // there but cannot be claimed, such as one that is bought, is refused below instead.
      if (!rules.Find(name)) {
        throw Refusal(Keys::OfferNotAssigned);
      }
      std::optional<OfferRules::Reward> reward = rules.Claim(name);
      if (!reward) {
        throw Refusal(Keys::OfferNotClaimableByPlayer);
      }
      // Promotions give an empty reward, but their claim is saved all the same, because their
      // cooldowns depend on it.
      Save(call.player, name, histories[name]);
      for (const data::ResourceData& resource : reward->resources) {
        Pay(call.player, resource, reward->reason);
      }
      if (reward->boost > 0) {
        _service.leagues.BoostFor(call.player, reward->boost);
      }
      // Opened anew at the current time and after paying, so the answer reflects the new balance
      // and history. An offer that is gone, such as bankrupt during its cooldown, is answered with
      // a default Raw.
      response.UpdatedOffers[name] = Change(Open(call, histories).Find(name).value_or(json::Raw()));
    });
    return response;
  }

  void Hide(const Call& call) {
    std::string name(call.places[0]);
    Histories histories = Load(call.player);
    Open(call, histories).Hide(name);
    Save(call.player, name, histories[name]);
  }

  /// The answer for one offer is read by other rules.
  net::Reply Get(const Call& call) {
    Histories histories = Load(call.player);
    std::optional<json::Raw> offer = Open(call, histories).Find(call.Get("offerName"));
    if (!offer) {
      throw Refusal(Keys::OfferNotAssigned);
    }
    // The offer is already JSON, so it is inserted as it is. Serializing it again as a string
    // would quote it.
    return {.body = "{\"offer\":" + offer->text + "}", .headers = {{"Content-Type", "application/json"}}};
  }

 private:
  using Histories = std::map<std::string, OfferRules::History>;

  static constexpr std::int64_t LongestBreak = 60 * 60;  // within a visit

  // The absence must be computed before last is overwritten, or the gap would always be 0. With
  // last at 10000 and now at 20000, the gap of 10000 exceeds 3600, so a new visit begins at 20000
  // with an absence of 10000. A gap of exactly 3600 continues the visit.
  void NoteVisit(std::int64_t player) {
    std::int64_t now = _service.situation.Seconds();
    _service.database.Run("insert or ignore into visits values (?1, ?2, ?2, ?2, 0)", player, now);
    _service.database.Run("update visits set absence = ?2 - last, begin = ?2 where player = ?1 and ?2 - last > ?3",
                          player, now, LongestBreak);
    _service.database.Run("update visits set last = ? where player = ?", now, player);
  }

  /// Clients present league points as they do what comes to the wallet.
  void Pay(std::int64_t player, const data::ResourceData& resource, const std::string& reason) {
    if (resource.Currency != data::Currency::LeaguePoints) {
      _service.accounts.Pay(player, resource.Currency, resource.Amount, reason);
      return;
    }
    // The amount offered may already include the boost, so the player's factor is divided out
    // before scoring. With a factor of 2, an amount of 80 is scored as 40, while the message still
    // tells 80.
    _service.leagues.Score(player, resource.Amount / _service.leagues.TimesOf(player));
    data::ResourceUpdateMessage message{
        .UpdatedResources = {{resource.Currency, _service.leagues.GetStatistics(player).Data->Score.value_or(0),
                              resource.Amount}},
        .Reason = reason};
    // The message is captured by value, since the callback can run after this function has
    // returned.
    _service.database.WhenKept([this, player, message] { _service.accounts.WalletChanged(player, message); });
  }

  /// What was offered before midnight is paid for some minutes more, as the player still looks at it. It counts as
  /// taken in the last second of that day, and the answer tells what there is today.
  OfferRules OpenForClaim(const Call& call, Histories& histories, const std::string& name) {
    constexpr std::int64_t Keeping = 10 * 60;
    std::int64_t now = _service.situation.Seconds();
    std::int64_t midnight = now - now % OfferRules::Day;
    auto offered = _service.database.Find<std::int64_t>("select last from visits where player = ?", call.player);
    std::int64_t yesterday = midnight - 1;
    // With a Day of 86400 and now at 864300, midnight is 864000. The last list must then lie from
    // 777600 up to midnight, and claims are kept until 864600. Listing again after midnight moves
    // last into today and ends this.
    bool isKept = offered && *offered < midnight && *offered >= midnight - OfferRules::Day && now < midnight + Keeping;
    Histories tried = histories;
    // The trial claim runs on a copy, because Claim changes the history and the real claim is
    // still to come. A claim kept this way is stored with the time yesterday, so the strict
    // comparison stops a second one.
    if (isKept && histories[name].claimed < yesterday && Open(call, tried, true, yesterday).Claim(name)) {
      return Open(call, histories, true, yesterday);
    }
    return Open(call, histories, true);
  }

  /// What was offered after a game can still be taken when that is a while ago.
  OfferRules Open(const Call& call, Histories& histories, bool isClaim = false, std::optional<std::int64_t> time = {}) {
    OfferRules::Player player{.id = call.player,
                              .chips = _service.accounts.CountChips(call.player),
                              .isVip = _service.vips.IsVip(call.player),
                              .hasJustPlayed = isClaim || call.Get("isGameEnded") == "True",
                              .boostedUntil = _service.leagues.BoostedUntil(call.player)};
    if (_service.leagues.IsCompeting(call.player)) {
      player.league = _service.leagues.LeagueOf(call.player).id;
    }
    // The player is the primary key, so this loop runs at most once. Without a row the defaults
    // stay.
    for (auto& [first, begin, last, absence] :
         _service.database.Get<std::int64_t, std::int64_t, std::int64_t, std::int64_t>(
             "select first, begin, last, absence from visits where player = ?", call.player)) {
      player.firstVisit = first;
      player.visit = begin;
      player.absence = absence;
      // Since only List notes visits, this is still the time of the last list when an offer is
      // claimed.
      player.lastOffers = last;
    }
    for (auto& [name, avatar, games] : _service.database.Get<std::string, std::string, int>(
             "select name, avatar, won + lost + drawn from players where id = ?", call.player)) {
      // The default name does not count as one: player 17 has no name while called Player17.
      player.hasName = name != "Player" + std::to_string(call.player);
      player.hasAvatar = !avatar.empty();
      player.games = games;
    }
    for (const data::City& city : _service.tournaments.GetCities(call.player)) {
      for (const data::TournamentBet& bet : city.AvailableBets) {
        player.greatestSeriesPrize = std::max(player.greatestSeriesPrize, bet.MaxReward);
      }
      // The first city with a series in progress is kept, while the greatest prize is sought
      // across all cities.
      if (city.SeriesProgress && !player.series) {
        player.series = city;
      }
    }
    return {histories, player, time.value_or(_service.situation.Seconds())};
  }

  Histories Load(std::int64_t player) {
    Histories histories;
    for (auto& [offer, count, claimed, seen] : _service.database.Get<std::string, int, std::int64_t, std::int64_t>(
             "select offer, count, claimed, seen from offer_pages where player = ?", player)) {
      histories[offer] = {count, claimed, seen};
    }
    return histories;
  }

  // Replaces the whole row, so the history must be complete, not just the changed field.
  void Save(std::int64_t player, const std::string& offer, const OfferRules::History& history) {
    _service.database.Run("insert or replace into offer_pages values (?, ?, ?, ?, ?)", player, offer, history.count,
                          history.claimed, history.seenOnDay);
  }

  /// Offers that do not come up are there all the same.
  json::Raw Change(const json::Raw& offer) const {
    return _service.situation.DoOffersComeUp ? offer : WithoutPopup(offer);
  }

  Service& _service;
};

}  // namespace

void AddOffers(Service& service) {
  auto office = std::make_shared<OffersOffice>(service);
  // This goes through List, so asking for the packs also notes a visit.
  service.packsOnOffer = [=](const Call& call) {
    std::vector<std::string> packs;
    for (const data::ShopOfferItemResponse& item : office->List(call).OfferShopItems) {
      packs.push_back(item.Id);
    }
    return packs;
  };
  Api& api = service.api;
  api.Add("POST /offers/lobby", {.isChange = false}, [=](const Call& call) { return office->List(call); });
  api.Add("GET /offers/lobby/getOffer", [=](const Call& call) { return office->Get(call); });
  api.Add("POST /offers/lobby/claim/{}", [=](const Call& call) { return office->Claim(call); });
  api.Add("POST /offers/lobby/reject/{}", [=](const Call& call) { office->Hide(call); });
  api.Add("POST /offers/lobby/markAsSeen/{}", [=](const Call& call) { office->Hide(call); });
}

}  // namespace service
