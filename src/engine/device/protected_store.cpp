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

/// Whether the player has one that is open. Who has closed it is asked for it, but only once: not for each secret.
bool HasKeyring() {
  static const bool Answer = [] {
    const char* bus = std::getenv("DBUS_SESSION_BUS_ADDRESS");
    SecretService* service =
        bus && *bus ? secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, nullptr, nullptr) : nullptr;
    if (!service) {
      return false;
    }
    SecretCollection* keyring =
        secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, nullptr);
    GList closed{.data = keyring, .next = nullptr, .prev = nullptr};
    bool isOpen = keyring && (!secret_collection_get_locked(keyring) ||
                              secret_service_unlock_sync(service, &closed, nullptr, nullptr, nullptr) > 0);
    g_clear_object(&keyring);
    g_object_unref(service);
    return isOpen;
  }();
  return Answer;
}

/// By which the keyring knows a client. It goes where the folder goes, and is gone with it. Who was there before such
/// names is known by the path.
std::string NameOf(const std::filesystem::path& folder) {
  std::filesystem::path file = folder / "keyring-name";
  if (!std::filesystem::exists(file) && !std::filesystem::exists(folder / "save.json")) {
    core::WriteFile(file, core::NewId());
  }
  return core::ReadFile(file).value_or(folder.string());
}

/// Tells of a failure, without what was to be kept.
bool IsGood(GError* error) {
  if (error) {
    core::LogError("The keyring does not work: {0}", error->message);
    g_error_free(error);
  }
  return !error;
}

}  // namespace

/// Whom the keyring knows comes first. Who has begun without it stays in the file, as one that is open now may be
/// closed at the next start.
ProtectedStore::ProtectedStore(std::filesystem::path folder)
    : _folder(std::move(folder)), _name(_folder), _hasKeyring(HasKeyring()) {
  try {
    _name = NameOf(_folder);
    std::string text = core::ReadFile(_folder / FileName).value_or("{}");
    _inFile = json::FromText<std::map<std::string, std::string>>(text, json::Plain).value;
  } catch (const std::exception&) {
    core::LogFailure(std::current_exception());
  }
  if (_hasKeyring && !_inFile.empty()) {
    char* any = secret_password_lookup_sync(&Schema, nullptr, nullptr, "folder", _name.c_str(), nullptr);
    _hasKeyring = any;
    secret_password_free(any);
  }
  if (!_hasKeyring) {
    _values = _inFile;
  }
}

/// A keyring that fails is taken for one that stays closed: what it has stays there for the next start.
std::string ProtectedStore::Get(const std::string& key) {
  auto [place, isNew] = _values.try_emplace(key);
  if (isNew && _hasKeyring) {
    GError* error = nullptr;
    char* secret =
        secret_password_lookup_sync(&Schema, nullptr, &error, "folder", _name.c_str(), "key", key.c_str(), nullptr);
    _hasKeyring = IsGood(error);
    if (!_hasKeyring) {
      _values = _inFile;
      return _values[key];
    }
    place->second = secret ? secret : "";
    secret_password_free(secret);
  }
  return place->second;
}

/// Who can't begin in the keyring begins in the file, or a guest would be lost with the end of the client. Who logs out
/// leaves both, or he would be back once the keyring works again.
void ProtectedStore::Set(const std::string& key, const std::string& value) {
  if (Get(key) == value) {
    return;
  }
  bool isKnown = std::ranges::any_of(_values, [](const auto& secret) { return !secret.second.empty(); });
  _values[key] = value;
  if (value.empty() ? HasKeyring() : _hasKeyring) {
    GError* error = nullptr;
    if (value.empty()) {
      secret_password_clear_sync(&Schema, nullptr, &error, "folder", _name.c_str(), "key", key.c_str(), nullptr);
    } else {
      secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, "Quarn", value.c_str(), nullptr, &error, "folder",
                                 _name.c_str(), "key", key.c_str(), nullptr);
    }
    _hasKeyring &= IsGood(error) || isKnown;
  }
  if (!_hasKeyring) {
    Save();
  }
}

void ProtectedStore::Save() {
  constexpr double RetrySeconds = 1;
  try {
    core::WriteFile(_folder / FileName, json::ToText(_values, json::Plain));
    _isUnsaved = false;
  } catch (const std::exception&) {
    if (!std::exchange(_isUnsaved, true)) {
      core::LogFailure(std::current_exception());
    }
    _nextTry = core::Loop::Current().RealTime.Now() + RetrySeconds;
  }
}

void ProtectedStore::OnPostTick() {
  if (_isUnsaved && core::Loop::Current().RealTime.Now() >= _nextTry) {
    Save();
  }
}

}  // namespace device
