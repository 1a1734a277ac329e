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
  constexpr std::size_t Digits = 4;
  std::string result;
  for (std::size_t i = 0; i < expression.size(); ++i) {
    result += expression[i];
    if (expression[i] != '\\' || i + 1 == expression.size()) {
      continue;
    }
    if (expression[++i] == 'u' && i + Digits < expression.size()) {
      result += "x{" + std::string(expression.substr(i + 1, Digits)) + "}";
      i += Digits;
    } else {
      result += expression[i];
    }
  }
  return result;
}

}  // namespace

void PlayerNameService::OnStart() {
  _events->SignedIn.Add(this, [this] { return _configs->LoadProfileConfig(); });
}

/// Uses RE2 because it matches in linear time, so that no expression from the server can freeze the client.
std::vector<PlayerNameService::Rule> PlayerNameService::Compile(const data::ProfileConfig& config) {
  std::vector<Rule> rules;
  for (const data::PlayerNameValidationRegexRule& rule : config.PlayerNameValidations) {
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
      return "";
    }
    _rules = Compile(*config);
  }
  auto isViolated = [&](const Rule& rule) { return RE2::PartialMatch(name, *rule.expression) == rule.isNegated; };
  auto violatedRule = std::ranges::find_if(*_rules, isViolated);
  return violatedRule == _rules->end() ? "" : violatedRule->errorKey;
}

Task<RequestResult> PlayerNameService::Change(std::string name) {
  RequestResult result = co_await _server->ChangeNameAsync(name);
  if (result.Success()) {
    _profilePipe->AcceptData(data::PlayerProfileNameData{name});
  }
  co_return result;
}

}  // namespace client
