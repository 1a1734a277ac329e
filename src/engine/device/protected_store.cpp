#include "protected_store.h"

#include <libsecret/secret.h>

#include <algorithm>
#include <utility>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/json/json.h"
#include "session_bus.h"

namespace device {

namespace {

const SecretSchema Schema = {
    .name = "client.secret",
    .flags = SECRET_SCHEMA_NONE,
    .attributes = {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"key", SECRET_SCHEMA_ATTRIBUTE_STRING}}};

constexpr const char* FileName = "secrets.json";

/// Returns true if there is a keyring and it is unlocked. If it is locked and `canAsk` is true, asks the player to
/// unlock it, and blocks until they respond.
bool IsKeyringUnlocked(bool canAsk) {
  SecretService* service =
      HasSessionBus() ? secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, nullptr, nullptr) : nullptr;
  if (!service) {
    return false;
  }
  SecretCollection* keyring =
      secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, nullptr);
  bool isUnlocked = keyring && !secret_collection_get_locked(keyring);
  if (keyring && !isUnlocked && canAsk) {
    GList lockedKeyrings{.data = keyring, .next = nullptr, .prev = nullptr};
    isUnlocked = secret_service_unlock_sync(service, &lockedKeyrings, nullptr, nullptr, nullptr) > 0;
  }
  g_clear_object(&keyring);
  g_object_unref(service);
  return isUnlocked;
}

/// Asks the player to unlock the keyring, but only once per launch.
bool HasUnlockedKeyring() {
  static const bool IsUnlocked = IsKeyringUnlocked(/*canAsk=*/true);
  return IsUnlocked;
}

/// Older installations store their secrets under the path of the client's folder.
std::string FallbackKeyringName(const std::filesystem::path& folder) { return folder.string(); }

/// Returns the name under which the keyring stores this client's secrets. The name is saved in the client's folder, so
/// it stays valid if the folder is moved, and is lost if the folder is deleted. Older installations have no such file.
std::string LoadOrCreateKeyringName(const std::filesystem::path& folder) {
  std::filesystem::path file = folder / "keyring-name";
  bool isNewInstallation = !std::filesystem::exists(file) && !std::filesystem::exists(folder / "save.json");
  if (isNewInstallation) {
    core::WriteFile(file, core::NewId());
  }
  return core::ReadFile(file).value_or(FallbackKeyringName(folder));
}

/// Returns true if there is no error. Otherwise logs and frees it. The message does not contain the secret.
bool CheckSuccess(GError* error) {
  if (error) {
    core::LogError("Keyring error: {0}", error->message);
    g_error_free(error);
  }
  return !error;
}

}  // namespace

/// Uses the keyring if it is unlocked. If earlier secrets are in secrets.json and not in the keyring, keeps using this
/// file, because the keyring may be locked again at the next launch.
ProtectedStore::ProtectedStore(std::filesystem::path folder)
    : _folder(std::move(folder)), _keyringName(FallbackKeyringName(_folder)), _isUsingKeyring(HasUnlockedKeyring()) {
  try {
    _keyringName = LoadOrCreateKeyringName(_folder);
    std::string text = core::ReadFile(_folder / FileName).value_or("{}");
    _fileValues = json::FromText<std::map<std::string, std::string>>(text, json::Plain).value;
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
  }
  bool areSecretsOnlyInFile = _isUsingKeyring && !_fileValues.empty() && !HasSecretInKeyring();
  if (!_isUsingKeyring || areSecretsOnlyInFile) {
    SwitchToFile();
  }
}

void ProtectedStore::SwitchToFile() {
  _isUsingKeyring = false;
  _values = _fileValues;
}

bool ProtectedStore::HasSecretInKeyring() const {
  char* anySecret = secret_password_lookup_sync(&Schema, nullptr, nullptr, "folder", _keyringName.c_str(), nullptr);
  bool hasSecret = anySecret;
  secret_password_free(anySecret);
  return hasSecret;
}

/// Returns an empty string if there is no such secret, or nullopt if the keyring fails.
std::optional<std::string> ProtectedStore::ReadFromKeyring(const std::string& key) const {
  GError* error = nullptr;
  char* secret = secret_password_lookup_sync(&Schema, nullptr, &error, "folder", _keyringName.c_str(), "key",
                                             key.c_str(), nullptr);
  if (!CheckSuccess(error)) {
    return {};
  }
  std::string value = secret ? secret : "";
  secret_password_free(secret);
  return value;
}

/// Stores a secret, or deletes it if `value` is empty. Fails if the keyring has been locked in the meantime, because
/// libsecret would wait until the player unlocks it, or delete nothing.
bool ProtectedStore::WriteToKeyring(const std::string& key, const std::string& value) const {
  if (!IsKeyringUnlocked(/*canAsk=*/false)) {
    return false;
  }
  GError* error = nullptr;
  if (value.empty()) {
    secret_password_clear_sync(&Schema, nullptr, &error, "folder", _keyringName.c_str(), "key", key.c_str(), nullptr);
  } else {
    secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, "Quarn", value.c_str(), nullptr, &error, "folder",
                               _keyringName.c_str(), "key", key.c_str(), nullptr);
  }
  return CheckSuccess(error);
}

/// If the keyring fails, uses the secrets from secrets.json until the client is restarted.
std::string ProtectedStore::Get(const std::string& key) {
  auto [entry, isNew] = _values.try_emplace(key);
  if (isNew && _isUsingKeyring) {
    std::optional<std::string> secret = ReadFromKeyring(key);
    bool hasKeyringFailed = !secret.has_value();
    if (hasKeyringFailed) {
      SwitchToFile();
      return _values[key];
    }
    entry->second = *secret;
  }
  return entry->second;
}

void ProtectedStore::Set(const std::string& key, const std::string& value) {
  if (Get(key) == value) {
    return;
  }
  bool isFirstSecret = std::ranges::all_of(_values, [](const auto& secret) { return secret.second.empty(); });
  _values[key] = value;
  if (_isUsingKeyring && !WriteToKeyring(key, value)) {
    // Switch to the file if the keyring cannot store the first secret. Otherwise, a guest would lose their account
    // when the client exits.
    bool canFileReplaceKeyring = isFirstSecret;  // the file may lack earlier secrets
    _isUsingKeyring = !canFileReplaceKeyring;
    _hasSaveFailed = _isUsingKeyring;
  }
  if (!_isUsingKeyring) {
    SaveToFile();
    // Also delete the secret from the keyring. Otherwise, a player who has logged out would be signed in again once the
    // keyring works.
    if (value.empty()) {
      WriteToKeyring(key, value);
    }
  }
}

void ProtectedStore::SaveToKeyring() {
  constexpr double RetrySeconds = 10;
  auto isStored = [this](const auto& secret) { return WriteToKeyring(secret.first, secret.second); };
  _hasSaveFailed = !std::ranges::all_of(_values, isStored);
  _nextRetryTime = core::Loop::Current().RealTime.Now() + RetrySeconds;
}

void ProtectedStore::SaveToFile() {
  constexpr double RetrySeconds = 1;
  try {
    core::WriteFile(_folder / FileName, json::ToText(_values, json::Plain));
    _hasSaveFailed = false;
  } catch (const std::exception&) {
    if (!_hasSaveFailed) {
      core::LogException(std::current_exception());
    }
    _hasSaveFailed = true;
    _nextRetryTime = core::Loop::Current().RealTime.Now() + RetrySeconds;
  }
}

void ProtectedStore::OnPostTick() {
  if (_hasSaveFailed && core::Loop::Current().RealTime.Now() >= _nextRetryTime) {
    _isUsingKeyring ? SaveToKeyring() : SaveToFile();
  }
}

}  // namespace device
