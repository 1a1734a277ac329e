#pragma once

#include <filesystem>
#include <span>

#include "client.h"
#include "engine/core/scope.h"
#include "languages.h"
#include "term_table.h"

namespace device {
struct Folders;
class Preferences;
}  // namespace device

namespace client {

/// Provides translations into the player's language. They come from a table that is part of the client, or from a newer
/// one that was downloaded from the server.
class LocalizationService : public Service {
 public:
  explicit LocalizationService(const std::filesystem::path& embeddedTablePath);

  /// Raised when the language or the translations change. All displayed text must then be updated.
  Event<> Updated;

  /// Returns the translation of a key, or null if the key is unknown.
  const std::string* Find(std::string_view key) const { return _terms.Find(key, _column); }
  std::string GetTranslation(std::string_view key, std::string_view fallback = "") const;

  /// Returns the translation of `key`, or else of `fallbackKey`. Returns `key` itself if both are unknown.
  std::string GetTranslationWithFallbackKey(std::string_view key, std::string_view fallbackKey) const;

  /// Returns one of the four keys, depending on which plural form `number` requires in the current language.
  std::string_view ChoosePluralKey(int number, std::string_view one, std::string_view few, std::string_view many,
                                   std::string_view other) const;

  /// Formats a number of days in the current language, for example as "3 days".
  std::string FormatDays(int days) const;

  /// Replaces the decimal point with the decimal separator of the current language. `number` can include a unit, such
  /// as "1.5K".
  std::string LocalizeDecimalPoint(std::string number) const;

  const std::string& GetCurrentLanguageCode() const { return _language; }
  const std::vector<std::string>& AvailableLanguages() const { return _availableLanguages; }

  /// Selects the available language that is closest to the named one. Does nothing if none is close enough. Accepts any
  /// name that FindLanguage accepts.
  void SetLanguage(std::string_view name);

  /// Sets the languages that the player can choose from. Does nothing if FindLanguage knows none of the names.
  void UpdateAvailableLanguages(std::span<const std::string> names);

  const std::string& Version() const { return _version; }

  /// Replaces the translations with those in `csv`, and saves them. If `csv` is invalid, returns false and changes
  /// nothing.
  bool UpdateAndSave(const std::string& csv, const std::string& version);

  /// Deletes the downloaded translations and the player's choice of language.
  void ClearStorage();

 private:
  std::filesystem::path PathOf(const char* name) const;
  std::string ReadStoredFile(const char* name) const;
  void StoreFile(const char* name, const std::string& text) const;
  void DeleteStoredFile(const char* name) const;
  void LoadStoredTable();
  void SetupStartupLanguage();
  std::optional<std::string> FindAvailableLanguage(std::string_view name) const;
  void ApplyLanguage(const std::string& language);

  Inject<device::Folders> _folders;
  Inject<device::Preferences> _preferences;
  std::string _embeddedVersion;
  std::string _version;
  std::string _language;
  std::vector<std::string> _availableLanguages;
  TermTable _terms;
  std::size_t _column = 0;
  std::unique_ptr<PluralRules> _pluralRules;
  std::string _decimalPoint;
};

}  // namespace client
