#include "protected_store.h"

#include <libsecret/secret.h>

#include <cstdlib>
#include <utility>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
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

/// Tells of a failure, without what was to be kept.
bool IsGood(GError* error) {
  if (error) {
    core::LogError("The keyring does not work: {0}", error->message);
    g_error_free(error);
  }
  return !error;
}

}  // namespace

ProtectedStore::ProtectedStore(std::filesystem::path folder) : _folder(std::move(folder)) {
  const char* bus = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  GError* error = nullptr;
  SecretService* service =
      bus && *bus ? secret_service_get_sync(SECRET_SERVICE_OPEN_SESSION, nullptr, &error) : nullptr;
  _hasKeyring = service;
  if (service) {
    g_object_unref(service);
  } else {
    g_clear_error(&error);
    try {
      std::string text = core::ReadFile(_folder / FileName).value_or("{}");
      _values = json::FromText<std::map<std::string, std::string>>(text, json::Plain).value;
    } catch (const std::exception&) {
      core::LogFailure(std::current_exception());
    }
  }
}

std::string ProtectedStore::Get(const std::string& key) {
  auto [place, isNew] = _values.try_emplace(key);
  if (isNew && _hasKeyring) {
    GError* error = nullptr;
    char* secret =
        secret_password_lookup_sync(&Schema, nullptr, &error, "folder", _folder.c_str(), "key", key.c_str(), nullptr);
    if (IsGood(error) && secret) {
      place->second = secret;
    }
    secret_password_free(secret);
  }
  return place->second;
}

void ProtectedStore::Set(const std::string& key, const std::string& value) {
  if (Get(key) == value) {
    return;
  }
  _values[key] = value;
  if (_hasKeyring) {
    GError* error = nullptr;
    if (value.empty()) {
      secret_password_clear_sync(&Schema, nullptr, &error, "folder", _folder.c_str(), "key", key.c_str(), nullptr);
    } else {
      secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, "Quarn", value.c_str(), nullptr, &error, "folder",
                                 _folder.c_str(), "key", key.c_str(), nullptr);
    }
    IsGood(error);
    return;
  }
  Save();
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
