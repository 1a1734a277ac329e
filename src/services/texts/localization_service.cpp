/*
 * Holds one table of terms and the state derived from the current language: its column, plural
 * rules and decimal separator. At startup the embedded table is parsed first, then replaced by a
 * stored download if that was saved under the same embedded table. The language is then chosen
 * from the player's choice, the device and the config, in that order. A later download replaces
 * the table and chooses the language again in the same way, so lookups always use a column that
 * was computed for the current table.
 */
#include "localization_service.h"

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/device_info.h"
#include "engine/device/folders.h"
#include "engine/device/preferences.h"
#include "runtime/app_runtime_config.h"
#include "runtime/crash_loop_detector.h"
#include "util/asset.h"
#include "util/text_helper.h"

namespace client {

namespace {

// This one names a preference, while the other three are file names to which PathOf adds ".txt".
// Renaming any of them makes existing installations lose what they stored under it.
constexpr const char* SelectedLanguageKey = "app.localization.selected_language";
constexpr const char* LocalizationAssetKey = "app.localization.asset";
constexpr const char* LocalizationVersionKey = "app.localization.version";
constexpr const char* EmbeddedLocalizationVersion = "app.localization.embedded_version";

}  // namespace

LocalizationService::LocalizationService(const std::filesystem::path& embeddedTablePath) {
  std::string csv = ReadAssetText(embeddedTablePath);
  _terms = TermTable::Parse(csv);
  // The hash serves as the version, so any edit to the embedded table changes it without a number
  // to maintain.
  _embeddedVersion = std::to_string(HashOf(csv));
  _version = _embeddedVersion;
  // Needs _embeddedVersion for its comparison, and leaves the embedded table and version in place
  // if there is nothing usable in storage. It must run before the languages are taken from _terms.
  LoadStoredTable();
  _availableLanguages = _terms.languages;
  SetupStartupLanguage();
}

std::filesystem::path LocalizationService::PathOf(const char* name) const {
  return _folders->data / (std::string(name) + ".txt");
}

std::string LocalizationService::ReadStoredFile(const char* name) const {
  try {
    return ReadFile(PathOf(name)).value_or("");
  } catch (const std::exception&) {
    LogException(std::current_exception());
    return "";
  }
}

void LocalizationService::StoreFile(const char* name, const std::string& text) const {
  if (text.empty()) {
    // ReadStoredFile returns an empty text for a missing file, so deleting it reads back the same.
    DeleteStoredFile(name);
  } else {
    WriteFile(PathOf(name), text);
  }
}

void LocalizationService::DeleteStoredFile(const char* name) const {
  std::error_code ignored;
  // With an error code, this overload reports a failed deletion there instead of throwing.
  std::filesystem::remove(PathOf(name), ignored);
}

/// Loads the translations that were downloaded earlier. In safe mode, or if a client update contains newer ones,
/// deletes them instead.
void LocalizationService::LoadStoredTable() {
  try {
    const auto* crashLoopDetector = GetScope()->Find<CrashLoopDetector>();
    bool isSafeMode = crashLoopDetector && crashLoopDetector->IsSafeMode();
    if (isSafeMode || ReadStoredFile(EmbeddedLocalizationVersion) != _embeddedVersion) {
      DeleteStoredFile(LocalizationVersionKey);
      DeleteStoredFile(LocalizationAssetKey);
      // Written last, so that an interruption before this point leaves the versions different and
      // the next start cleans up again. The first start also comes through here, as nothing is
      // stored yet.
      StoreFile(EmbeddedLocalizationVersion, _embeddedVersion);
      return;
    }
    std::string version = ReadStoredFile(LocalizationVersionKey);
    std::string csv = ReadStoredFile(LocalizationAssetKey);
    // An interrupted save can leave a table without a version, and then the embedded table stays
    // in use.
    if (!version.empty() && !csv.empty()) {
      // If Parse throws, the assignment doesn't happen, and the embedded table stays together with
      // its own version.
      _terms = TermTable::Parse(csv);
      _version = version;
    }
  } catch (const std::exception& exception) {
    LogError("Failed to load saved localization asset data: {0}", exception.what());
  }
}

void LocalizationService::SetupStartupLanguage() {
  const auto* config = GetScope()->Find<AppRuntimeConfig>();
  const std::string defaultLanguage = config ? config->Profile().DefaultLanguage : "";
  for (const std::string& name :
       {_preferences->GetText(SelectedLanguageKey), device::DeviceInfo::Read().language, defaultLanguage}) {
    // The first name with a close enough match wins. With no saved choice, a device set to "uk"
    // and "en" and "ru" available, the result is "ru".
    if (std::optional<std::string> language = FindAvailableLanguage(name)) {
      ApplyLanguage(*language);
      return;
    }
  }
  // The list is never empty here: Parse rejects a table without languages, and
  // UpdateAvailableLanguages ignores an empty result.
  ApplyLanguage(_availableLanguages.at(0));
}

/// Returns the available language that is closest to the named one. Returns nullopt if none is close enough.
std::optional<std::string> LocalizationService::FindAvailableLanguage(std::string_view name) const {
  std::optional<std::string> code = FindLanguage(name);
  return code ? FindClosestLanguage(*code, _availableLanguages) : std::nullopt;
}

void LocalizationService::ApplyLanguage(const std::string& language) {
  _language = language;
  // The column is an index into the current table, so this must run again whenever _terms is
  // replaced.
  _column = _terms.ColumnOf(language);
  _pluralRules = std::make_unique<PluralRules>(language);
  _decimalPoint = DecimalPointOf(language);
}

std::string LocalizationService::LocalizeDecimalPoint(std::string number) const {
  std::size_t point = number.find('.');
  // Only the first point is replaced: with a comma as the separator, "1.5K" becomes "1,5K".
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
  switch (_pluralRules->Select(number)) {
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

/// Fills the placeholder by position, because its name can differ between translations.
std::string LocalizationService::FormatDays(int days) const {
  constexpr std::string_view Other = "currency.text.days_other";
  std::string_view key =
      ChoosePluralKey(days, "currency.text.days_one", "currency.text.days_few", "currency.text.days_many", Other);
  // In Russian, 5 selects the days_many key. If the table lacks that key, the days_other text is
  // used instead.
  return FillPlaceholdersInOrder(GetTranslationWithFallbackKey(key, Other), std::vector{std::to_string(days)});
}

void LocalizationService::SetLanguage(std::string_view name) {
  LogInfo("Set language: {0}", name);
  if (std::optional<std::string> language = FindAvailableLanguage(name)) {
    ApplyLanguage(*language);
    // Saves the code that was really applied: asking for "Portuguese" when only Spanish is close
    // stores "es".
    _preferences->Set(SelectedLanguageKey, *language);
    Updated.Raise();
  }
}

void LocalizationService::UpdateAvailableLanguages(std::span<const std::string> names) {
  std::vector<std::string> languageCodes;
  for (const std::string& name : names) {
    if (std::optional<std::string> code = FindLanguage(name)) {
      languageCodes.push_back(*code);
    }
  }
  if (!languageCodes.empty()) {
    _availableLanguages = std::move(languageCodes);
    // Starts again from the saved choice, so a language that the player chose earlier takes effect
    // once it is available.
    SetupStartupLanguage();
  }
}

bool LocalizationService::UpdateAndSave(const std::string& csv, const std::string& version) {
  try {
    _terms = TermTable::Parse(csv);
  } catch (const std::exception& exception) {
    LogError("Failed to update localization: {0}", exception.what());
    return false;
  }
  _version = version;
  try {
    DeleteStoredFile(LocalizationVersionKey);  // so that a crash can't leave the new table with the old version number
    StoreFile(LocalizationAssetKey, csv);
    StoreFile(LocalizationVersionKey, version);
  } catch (const std::exception&) {
    // A failed save doesn't undo the update, since the new table is already in memory. Without a
    // stored version, the next start uses the embedded table.
    LogException(std::current_exception());
  }
  SetupStartupLanguage();
  Updated.Raise();
  return true;
}

// Affects storage only: the table and language in memory stay in use until the service is created
// again.
void LocalizationService::ClearStorage() {
  _preferences->Delete(SelectedLanguageKey);
  for (const char* name : {LocalizationVersionKey, LocalizationAssetKey, EmbeddedLocalizationVersion}) {
    DeleteStoredFile(name);
  }
}

}  // namespace client
