/*
 * Turns JSON texts into typed records when a Configs object is constructed, and offers these
 * records to clients through HTTP routes. The same records decide which room settings and player
 * names are valid, so an edit to a text changes both what clients are shown and what the service
 * accepts. Most replies send a record as it stands, while the app configuration is completed for
 * each request with links and the current settings. The routes refer to the service's own objects,
 * so the service must outlive them.
 */
#include "configs.h"

#include <re2/re2.h>

#include <algorithm>
#include <functional>
#include <stdexcept>

#include "service.h"

namespace service {

namespace {

constexpr const char* AppJson = R"({
  "languages": ["en", "ru", "uk"],
  "localization": {"languages": [{"code": "en", "title": "English"}, {"code": "ru", "title": "Русский"},
    {"code": "uk", "title": "Українська"}]}
})";

// The order matters, because only the first broken rule is reported. A rule with "negation" is
// broken when its pattern matches, any other rule when it doesn't. The backslashes are doubled for
// JSON, so RE2 sees \p{Latin}.
constexpr const char* ProfileJson = R"({"playerNameValidations": [
  {"regex": "^.{3,14}$", "errorKey": "validation_name_wrong_length"},
  {"regex": "^[\\p{Latin}\\p{Cyrillic}0-9 _.-]*$", "errorKey": "validation_name_wrong_characters"},
  {"regex": "^ |  | $|\\p{M}", "errorKey": "validation_name_wrong_characters", "negation": true},
  {"regex": "[Aa]dmin|[Mm]oderator|[Аа]дмин|[Мм]одератор", "errorKey": "validation_name_contains_blacklisted_word",
   "negation": true}
]})";

constexpr const char* TutorialJson = R"({"introCompleteReward": [{"currency": "Chips", "amount": 500}]})";

constexpr const char* BetsJson = R"({
  "betsConfig": [
    {"bet": 100, "tableColor": "green"}, {"bet": 250, "tableColor": "green"}, {"bet": 500, "tableColor": "green"},
    {"bet": 1000, "tableColor": "green"}, {"bet": 2500, "tableColor": "green"}, {"bet": 5000, "tableColor": "red"},
    {"bet": 10000, "tableColor": "red"}, {"bet": 25000, "tableColor": "red"}, {"bet": 50000, "tableColor": "red"},
    {"bet": 100000, "tableColor": "gold"}, {"bet": 250000, "tableColor": "gold"}, {"bet": 500000, "tableColor": "gold"}
  ],
  "defaultBetIndex": 2
})";

/// For new players, the client selects the first of the tableSeats, the first of the deckSizes, and throw-in mode.
constexpr const char* QuarnJson = R"({
  "tableSeats": [2, 3, 4, 5, 6],
  "deckSizes": [24, 36, 52],
  "throwInModeEnabled": true,
  "defaultSettings": {"throwInMode": "Neighbours"}
})";

// Scores and tables belong to their mode. Configs::Allows checks against these lists, so a Duo
// game, for example, is possible in Classic and Goat but not in AllFives.
constexpr const char* DominoJson = R"({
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

/// Reads JSON into a record. Members that are not in the text keep their values. Throws if the text has unknown
/// members.
void ReadConfig(const char* text, auto& record) {
  // Strict, so that a misspelled key in a text causes an error instead of silently leaving a
  // default value in place.
  constexpr json::Options Strict{
      .names = json::Names::CamelCase, .rejectsUnknownMembers = true, .enumFormat = json::EnumFormat::Names};
  std::string error = json::ReadText(text, Strict, json::TypeOf<std::remove_cvref_t<decltype(record)>>, &record);
  if (!error.empty()) {
    throw std::runtime_error("configuration: " + error);
  }
}

// The projection picks what is compared with the value. With &data::BetConfig::Bet, a plain number
// can be looked up in a list of bet records.
template <class Values, class Value, class Projection = std::identity>
bool Contains(const Values& values, const Value& value, Projection projection = {}) {
  return std::ranges::find(values, value, projection) != values.end();
}

}  // namespace

Configs::Configs() {
  ReadConfig(AppJson, app);
  // Taken from the constant itself, so that the number sent to clients can't drift away from it.
  app.AccountRemovalDelayDays = Accounts::RemovalDelayDays;
  ReadConfig(ProfileJson, profile);
  ReadConfig(TutorialJson, tutorial);
  // Both games share the bets. The second text read into the same record has no bet members, so it
  // leaves the bets from the first one in place.
  ReadConfig(BetsJson, quarn);
  ReadConfig(QuarnJson, quarn);
  ReadConfig(BetsJson, domino);
  ReadConfig(DominoJson, domino);
}

bool Configs::Allows(const data::RoomSettingsOf<data::QuarnGame>& settings) const {
  const data::QuarnSettings& game = settings.SpecificGameSettings;
  if (!Contains(quarn.Seats, game.Seats) || !Contains(quarn.DeckSizes, game.DeckSize)) {
    return false;
  }
  // Seats and deck size can each be listed and still not fit together. Five seats need 5 * 6 = 30
  // cards, so a deck of 24 is refused, while four seats need exactly 24 and are allowed.
  bool hasEnoughCards = game.DeckSize >= CardsPerSeat * game.Seats;
  return hasEnoughCards && Contains(quarn.Bets, settings.Bet, &data::BetConfig::Bet);
}

bool Configs::Allows(const data::RoomSettingsOf<data::DominoGame>& settings) const {
  const data::DominoSettings& game = settings.SpecificGameSettings;
  auto mode = std::ranges::find(domino.GameModes, game.Mode, &data::DominoGameModeClientConfig::GameMode);
  if (mode == domino.GameModes.end()) {
    return false;
  }
  // Seats and team size must match within one table entry. Checked separately, Classic would
  // accept two seats with Duo, because each value occurs in some entry.
  bool hasTable = std::ranges::any_of(mode->Tables, [&](const data::DominoTableClientConfig& table) {
    return table.TableSeats == game.Seats && table.TeamSize == game.TeamSize;
  });
  return hasTable && Contains(mode->TargetScores, game.TargetScore) &&
         Contains(domino.Bets, settings.Bet, &data::BetConfig::Bet);
}

std::string Configs::ValidatePlayerName(const std::string& playerName) const {
  for (const data::PlayerNameValidationRegexRule& rule : profile.PlayerNameValidations) {
    // A partial match may start anywhere in the name, so patterns that are meant for the whole
    // name need ^ and $.
    bool isMatch = RE2::PartialMatch(playerName, rule.Regex);
    bool shouldMatch = !rule.Negation;
    // For example, "Al" doesn't match the length pattern although it should, and gets the length
    // error. "Administrator" has 13 characters and passes the first three rules, but matches the
    // last one, which is negated.
    if (isMatch != shouldMatch) {
      return rule.ErrorKey;
    }
  }
  return "";
}

static std::string WithHttpScheme(const std::string& url) { return "http" + url.substr(url.find(':')); }

/// Returns the app configuration. Its link to the rules depends on which game the client shows.
static data::AppConfig MakeAppConfig(const Service& service, const Call& call) {
  // A copy, because the values added below depend on the request and the current settings, and
  // must not end up in the shared record.
  data::AppConfig app = service.configs.app;
  app.ClientOutdatedInfo = service.settings.Outdated;
  // The same port also serves pages without TLS, because browsers don't trust the service's certificate.
  const std::string pagesUrl = WithHttpScheme(service.url);
  const std::string rulesPage = pagesUrl + (call.IsFromDomino() ? "/rules/domino" : "/rules/quarn");
  // Each language gets its own set of links. For "uk" and a domino client, the link to the rules
  // ends with "/rules/domino?language=uk".
  for (const std::string& language : app.Languages) {
    const std::string languageQuery = "?language=" + language;
    const std::string legalPage = pagesUrl + "/legal" + languageQuery;
    const std::string supportPage = pagesUrl + "/support" + languageQuery;
    app.LegalDocuments[language] = {.MainPagePrivacyPolicyLink = legalPage,
                                    .MainPageTermsOfUseLink = legalPage,
                                    .SettingsPrivacyPolicyLink = legalPage,
                                    .SettingsTermsOfUseLink = legalPage,
                                    .SettingsRulesLink = rulesPage + languageQuery,
                                    .SupportLink = supportPage,
                                    .MaintenanceSupportLink = supportPage};
  }
  return app;
}

void AddConfigRoutes(Service& service) {
  Api& api = service.api;
  // A reference, not a copy, so that replies follow later changes to the settings.
  const ServiceSettings& settings = service.settings;
  const Configs& configs = service.configs;

  api.Add("GET /time/currentTime", PublicRoute,
          [&](const Call&) { return data::ServerTimeResponse{settings.NowSeconds()}; });
  api.Add("GET /status", PublicRoute, [&](const Call&) { return settings.Maintenance; });
  api.Add("GET /clientConfigs/app", PublicRoute, [&](const Call& call) { return MakeAppConfig(service, call); });
  api.Add("GET /clientConfigs/profile", PublicRoute, [&](const Call&) { return configs.profile; });
  api.Add("GET /clientConfigs/features", [&](const Call&) { return settings.Features; });
  // The constructor reads no text for this record, so it has the default values of its type unless
  // other code sets them.
  api.Add("GET /clientConfigs/localNotifications", [&](const Call&) { return configs.notifications; });
  api.Add("GET /quarn/clientConfigs/lobby", [&](const Call&) { return configs.quarn; });
  api.Add("GET /domino/clientConfigs/lobby", [&](const Call&) { return configs.domino; });
  api.Add("GET /tutorial/config", [&](const Call&) { return configs.tutorial; });
}

}  // namespace service
