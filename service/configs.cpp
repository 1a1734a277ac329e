#include "configs.h"

#include <re2/re2.h>

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "service.h"

namespace service {

namespace {

constexpr const char* App = R"({
  "languages": ["en", "ru", "uk"],
  "localization": {"languages": [{"code": "en", "title": "English"}, {"code": "ru", "title": "Русский"},
    {"code": "uk", "title": "Українська"}]}
})";

constexpr const char* Profile = R"({"playerNameValidations": [
  {"regex": "^.{3,16}$", "errorKey": "validation_name_wrong_length"},
  {"regex": "^[\\p{Latin}\\p{Cyrillic}0-9 _.-]*$", "errorKey": "validation_name_wrong_characters"},
  {"regex": "^ |  | $|\\p{M}", "errorKey": "validation_name_wrong_characters", "negation": true},
  {"regex": "[Aa]dmin|[Mm]oderator|[Аа]дмин|[Мм]одератор", "errorKey": "validation_name_contains_blacklisted_word",
   "negation": true}
]})";

constexpr const char* Features = R"({
  "tableSettingsVariant": "Default",
  "shopVariant": "Default",
  "stableFeatures": {"vipEnabled": true, "showOffersInShop": true}
})";

constexpr const char* Tutorial = R"({"introCompleteReward": [{"currency": "Chips", "amount": 500}]})";

constexpr const char* Bets = R"({
  "betsConfig": [
    {"bet": 100, "tableColor": "green"}, {"bet": 250, "tableColor": "green"}, {"bet": 500, "tableColor": "green"},
    {"bet": 1000, "tableColor": "green"}, {"bet": 2500, "tableColor": "green"}, {"bet": 5000, "tableColor": "red"},
    {"bet": 10000, "tableColor": "red"}, {"bet": 25000, "tableColor": "red"}, {"bet": 50000, "tableColor": "red"},
    {"bet": 100000, "tableColor": "gold"}, {"bet": 250000, "tableColor": "gold"}, {"bet": 500000, "tableColor": "gold"}
  ],
  "defaultBetIndex": 2
})";

/// New players start with the first entry of tableSeats and deckSizes, and the throw-in mode.
constexpr const char* Quarn = R"({
  "tableSeats": [2, 3, 4, 5, 6],
  "deckSizes": [24, 36, 52],
  "throwInModeEnabled": true,
  "defaultSettings": {"throwInMode": "Neighbours"}
})";

constexpr const char* Domino = R"({
  "gameModes": [
    {"gameMode": "Classic", "targetScores": [50, 100, 150], "tables": [
      {"tableSeats": 2, "teamSize": "Solo"}, {"tableSeats": 3, "teamSize": "Solo"}, {"tableSeats": 4, "teamSize": "Solo"},
      {"tableSeats": 4, "teamSize": "Duo"}]},
    {"gameMode": "AllFives", "targetScores": [100, 150, 250], "tables": [
      {"tableSeats": 2, "teamSize": "Solo"}, {"tableSeats": 3, "teamSize": "Solo"}, {"tableSeats": 4, "teamSize": "Solo"}]},
    {"gameMode": "Goat", "targetScores": [51, 101], "tables": [
      {"tableSeats": 2, "teamSize": "Solo"}, {"tableSeats": 4, "teamSize": "Duo"}]}
  ],
  "defaultSettings": {"gameMode": "Classic", "targetScore": 50, "tableSeats": 2, "teamSize": "Solo", "tilesColor": "black"}
})";

/// Reads JSON into a record. Members missing from the text keep their values, and unknown members are errors.
void Read(const char* text, auto& record) {
  constexpr json::Options Strict{
      .names = json::Names::CamelCase, .rejectsUnknownMembers = true, .enumFormat = json::EnumFormat::Names};
  std::string error = json::ReadText(text, Strict, json::TypeOf<std::remove_cvref_t<decltype(record)>>, &record);
  if (!error.empty()) {
    throw std::runtime_error("configuration: " + error);
  }
}

template <class Values, class Value, class Projection = std::identity>
bool Contains(const Values& values, const Value& value, Projection projection = {}) {
  return std::ranges::find(values, value, projection) != values.end();
}

}  // namespace

Configs::Configs() {
  Read(App, app);
  app.AccountRemovalDelayDays = Accounts::RemovalDelayDays;
  Read(Profile, profile);
  Read(Features, features);
  Read(Tutorial, tutorial);
  Read(Bets, quarn);
  Read(Quarn, quarn);
  Read(Bets, domino);
  Read(Domino, domino);
}

bool Configs::Allows(const data::RoomSettingsOf<data::QuarnGame>& settings) const {
  const data::QuarnSettings& game = settings.SpecificGameSettings;
  return Contains(quarn.Bets, settings.Bet, &data::BetConfig::Bet) && Contains(quarn.Seats, game.Seats) &&
         Contains(quarn.DeckSizes, game.DeckSize) && game.DeckSize >= CardsPerSeat * game.Seats;
}

bool Configs::Allows(const data::RoomSettingsOf<data::DominoGame>& settings) const {
  const data::DominoSettings& game = settings.SpecificGameSettings;
  auto mode = std::ranges::find(domino.GameModes, game.Mode, &data::DominoGameModeClientConfig::GameMode);
  return Contains(domino.Bets, settings.Bet, &data::BetConfig::Bet) && mode != domino.GameModes.end() &&
         Contains(mode->TargetScores, game.TargetScore) &&
         std::ranges::any_of(mode->Tables, [&](const data::DominoTableClientConfig& table) {
           return table.TableSeats == game.Seats && table.TeamSize == game.TeamSize;
         });
}

std::string Configs::ValidatePlayerName(const std::string& playerName) const {
  for (const data::PlayerNameValidationRegexRule& rule : profile.PlayerNameValidations) {
    if (RE2::PartialMatch(playerName, rule.Regex) == rule.Negation) {
      return rule.ErrorKey;
    }
  }
  return "";
}

void AddConfigRoutes(Service& service) {
  Api& api = service.api;
  const ServiceSettings& settings = service.settings;
  const Configs& configs = service.configs;

  api.Add("GET /time/currentTime", PublicRoute,
          [&](const Call&) { return data::ServerTimeResponse{settings.NowSeconds()}; });
  api.Add("GET /status", PublicRoute, [&](const Call&) { return settings.Works; });
  api.Add("GET /clientConfigs/app", PublicRoute, [&](const Call& call) {
    data::AppConfig app = configs.app;
    app.ClientOutdatedInfo = settings.Outdated;
    const std::string pages = "http" + service.url.substr(service.url.find(':'));
    const std::string page = pages + "/legal";
    const std::string rules = pages + (call.Header("Tarsel-Game-Type") == "Domino" ? "/rules/domino" : "/rules/quarn");
    for (const std::string& language : app.Languages) {
      app.LegalDocuments[language] = {.MainPagePrivacyPolicyLink = page,
                                      .MainPageTermsOfUseLink = page,
                                      .SettingsPrivacyPolicyLink = page,
                                      .SettingsTermsOfUseLink = page,
                                      .SettingsRulesLink = rules + "?language=" + language,
                                      .SupportLink = pages + "/support",
                                      .MaintenanceSupportLink = page};
    }
    return app;
  });
  api.Add("GET /clientConfigs/profile", PublicRoute, [&](const Call&) { return configs.profile; });
  api.Add("GET /clientConfigs/features", [&](const Call&) { return settings.Features.value_or(configs.features); });
  api.Add("GET /clientConfigs/localNotifications", [&](const Call&) { return configs.notifications; });
  api.Add("GET /quarn/clientConfigs/lobby", [&](const Call&) { return configs.quarn; });
  api.Add("GET /domino/clientConfigs/lobby", [&](const Call&) { return configs.domino; });
  api.Add("GET /tutorial/config", [&](const Call&) { return configs.tutorial; });
}

}  // namespace service
