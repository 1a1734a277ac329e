#include "protected_store.h"

#include <future>
#include <stdexcept>
#include <utility>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/json/json.h"
#include "keyring.h"

namespace device {

namespace {

constexpr const char* FileName = "secrets.json";

/// Key in the file of players who have an account there, and another one in the keyring. "yes" or "no" says whether
/// they use the one in the keyring.
constexpr const char* IsInKeyring = "isInKeyring";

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

}  // namespace

/// The secrets of a client, in the keyring or in a file. As the keyring may respond late, the functions must run on
/// worker threads, and only one at a time.
class ProtectedStore::Vault {
 public:
  Vault(const std::filesystem::path& folder, std::shared_ptr<Keyring> keyring)
      : _file(folder / FileName), _keyring(std::move(keyring)), _keyringName(folder.string()) {
    try {
      _keyringName = LoadOrCreateKeyringName(folder);
      _mustBeInKeyring = !std::filesystem::exists(_file) && std::filesystem::exists(folder / "save.json");
    } catch (const std::exception&) {  // the folder may belong to another user
      core::LogException(std::current_exception());
    }
  }

  /// Returns nullopt if the player must decide whether to use the keyring: see Open.
  std::optional<Secrets> Read(std::optional<bool> useKeyring);

  /// If the player uses the keyring, but the file has another account, saves this choice. Otherwise, the next start
  /// would ask again, or use the account in the file if the keyring fails.
  void RememberKeyring() const;
  void Write(const Secrets& secrets);

 private:
  Secrets ReadFile() const;
  void WriteFile(const Secrets& secrets) const { core::WriteFile(_file, json::ToText(secrets, json::Plain)); }
  void WriteToKeyring(const Secrets& secrets);

  std::filesystem::path _file;
  std::shared_ptr<Keyring> _keyring;
  std::string _keyringName;
  bool _mustBeInKeyring = false;      // the player has secrets, but not in the file
  std::optional<Secrets> _inKeyring;  // as far as this client knows; nullopt if it uses the file
};

/// Uses the keyring for new players only if it is unlocked, because nobody should have to enter a password to try a
/// game. Those whose secrets are in the file keep using it, because the keyring may be locked at the next launch.
std::optional<ProtectedStore::Secrets> ProtectedStore::Vault::Read(std::optional<bool> useKeyring) {
  Secrets inFile = ReadFile();
  _inKeyring.reset();
  if (useKeyring == false) {
    return inFile;
  }
  std::string lastChoice = inFile.contains(IsInKeyring) ? inFile[IsInKeyring] : "";
  bool hasChosenFile = lastChoice == "no" && !useKeyring;
  bool mustUseKeyring = lastChoice == "yes" || useKeyring || _mustBeInKeyring;
  try {
    bool isUnlocked = _keyring->IsUnlocked(/*canAsk=*/mustUseKeyring);
    if (mustUseKeyring && !isUnlocked) {
      return {};  // without a search, because some keyrings find nothing while they are locked
    }
    std::optional<Secrets> inKeyring = _keyring->Read(_keyringName, /*canAsk=*/!hasChosenFile);
    bool canStartInKeyring = isUnlocked && inFile.empty();
    if (inKeyring && inKeyring->empty() && !canStartInKeyring) {
      if (isUnlocked) {  // otherwise, the keyring may hide what it has
        inFile.erase(IsInKeyring);
      }
      return inFile;
    }
    if (!inKeyring || hasChosenFile) {
      return {};
    }
    _inKeyring = inKeyring;
    return inKeyring;
  } catch (const std::exception& exception) {
    core::LogWarning(exception.what());
    return mustUseKeyring ? std::nullopt : std::optional(inFile);
  }
}

void ProtectedStore::Vault::RememberKeyring() const {
  Secrets inFile = _inKeyring ? ReadFile() : Secrets();
  if (inFile.empty() || std::exchange(inFile[IsInKeyring], "yes") == "yes") {
    return;
  }
  try {
    WriteFile(inFile);
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
  }
}

/// If the file can't be read, renames it, because the secrets of a new account would replace it.
ProtectedStore::Secrets ProtectedStore::Vault::ReadFile() const {
  try {
    std::string text = core::ReadFile(_file).value_or("{}");
    return json::FromText<Secrets>(text, json::Plain).value;
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
    std::error_code ignored;
    std::filesystem::rename(_file, _file.string() + ".broken", ignored);
    return {};
  }
}

/// If the keyring does not store the player's first secrets, the file replaces it. Later, the file can't, because the
/// next start would find the earlier ones in the keyring.
void ProtectedStore::Vault::Write(const Secrets& secrets) {
  if (_inKeyring) {
    bool canFileReplaceKeyring = _inKeyring->empty();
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
    _inKeyring.reset();
  }
  WriteFile(secrets);
}

/// Throws if the keyring has been locked in the meantime. Otherwise, it would wait until the player unlocks it, or
/// delete nothing.
void ProtectedStore::Vault::WriteToKeyring(const Secrets& secrets) {
  if (!_keyring->IsUnlocked(/*canAsk=*/false)) {
    throw std::runtime_error("The keyring is locked");
  }
  for (const auto& [key, value] : secrets) {
    if ((*_inKeyring)[key] != value) {
      _keyring->Write(_keyringName, key, value);
      (*_inKeyring)[key] = value;
    }
  }
}

ProtectedStore::ProtectedStore(const std::filesystem::path& folder, std::filesystem::path otherGameFolder)
    : _keyring(std::make_shared<Keyring>()),
      _vault(std::make_shared<Vault>(folder, _keyring)),
      _otherGameFolder(std::move(otherGameFolder)) {}

core::Task<bool> ProtectedStore::Open(std::optional<bool> useKeyring) {
  bool isOpening = _opening && !_opening->IsDone();
  if (!isOpening && !_opened.IsSet()) {
    _opening = ReadSecrets(useKeyring);
  }
  return *_opening;
}

/// New players take over the device id from the other game, whose own choice of an account stays the same.
core::Task<bool> ProtectedStore::ReadSecrets(std::optional<bool> useKeyring) {
  std::optional<Secrets> secrets = co_await core::RunOnWorker([vault = _vault, useKeyring] {
    std::optional<Secrets> found = vault->Read(useKeyring);
    vault->RememberKeyring();
    return found;
  });
  bool needsDeviceId = secrets && !secrets->contains(DeviceId) && !_otherGameFolder.empty();
  if (needsDeviceId) {
    auto otherVault = std::make_shared<Vault>(_otherGameFolder, _keyring);
    std::optional<Secrets> otherSecrets =
        co_await core::RunOnWorker([otherVault, useKeyring] { return otherVault->Read(useKeyring); });
    if (!otherSecrets) {
      co_return false;
    }
    secrets->insert(otherSecrets->extract(DeviceId));
  }
  if (secrets) {
    _secrets = *secrets;
    _opened.Set();
    if (useKeyring == false) {
      Set(IsInKeyring, "no");
    }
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
  _keyring->Cancel();
  saving.get();
}

}  // namespace device
