#include "protected_store.h"

#include <libsecret/secret.h>

#include <future>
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

constexpr SessionBusService KeyringService{"org.freedesktop.secrets", "/org/freedesktop/secrets",
                                           "org.freedesktop.Secret.Service"};

constexpr const char* FileName = "secrets.json";

/// Returns the name under which the keyring stores this client's secrets. The name is saved in the client's folder, so
/// it stays valid if the folder is moved, and is lost if the folder is deleted. Older installations have no such file,
/// and store their secrets under the path of the folder.
///
/// A new installation also gets an empty file for secrets. It is removed as soon as the keyring has some.
std::string LoadOrCreateKeyringName(const std::filesystem::path& folder) {
  std::filesystem::path file = folder / "keyring-name";
  bool isNewInstallation = !std::filesystem::exists(file) && !std::filesystem::exists(folder / "save.json");
  if (isNewInstallation) {
    if (!std::filesystem::exists(folder / FileName)) {
      core::WriteFile(folder / FileName, "{}");
    }
    core::WriteFile(file, core::NewId());
  }
  return core::ReadFile(file).value_or(folder.string());
}

/// The message does not contain the secret.
void ThrowIfFailed(GError* error) {
  if (error) {
    std::string message = error->message;
    g_error_free(error);
    throw std::runtime_error("Keyring error: " + message);
  }
}

}  // namespace

/// The place where a client stores its secrets. The keyring may respond late, so all functions except Cancel must run
/// on worker threads, and only one at a time.
class ProtectedStore::Vault {
 public:
  explicit Vault(const std::filesystem::path& folder, std::filesystem::path otherGameFolder = {})
      : _file(folder / FileName), _keyringName(folder.string()), _otherGameFolder(std::move(otherGameFolder)) {
    try {
      _keyringName = LoadOrCreateKeyringName(folder);
      _mustBeInKeyring = !std::filesystem::exists(_file) && std::filesystem::exists(folder / "save.json");
    } catch (const std::exception&) {  // the folder may belong to another user
      core::LogException(std::current_exception());
    }
  }

  /// Returns nullopt if the secrets are in the keyring and cannot be read, for example because it stays locked.
  std::optional<Secrets> Read(bool useKeyring);
  void Write(const Secrets& secrets);
  void Cancel() { g_cancellable_cancel(_cancellation.get()); }

 private:
  std::optional<Secrets> ReadOwn(bool useKeyring);
  Secrets ReadFile() const;
  std::optional<Secrets> ReadKeyring() const;
  void ConnectToKeyring() const;
  bool IsKeyringUnlocked(bool canAsk) const;
  void WriteToKeyring(const Secrets& secrets);
  void WriteToKeyring(const std::string& key, const std::string& value) const;

  std::filesystem::path _file;
  std::string _keyringName;       // of this client in the keyring
  bool _mustBeInKeyring = false;  // the player has secrets, but not in the file
  bool _isUsingKeyring = false;
  Secrets _inKeyring;  // as far as this client knows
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
  Secrets inFile = ReadFile();
  _isUsingKeyring = false;
  if (!useKeyring) {
    return inFile;
  }
  try {
    bool isUnlocked = IsKeyringUnlocked(/*canAsk=*/_mustBeInKeyring);
    if (_mustBeInKeyring && !isUnlocked) {
      return {};  // without a search, because some keyrings find nothing while they are locked
    }
    std::optional<Secrets> inKeyring = ReadKeyring();
    bool hasSecrets = !inKeyring || !inKeyring->empty();
    _isUsingKeyring = hasSecrets || (inFile.empty() && isUnlocked);
    _inKeyring = inKeyring.value_or(Secrets());
    return _isUsingKeyring ? inKeyring : inFile;
  } catch (const std::exception& exception) {
    core::LogWarning(exception.what());
    return _mustBeInKeyring ? std::nullopt : std::optional(inFile);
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

/// If the secrets are locked, asks the player to unlock them. Returns nullopt if they stay locked.
std::optional<ProtectedStore::Secrets> ProtectedStore::Vault::ReadKeyring() const {
  constexpr auto Flags = static_cast<SecretSearchFlags>(SECRET_SEARCH_ALL | SECRET_SEARCH_UNLOCK);
  GError* error = nullptr;
  GList* items =
      secret_password_search_sync(&Schema, Flags, _cancellation.get(), &error, "folder", _keyringName.c_str(), nullptr);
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

/// Throws if the keyring does not respond.
void ProtectedStore::Vault::ConnectToKeyring() const {
  secret_service_disconnect();  // the old connection fails if the keyring has restarted
  bool isResponding = CallSessionBus(KeyringService, "ReadAlias", g_variant_new("(s)", SECRET_COLLECTION_DEFAULT),
                                     _cancellation.get());  // libsecret would wait for almost a minute
  if (!isResponding) {
    throw std::runtime_error("The keyring does not respond");
  }
}

/// Every use of the keyring begins here. If it is locked and `canAsk` is true, asks the player to unlock it.
bool ProtectedStore::Vault::IsKeyringUnlocked(bool canAsk) const {
  ConnectToKeyring();
  GError* error = nullptr;
  SecretService* service = secret_service_get_sync(SECRET_SERVICE_NONE, _cancellation.get(), &error);
  ThrowIfFailed(error);
  SecretCollection* keyring = secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT,
                                                               SECRET_COLLECTION_NONE, _cancellation.get(), nullptr);
  bool isUnlocked = keyring && !secret_collection_get_locked(keyring);
  if (keyring && !isUnlocked && canAsk) {
    GList keyrings{.data = keyring, .next = nullptr, .prev = nullptr};
    isUnlocked = secret_service_unlock_sync(service, &keyrings, _cancellation.get(), nullptr, nullptr) > 0;
  }
  g_clear_object(&keyring);
  g_object_unref(service);
  return isUnlocked;
}

/// If the keyring does not store the player's first secrets, the file replaces it. Later, the file can't, because the
/// next start would find the earlier ones in the keyring.
void ProtectedStore::Vault::Write(const Secrets& secrets) {
  if (_isUsingKeyring) {
    bool canFileReplaceKeyring = _inKeyring.empty();
    try {
      WriteToKeyring(secrets);
      if (canFileReplaceKeyring) {
        std::filesystem::remove(_file);
      }
      return;
    } catch (const std::exception& exception) {
      if (!canFileReplaceKeyring) {
        throw;
      }
      core::LogWarning(exception.what());
    }
    _isUsingKeyring = false;
  }
  core::WriteFile(_file, json::ToText(secrets, json::Plain));
}

/// Throws if the keyring has been locked in the meantime. Otherwise, libsecret would wait until the player unlocks it,
/// or delete nothing.
void ProtectedStore::Vault::WriteToKeyring(const Secrets& secrets) {
  if (!IsKeyringUnlocked(/*canAsk=*/false)) {
    throw std::runtime_error("The keyring is locked");
  }
  for (const auto& [key, value] : secrets) {
    if (_inKeyring[key] != value) {
      WriteToKeyring(key, value);
      _inKeyring[key] = value;
    }
  }
}

/// Stores a secret, or deletes it if `value` is empty.
void ProtectedStore::Vault::WriteToKeyring(const std::string& key, const std::string& value) const {
  GError* error = nullptr;
  if (value.empty()) {
    secret_password_clear_sync(&Schema, _cancellation.get(), &error, "folder", _keyringName.c_str(), "key", key.c_str(),
                               nullptr);
  } else {
    secret_password_store_sync(&Schema, SECRET_COLLECTION_DEFAULT, "Quarn", value.c_str(), _cancellation.get(), &error,
                               "folder", _keyringName.c_str(), "key", key.c_str(), nullptr);
  }
  ThrowIfFailed(error);
}

ProtectedStore::ProtectedStore(const std::filesystem::path& folder, const std::filesystem::path& otherGameFolder)
    : _vault(std::make_shared<Vault>(folder, otherGameFolder)) {}

core::Task<bool> ProtectedStore::Open(bool useKeyring) {
  bool isOpening = _opening && !_opening->IsDone();
  if (!isOpening && !_opened.IsSet()) {
    _opening = ReadSecrets(useKeyring);
  }
  return *_opening;
}

core::Task<bool> ProtectedStore::ReadSecrets(bool useKeyring) {
  std::optional<Secrets> secrets =
      co_await core::RunOnWorker([vault = _vault, useKeyring] { return vault->Read(useKeyring); });
  if (secrets) {
    _secrets = *secrets;
    _opened.Set();
  }
  co_return secrets.has_value();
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

/// Gives the keyring only a moment, because it may hang or ask the player. At worst, the latest change of the tokens
/// gets lost.
void ProtectedStore::OnDispose() {
  constexpr auto MaxWait = std::chrono::seconds(2);
  std::future<void> saving = std::async(std::launch::async, [this] { BackgroundSaver::OnDispose(); });
  saving.wait_for(MaxWait);
  _vault->Cancel();  // also closes the desktop's request for a password
  saving.get();
}

}  // namespace device
