/*
 * Checks player names against the rules in the profile config and sends name changes to the
 * server. Signing in starts loading the config. The first check that finds it compiles the rules
 * and keeps them for later checks. A name that the server has accepted is also passed on as a
 * profile update.
 */
#include "player_name_service.h"

#include <re2/re2.h>

#include "data/player_profile_data.h"
#include "net/rest/methods/player_server_methods.h"
#include "runtime/gameplay_events.h"
#include "services/configs/configs_keeper.h"

namespace client {

namespace {

/// Converts the server's \u0401 escapes to RE2's \x{0401} syntax.
std::string ToRe2Syntax(std::string_view expression) {
  constexpr std::string_view EscapePrefix = "\\u";
  constexpr std::size_t DigitCount = 4;
  constexpr std::size_t EscapeLength = EscapePrefix.size() + DigitCount;
  std::string result;
  while (!expression.empty()) {
    if (expression.starts_with(EscapePrefix) && expression.size() >= EscapeLength) {
      std::string_view digits = expression.substr(EscapePrefix.size(), DigitCount);
      result += "\\x{" + std::string(digits) + "}";
      expression.remove_prefix(EscapeLength);
    } else {
      bool isOtherEscape = expression.starts_with('\\');
      std::string_view symbol = expression.substr(0, isOtherEscape ? 2 : 1);
      result += symbol;
      expression.remove_prefix(symbol.size());
    }
  }
  return result;
}

}  // namespace

void PlayerNameService::OnStart() {
  _events->SignedIn.Add(this, [this] { return _configs->LoadProfileConfig(); });
}

/// Uses RE2 because it matches in linear time, so no expression from the server can freeze the client.
std::vector<PlayerNameService::Rule> PlayerNameService::Compile(const data::ProfileConfig& config) {
  std::vector<Rule> rules;
  for (const data::PlayerNameValidationRegexRule& rule : config.PlayerNameValidations) {
    // RE2 objects can't be copied, so rules share them by pointer. Quiet stops RE2 from logging
    // errors itself, as they are logged below.
    auto expression = std::make_shared<RE2>(ToRe2Syntax(rule.Regex), RE2::Quiet);
    if (expression->ok()) {
      rules.push_back({expression, rule.Negation, rule.ErrorKey});
    } else {
      LogError("Invalid regular expression in a rule for player names: {0}", expression->error());
    }
  }
  return rules;
}

std::string PlayerNameService::FindErrorKey(const std::string& name) {
  if (!_rules) {
    const data::ProfileConfig* config = _configs->ProfileConfig();
    if (!config) {
      LogError("ProfileConfig is null");
      // Counts as no error. _rules stays unset, so the next check looks for the config again.
      return "";
    }
    _rules = Compile(*config);
  }
  auto isViolated = [&](const Rule& rule) {
    bool isMatch = RE2::PartialMatch(name, *rule.expression);
    // With ^[a-z]+$ the name "bob1" violates a normal rule, but passes a negated one.
    return rule.isNegated ? isMatch : !isMatch;
  };
  // The first violated rule in the order of the config decides which error is shown.
  auto violatedRule = std::ranges::find_if(*_rules, isViolated);
  return violatedRule == _rules->end() ? "" : violatedRule->errorKey;
}

Task<RequestResult> PlayerNameService::Change(std::string name) {
  RequestResult result = co_await _server->ChangeNameAsync(name);
  if (result.Success()) {
    _profileUpdates->AcceptData(data::PlayerProfileNameData{name});
  }
  co_return result;
}

}  // namespace client
