#include "protected_store.h"

#include <libsecret/secret.h>

#include <stdexcept>
#include <utility>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/json/json.h"
#include "session_bus.h"

namespace device {

namespace {

const SecretSchema Schema = {
    .name = "client.secret",
    .flags = SECRET_SCHEMA_NONE,
    .attributes = {{"folder", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"key", SECRET_SCHEMA_ATTRIBUTE_STRING}}};

/// Returns the name under which the keyring stores this client's secrets. The name is saved in the client's folder, so
/// it stays valid if the folder is moved, and is lost if the folder is deleted. Older installations have no such file,
/// and store their secrets under the path of the folder.
std::string LoadOrCreateKeyringName(const std::filesystem::path& folder) {
  std::filesystem::path file = folder / "keyring-name";
  try {
    bool isNewInstallation = !std::filesystem::exists(file) && !std::filesystem::exists(folder / "save.json");
    if (isNewInstallation) {
      core::WriteFile(file, core::NewId());
    }
    return core::ReadFile(file).value_or(folder.string());
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
    return folder.string();
  }
}

/// The message does not contain the secret.
void ThrowIfFailed(GError* error) {
  if (error) {
    std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error("Keyring error: " + message);
  }
}

bool IsKeyringUnlocked() {
  SecretService* service = secret_service_get_sync(SECRET_SERVICE_NONE, nullptr, nullptr);
  if (!service) {
    return false;
  }
  SecretCollection* keyring =
      secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, nullptr);
  bool isUnlocked = keyring && !secret_collection_get_locked(keyring);
  g_clear_object(&keyring);
  g_object_unref(service);
  return isUnlocked;
}

}  // namespace

/// The place where a client stores its secrets. The keyring may respond late, so all functions except Cancel must run
/// on worker threads, and only one at a time.
class ProtectedStore::Vault {
 public:
  explicit Vault(const std::filesystem::path& folder, std::filesystem::path otherGameFolder = {})
      : _file(folder / "secrets.json"),
        _keyringName(LoadOrCreateKeyringName(folder)),
        _isNewPlayer(!std::filesystem::exists(folder / "save.json")),
        _otherGameFolder(std::move(otherGameFolder)) {}

  /// Returns nullopt if the secrets are in the keyring and cannot be read, for example because it stays locked.
  std::optional<Secrets> Read(bool useKeyring);
  void Write(const Secrets& secrets);
  void Cancel() { g_cancellable_cancel(_cancellation.get()); }

 private:
  std::optional<Secrets> ReadOwn(bool useKeyring);
  Secrets ReadFile() const;
  std::optional<Secrets> ReadKeyring(bool canAsk) const;
  bool TryWriteToKeyring(const Secrets& secrets) const;
  void WriteToKeyring(const std::string& key, const std::string& value) const;

  std::filesystem::path _file;
  std::string _keyringName;  // of this client in the keyring
  bool _isNewPlayer;
  bool _isUsingKeyring = false;
  std::filesystem::path _otherGameFolder;
  std::shared_ptr<GCancellable> _cancellation{g_cancellable_new(), g_object_unref};
};

/// New players take over the device id from the other game.
std::optional<ProtectedStore::Secrets> ProtectedStore::Vault::Read(bool useKeyring) {
  std::optional<Secrets> secrets = ReadOwn(useKeyring);
  bool needsDeviceId = secrets && !secrets->contains(DeviceId) && !_otherGameFolder.empty();
  if (!needsDeviceId) {
    return secrets;
  }
  Vault otherGame(_otherGameFolder);
  otherGame._cancellation = _cancellation;
  std::optional<Secrets> otherSecrets = otherGame.ReadOwn(useKeyring);
  if (!otherSecrets) {
    return {};
  }
  secrets->insert(otherSecrets->extract(DeviceId));
  return secrets;
}

/// Uses the keyring for new players only if it is unlocked, because nobody should have to enter a password to try a
/// game. Those whose secrets are in the file keep using it, because the keyring may be locked at the next launch.
std::optional<ProtectedStore::Secrets> ProtectedStore::Vault::ReadOwn(bool useKeyring) {
  _isUsingKeyring = false;
  Secrets inFile = ReadFile();
  if (!useKeyring || !HasSessionBus()) {
    return inFile;
  }
  try {
    std::optional<Secrets> inKeyring = ReadKeyring(/*canAsk=*/true);
    bool hasSecrets = !inKeyring || !inKeyring->empty();
    _isUsingKeyring = hasSecrets || (inFile.empty() && IsKeyringUnlocked());
    return _isUsingKeyring ? inKeyring : inFile;
  } catch (const std::exception& exception) {
    core::LogWarning(exception.what());
    bool mustBeInKeyring = inFile.empty() && !_isNewPlayer;
    return mustBeInKeyring ? std::nullopt : std::optional(inFile);
  }
}

ProtectedStore::Secrets ProtectedStore::Vault::ReadFile() const {
  try {
    std::string text = core::ReadFile(_file).value_or("{}");
    return json::FromText<Secrets>(text, json::Plain).value;
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
    return {};
  }
}

/// If the secrets are locked and `canAsk` is true, asks the player to unlock them. Returns nullopt if they stay locked.
std::optional<ProtectedStore::Secrets> ProtectedStore::Vault::ReadKeyring(bool canAsk) const {
  int flags = canAsk ? SECRET_SEARCH_ALL | SECRET_SEARCH_UNLOCK : SECRET_SEARCH_ALL;
  GError* error = nullptr;
  GList* items = secret_password_search_sync(&Schema, static_cast<SecretSearchFlags>(flags), _cancellation.get(),
                                             &error, "folder", _keyringName.c_str(), nullptr);
  ThrowIfFailed(error);
  std::optional<Secrets> secrets(std::in_place);
  for (GList* node = items; node && secrets; node = node->next) {
    auto* item = static_cast<SecretRetrievable*>(node->data);
    if (SecretValue* value = secret_retrievable_retrieve_secret_sync(item, _cancellation.get(), nullptr)) {
      GHashTable* attributes = secret_retrievable_get_attributes(item);
      (*secrets)[static_cast<const char*>(g_hash_table_lookup(attributes, "key"))] = secret_value_get_text(value);
      g_hash_table_unref(attributes);
      secret_value_unref(value);
    } else {
      secrets.reset();
    }
  }
  g_list_free_full(items, g_object_unref);
  return secrets;
}

void ProtectedStore::Vault::Write(const Secrets& secrets) {
  _isUsingKeyring = _isUsingKeyring && TryWriteToKeyring(secrets);
  if (!_isUsingKeyring) {
    core::WriteFile(_file, json::ToText(secrets, json::Plain));
  }
}

/// Returns false if the keyring rejects the player's first secrets. Later, it throws instead, because the file would
/// lack the earlier ones. Also throws if the keyring has been locked in the meantime. Otherwise, libsecret would wait
/// until the player unlocks it, or delete nothing.
bool ProtectedStore::Vault::TryWriteToKeyring(const Secrets& secrets) const {
  std::optional<Secrets> stored = ReadKeyring(/*canAsk=*/false);
  if (!stored) {
    throw std::runtime_error("The keyring is locked");
  }
  bool areFirst = stored->empty();
  try {
    for (const auto& [key, value] : secrets) {
      if ((*stored)[key] != value) {
        WriteToKeyring(key, value);
      }
    }
    return true;
  } catch (const std::exception&) {
    if (!areFirst) {
      throw;
    }
    return false;
  }
}

/// Stores a secret, or deletes it if `value` is empty.
void ProtectedStore::Vault::WriteToKeyring(const std::string& key, const std::string& value) const {
  GError* error = nullptr;
  if (value.empty()) {
    secret_password_clear_sync(&Schema, nullptr, &error, "folder", _keyringName.c_str(), "key", key.c_str(), nullptr);
  } else {
    secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, "Quarn", value.c_str(), nullptr, &error, "folder",
                               _keyringName.c_str(), "key", key.c_str(), nullptr);
  }
  ThrowIfFailed(error);
}

ProtectedStore::ProtectedStore(const std::filesystem::path& folder, const std::filesystem::path& otherGameFolder)
    : _vault(std::make_shared<Vault>(folder, otherGameFolder)) {}

core::Task<bool> ProtectedStore::Open(bool useKeyring) {
  if (!_opened.IsSet()) {
    std::optional<Secrets> secrets =
        co_await core::RunOnWorker([vault = _vault, useKeyring] { return vault->Read(useKeyring); });
    if (!secrets) {
      co_return false;
    }
    _secrets = std::move(*secrets);
    _opened.Set();
  }
  co_return true;
}

std::string ProtectedStore::Get(const std::string& key) const {
  auto secret = _secrets.find(key);
  return secret == _secrets.end() ? "" : secret->second;
}

void ProtectedStore::Set(const std::string& key, const std::string& value) {
  if (Get(key) != value) {
    _secrets[key] = value;
    ScheduleSave();
  }
}

std::function<void()> ProtectedStore::PrepareSave() const {
  return [vault = _vault, secrets = _secrets] { vault->Write(secrets); };
}

/// Also closes the desktop's request for a password. Otherwise, the client could not exit until the player responds.
void ProtectedStore::OnDispose() {
  BackgroundSaver::OnDispose();
  _vault->Cancel();
}

}  // namespace device
