#include "localization_service.h"

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/facts.h"
#include "engine/device/folders.h"
#include "engine/device/preferences.h"
#include "runtime/app_runtime_config.h"
#include "runtime/unfinished_starts.h"
#include "util/asset.h"
#include "util/text_helper.h"

namespace client {

namespace {

constexpr const char* SelectedLanguageKey = "app.localization.selected_language";
constexpr const char* LocalizationAssetKey = "app.localization.asset";
constexpr const char* LocalizationVersionKey = "app.localization.version";
constexpr const char* EmbeddedLocalizationVersion = "app.localization.embedded_version";

}  // namespace

LocalizationService::LocalizationService(const std::filesystem::path& embedded) {
  std::string csv = ReadAssetText(embedded);
  _terms = TermTable::Parse(csv);
  _embeddedVersion = std::to_string(HashOf(csv));
  _version = _embeddedVersion;
  LoadKeptTable();
  _available = _terms.languages;
  SetupStartupLanguage();
}

std::filesystem::path LocalizationService::PathOf(const char* name) const {
  return _folders->data / (std::string(name) + ".txt");
}

std::string LocalizationService::ReadKept(const char* name) const {
  try {
    return ReadFile(PathOf(name)).value_or("");
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
    return "";
  }
}

void LocalizationService::Keep(const char* name, const std::string& text) const {
  if (text.empty()) {
    std::error_code isMissing;
    std::filesystem::remove(PathOf(name), isMissing);
  } else {
    WriteFile(PathOf(name), text);
  }
}

/// A table that was kept counts only as long as the client brings no new one itself.
void LocalizationService::LoadKeptTable() {
  try {
    const auto* starts = Home()->Find<UnfinishedStarts>();
    if ((starts && starts->IsCareful()) || ReadKept(EmbeddedLocalizationVersion) != _embeddedVersion) {
      Keep(LocalizationVersionKey, "");
      Keep(LocalizationAssetKey, "");
      Keep(EmbeddedLocalizationVersion, _embeddedVersion);
      return;
    }
    std::string version = ReadKept(LocalizationVersionKey);
    std::string csv = ReadKept(LocalizationAssetKey);
    if (!version.empty() && !csv.empty()) {
      _terms = TermTable::Parse(csv);
      _version = version;
    }
  } catch (const std::exception& failure) {
    LogError("Failed to load saved localization asset data: {0}", failure.what());
  }
}

void LocalizationService::SetupStartupLanguage() {
  const auto* config = Home()->Find<AppRuntimeConfig>();
  const std::string otherwise = config ? config->Profile().DefaultLanguage : "";
  for (const std::string& name :
       {_preferences->GetText(SelectedLanguageKey), device::Facts::Read().language, otherwise}) {
    std::optional<std::string> code = FindLanguage(name);
    if (std::optional<std::string> nearest = code ? FindNearest(*code, _available) : std::nullopt) {
      Use(*nearest);
      return;
    }
  }
  Use(_available.at(0));
}

void LocalizationService::Use(const std::string& language) {
  _language = language;
  _column = _terms.ColumnOf(language);
  _plurals = std::make_unique<Plurals>(language);
  _decimalPoint = DecimalPointOf(language);
}

std::string LocalizationService::Write(std::string number) const {
  std::size_t point = number.find('.');
  return point == std::string::npos ? number : number.replace(point, 1, _decimalPoint);
}

std::string LocalizationService::GetTranslation(std::string_view key, std::string_view fallback) const {
  const std::string* translation = Find(key);
  return translation ? *translation : std::string(fallback);
}

std::string LocalizationService::GetTranslationWithFallbackKey(std::string_view key,
                                                               std::string_view fallbackKey) const {
  const std::string* translation = Find(key);
  return translation ? *translation : GetTranslation(fallbackKey, key);
}

std::string_view LocalizationService::ChoosePluralKey(int number, std::string_view one, std::string_view few,
                                                      std::string_view many, std::string_view other) const {
  switch (_plurals->Choose(number)) {
    case PluralCategory::One:
      return one;
    case PluralCategory::Few:
      return few;
    case PluralCategory::Many:
      return many;
    case PluralCategory::Other:
      return other;
  }
  return other;
}

/// A table of the server may have any name for the number.
std::string LocalizationService::WriteDays(int days) const {
  constexpr std::string_view Other = "currency.text.days_other";
  std::string_view key =
      ChoosePluralKey(days, "currency.text.days_one", "currency.text.days_few", "currency.text.days_many", Other);
  return FillTemplate(GetTranslationWithFallbackKey(key, Other), std::vector{std::to_string(days)});
}

void LocalizationService::SetLanguage(std::string_view name) {
  LogInfo("Set language: {0}", name);
  std::optional<std::string> code = FindLanguage(name);
  if (std::optional<std::string> nearest = code ? FindNearest(*code, _available) : std::nullopt) {
    Use(*nearest);
    _preferences->Set(SelectedLanguageKey, *nearest);
    Updated.Raise();
  }
}

void LocalizationService::UpdateAvailableLanguages(std::span<const std::string> names) {
  std::vector<std::string> known;
  for (const std::string& name : names) {
    if (std::optional<std::string> code = FindLanguage(name)) {
      known.push_back(*code);
    }
  }
  if (!known.empty()) {
    _available = std::move(known);
    SetupStartupLanguage();
  }
}

bool LocalizationService::UpdateAndSave(const std::string& csv, const std::string& version) {
  try {
    _terms = TermTable::Parse(csv);
  } catch (const std::exception& failure) {
    LogError("Failed to update localization: {0}", failure.what());
    return false;
  }
  _version = version;
  try {
    Keep(LocalizationVersionKey, "");  // so that a new table never stands under an old version
    Keep(LocalizationAssetKey, csv);
    Keep(LocalizationVersionKey, version);
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  SetupStartupLanguage();
  Updated.Raise();
  return true;
}

void LocalizationService::ClearStorage() {
  _preferences->Delete(SelectedLanguageKey);
  for (const char* name : {LocalizationVersionKey, LocalizationAssetKey, EmbeddedLocalizationVersion}) {
    Keep(name, "");
  }
}

}  // namespace client
