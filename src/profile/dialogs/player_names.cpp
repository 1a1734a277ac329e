/*
 * Checks names against the regular expressions in the server's ProfileConfig, and sends name
 * changes. Signing in starts loading that config. The first FindFault call that finds it loaded
 * compiles the rules, and later calls reuse them. Change sends the name without calling FindFault.
 */
#include "player_names.h"

#include <re2/re2.h>

#include "data/player_profile_data.h"
#include "net/rest/methods/player_server_methods.h"
#include "runtime/gameplay_events.h"
#include "services/configs/configs_keeper.h"

namespace client {

namespace {

/// Servers write \u0401 for a letter, as browsers do.
std::string Translate(std::string_view expression) {
  constexpr std::size_t Digits = 4;
  std::string translated;
  for (std::size_t i = 0; i < expression.size(); ++i) {
    translated += expression[i];
    if (expression[i] != '\\' || i + 1 == expression.size()) {
      continue;
    }
    if (expression[++i] == 'u' && i + Digits < expression.size()) {
      translated += "x{" + std::string(expression.substr(i + 1, Digits)) + "}";
      i += Digits;
    } else {
      translated += expression[i];
    }
  }
  return translated;
}

}  // namespace

void PlayerNames::OnStart() {
  _events->SignedIn.Add(this, [this] { return _configs->LoadProfileConfig(); });
}

/// These expressions take no longer than the name is long, whatever the server has written.
std::vector<PlayerNames::Rule> PlayerNames::Compile(const data::ProfileConfig& config) {
  std::vector<Rule> rules;
  for (const data::PlayerNameValidationRegexRule& rule : config.PlayerNameValidations) {
    auto expression = std::make_shared<RE2>(Translate(rule.Regex), RE2::Quiet);
    if (expression->ok()) {
      rules.push_back({expression, rule.Negation, rule.ErrorKey});
    } else {
      // A rule that RE2 can't compile is left out, and the others still apply.
      LogError("The rule for names is no expression: {0}", expression->error());
    }
  }
  return rules;
}

std::string PlayerNames::FindFault(const std::string& name) {
  if (!_rules) {
    const data::ProfileConfig* config = _configs->ProfileConfig();
    // Without a config, every name passes. _rules stays unset, so the next call tries again.
    if (!config) {
      LogError("ProfileConfig is null");
      return "";
    }
    _rules = Compile(*config);
  }
  // A match breaks a negated rule, and a missing match breaks any other rule.
  auto isBroken = [&](const Rule& rule) { return RE2::PartialMatch(name, *rule.expression) == rule.isNegated; };
  auto broken = std::ranges::find_if(*_rules, isBroken);
  return broken == _rules->end() ? "" : broken->errorKey;
}

Task<RequestResult> PlayerNames::Change(std::string name) {
  RequestResult result = co_await _player->ChangeNameAsync(name);
  if (result.Success()) {
    _pipe->AcceptData(data::PlayerProfileNameData{name});
  }
  co_return result;
}

}  // namespace client
