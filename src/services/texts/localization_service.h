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

/// Gives the texts in the language of the player: from a table that comes with the client or, if the server had a newer
/// one, from that.
class LocalizationService : public Service {
 public:
  /// `embedded` is the table that comes with the client.
  explicit LocalizationService(const std::filesystem::path& embedded);

  /// There is another language or another table: all texts have to be asked for again.
  Event<> Updated;

  /// None if there is no such key.
  const std::string* Find(std::string_view key) const { return _terms.Find(key, _column); }
  std::string GetTranslation(std::string_view key, std::string_view fallback = "") const;
  std::string GetTranslationWithFallbackKey(std::string_view key, std::string_view fallbackKey) const;

  /// The key that goes with the number in this language.
  std::string_view ChoosePluralKey(int number, std::string_view one, std::string_view few, std::string_view many,
                                   std::string_view other) const;

  /// As in "3 days".
  std::string WriteDays(int days) const;

  /// A number, alone or with its unit, with the decimal point of this language.
  std::string Write(std::string number) const;

  const std::string& GetCurrentLanguageCode() const { return _language; }
  const std::vector<std::string>& AvailableLanguages() const { return _available; }

  /// By any of its names. One that is not available becomes the nearest that is; an unknown one changes nothing.
  void SetLanguage(std::string_view name);

  /// What the server says. It counts if there is at least one known language.
  void UpdateAvailableLanguages(std::span<const std::string> names);

  const std::string& Version() const { return _version; }

  /// Takes a new table and keeps it. Tells whether it is one; if not, all stays as it is.
  bool UpdateAndSave(const std::string& csv, const std::string& version);

  /// Forgets the kept table and the chosen language.
  void ClearStorage();

 private:
  std::filesystem::path PathOf(const char* name) const;
  std::string ReadKept(const char* name) const;
  void Keep(const char* name, const std::string& text) const;
  void LoadKeptTable();
  void SetupStartupLanguage();
  void Use(const std::string& language);

  Inject<device::Folders> _folders;
  Inject<device::Preferences> _preferences;
  std::string _embeddedVersion;
  std::string _version;
  std::string _language;
  std::vector<std::string> _available;
  TermTable _terms;
  std::size_t _column = 0;
  std::unique_ptr<Plurals> _plurals;
  std::string _decimalPoint;
};

}  // namespace client
