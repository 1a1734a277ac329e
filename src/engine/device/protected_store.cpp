#include "protected_store.h"

#include <libsecret/secret.h>

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/json/json.h"

namespace device {

namespace {

const SecretSchema Schema = {"client.secret",
                             SECRET_SCHEMA_NONE,
                             {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"key", SECRET_SCHEMA_ATTRIBUTE_STRING}, {}},
                             0,
                             0,
                             0,
                             0,
                             0,
                             0,
                             0,
                             0};

constexpr const char* FileName = "secrets.json";

/// True if the player has an unlocked keyring. If it is locked, asks them to unlock it, but only once per start.
bool TryUnlockKeyring() {
  static const bool IsAvailable = [] {
    const char* busAddress = std::getenv("DBUS_SESSION_BUS_ADDRESS");
    SecretService* service =
        busAddress && *busAddress ? secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, nullptr, nullptr) : nullptr;
    if (!service) {
      return false;
    }
    SecretCollection* keyring =
        secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, nullptr);
    GList lockedKeyrings{.data = keyring, .next = nullptr, .prev = nullptr};
    bool isUnlocked = keyring && (!secret_collection_get_locked(keyring) ||
                                  secret_service_unlock_sync(service, &lockedKeyrings, nullptr, nullptr, nullptr) > 0);
    g_clear_object(&keyring);
    g_object_unref(service);
    return isUnlocked;
  }();
  return IsAvailable;
}

/// Returns the name under which the keyring stores this client's secrets. The name is saved in the client's folder, so
/// that it moves and disappears with the folder. Clients that were installed before such names existed use the path of
/// the folder.
std::string LoadOrCreateKeyringName(const std::filesystem::path& folder) {
  std::filesystem::path file = folder / "keyring-name";
  if (!std::filesystem::exists(file) && !std::filesystem::exists(folder / "save.json")) {
    core::WriteFile(file, core::NewId());
  }
  return core::ReadFile(file).value_or(folder.string());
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

/// Uses the keyring, unless the client's secrets are only in the file. A client that started with the file keeps using
/// it, because a keyring that is unlocked now may be locked on the next start.
ProtectedStore::ProtectedStore(std::filesystem::path folder)
    : _folder(std::move(folder)), _keyringName(_folder), _hasKeyring(TryUnlockKeyring()) {
  try {
    _keyringName = LoadOrCreateKeyringName(_folder);
    std::string text = core::ReadFile(_folder / FileName).value_or("{}");
    _fileValues = json::FromText<std::map<std::string, std::string>>(text, json::Plain).value;
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
  }
  if (_hasKeyring && !_fileValues.empty()) {
    char* anySecret = secret_password_lookup_sync(&Schema, nullptr, nullptr, "folder", _keyringName.c_str(), nullptr);
    _hasKeyring = anySecret;
    secret_password_free(anySecret);
  }
  if (!_hasKeyring) {
    _values = _fileValues;
  }
}

/// If the keyring fails, uses the file until the next start. Does not change the secrets in the keyring.
std::string ProtectedStore::Get(const std::string& key) {
  auto [entry, isNew] = _values.try_emplace(key);
  if (isNew && _hasKeyring) {
    GError* error = nullptr;
    char* secret = secret_password_lookup_sync(&Schema, nullptr, &error, "folder", _keyringName.c_str(), "key",
                                               key.c_str(), nullptr);
    _hasKeyring = CheckSuccess(error);
    if (!_hasKeyring) {
      _values = _fileValues;
      return _values[key];
    }
    entry->second = secret ? secret : "";
    secret_password_free(secret);
  }
  return entry->second;
}

/// If the keyring fails to store the first secret, falls back to the file. Otherwise, a guest would lose their account
/// when the client exits. Deletes a secret from the keyring even while the file is in use. Otherwise, a player who
/// logged out would be signed in again once the keyring works.
void ProtectedStore::Set(const std::string& key, const std::string& value) {
  if (Get(key) == value) {
    return;
  }
  bool hasSecrets = std::ranges::any_of(_values, [](const auto& secret) { return !secret.second.empty(); });
  _values[key] = value;
  if (value.empty() ? TryUnlockKeyring() : _hasKeyring) {
    GError* error = nullptr;
    if (value.empty()) {
      secret_password_clear_sync(&Schema, nullptr, &error, "folder", _keyringName.c_str(), "key", key.c_str(), nullptr);
    } else {
      secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, "Quarn", value.c_str(), nullptr, &error, "folder",
                                 _keyringName.c_str(), "key", key.c_str(), nullptr);
    }
    _hasKeyring &= CheckSuccess(error) || hasSecrets;
  }
  if (!_hasKeyring) {
    Save();
  }
}

void ProtectedStore::Save() {
  constexpr double RetrySeconds = 1;
  try {
    core::WriteFile(_folder / FileName, json::ToText(_values, json::Plain));
    _hasSaveFailed = false;
  } catch (const std::exception&) {
    if (!std::exchange(_hasSaveFailed, true)) {
      core::LogException(std::current_exception());
    }
    _nextRetryTime = core::Loop::Current().RealTime.Now() + RetrySeconds;
  }
}

void ProtectedStore::OnPostTick() {
  if (_hasSaveFailed && core::Loop::Current().RealTime.Now() >= _nextRetryTime) {
    Save();
  }
}

}  // namespace device
