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

constexpr const char* SecretsFileName = "secrets.json";

/// Key in the file of players who have an account there, and another one in the keyring. "yes" or "no" says whether
/// they use the one in the keyring.
constexpr const char* IsInKeyring = "isInKeyring";

/// This file contains the name under which the keyring stores this client's secrets. It is in the client's folder, so
/// it stays valid if the folder is moved, and is lost if the folder is deleted. Older installations have no such file,
/// and store their secrets under the path of the folder.
constexpr const char* KeyringNameFileName = "keyring-name";

void CreateFilesIfNewInstallation(const std::filesystem::path& folder) {
  bool isNew = !std::filesystem::exists(folder / KeyringNameFileName) && !std::filesystem::exists(folder / "save.json");
  if (!isNew) {
    return;
  }
  if (!std::filesystem::exists(folder / SecretsFileName)) {
    core::WriteFile(folder / SecretsFileName, "{}");  // a missing file means that the secrets are in the keyring
  }
  core::WriteFile(folder / KeyringNameFileName, core::NewId());
}

}  // namespace

/// The secrets of a client, in the keyring or in a file. As the keyring may respond late, the functions must run on
/// worker threads, and only one at a time.
class ProtectedStore::Vault {
 public:
  Vault(const std::filesystem::path& folder, std::shared_ptr<Keyring> keyring)
      : _file(folder / SecretsFileName), _keyring(std::move(keyring)), _keyringName(folder.string()) {
    try {
      CreateFilesIfNewInstallation(folder);
      _keyringName = core::ReadFile(folder / KeyringNameFileName).value_or(folder.string());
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
  constexpr std::nullopt_t PlayerMustDecide = std::nullopt;
  Secrets inFile = ReadFile();
  _inKeyring.reset();
  if (useKeyring == false) {
    return inFile;
  }
  std::string savedChoice = inFile.contains(IsInKeyring) ? inFile[IsInKeyring] : "";
  std::string choice = useKeyring == true ? "yes" : savedChoice;
  bool hasChosenFile = choice == "no";
  bool mustUseKeyring = choice == "yes" || _mustBeInKeyring;
  try {
    bool isUnlocked = _keyring->Open(/*canAskForPassword=*/mustUseKeyring);
    if (mustUseKeyring && !isUnlocked) {
      return PlayerMustDecide;  // without a search, because some keyrings find nothing while they are locked
    }
    std::optional<Secrets> inKeyring = _keyring->Read(_keyringName, /*canAskForPassword=*/!hasChosenFile);
    if (!inKeyring) {
      return PlayerMustDecide;
    }
    bool canStartInKeyring = isUnlocked && inFile.empty();
    if (inKeyring->empty() && !canStartInKeyring) {
      if (isUnlocked) {  // otherwise, the keyring may hide what it has
        inFile.erase(IsInKeyring);
      }
      return inFile;
    }
    if (hasChosenFile) {
      return PlayerMustDecide;  // there is an account in both places
    }
    _inKeyring = inKeyring;
    return inKeyring;
  } catch (const std::exception& exception) {
    core::LogWarning(exception.what());
    return mustUseKeyring ? PlayerMustDecide : std::optional(inFile);
  }
}

void ProtectedStore::Vault::RememberKeyring() const {
  if (!_inKeyring) {
    return;
  }
  Secrets inFile = ReadFile();
  bool hasAccountInFile = !inFile.empty();
  if (!hasAccountInFile || inFile[IsInKeyring] == "yes") {
    return;
  }
  inFile[IsInKeyring] = "yes";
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
    if (auto secrets = json::FromText<Secrets>(text, json::Plain)) {
      return *secrets;
    }
    core::LogError("{0} is damaged", _file.string());
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
  }
  std::error_code ignored;
  std::filesystem::rename(_file, _file.string() + ".broken", ignored);
  return {};
}

/// Falls back to the file if the keyring fails, but only while the keyring is empty. Otherwise, the next start would
/// find outdated secrets there.
void ProtectedStore::Vault::Write(const Secrets& secrets) {
  if (_inKeyring) {
    bool isKeyringEmpty = _inKeyring->empty();
    try {
      WriteToKeyring(secrets);
      if (isKeyringEmpty) {
        std::filesystem::remove(_file);  // its absence tells the next start to use the keyring
      }
      return;
    } catch (const std::exception& exception) {
      if (!isKeyringEmpty) {
        throw;
      }
      core::LogWarning(exception.what());
    }
    _inKeyring.reset();
  }
  WriteFile(secrets);
}

/// Throws if the keyring is locked. Otherwise, storing a secret would wait for the password, and deleting one would do
/// nothing.
void ProtectedStore::Vault::WriteToKeyring(const Secrets& secrets) {
  if (!_keyring->Open(/*canAskForPassword=*/false)) {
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
  bool isRunning = _lastAttempt && !_lastAttempt->IsDone();
  if (!isRunning && !_opened.IsSet()) {
    _lastAttempt = ReadSecrets(useKeyring);
  }
  return *_lastAttempt;
}

/// If this game has no device id yet, copies that of the other game. Saves no choice there, because the player may use
/// different accounts in the two games.
core::Task<bool> ProtectedStore::ReadSecrets(std::optional<bool> useKeyring) {
  std::optional<Secrets> secrets = co_await core::RunOnWorker([vault = _vault, useKeyring] {
    std::optional<Secrets> found = vault->Read(useKeyring);
    vault->RememberKeyring();
    return found;
  });
  if (!secrets) {
    co_return false;
  }
  bool needsDeviceId = !secrets->contains(DeviceId) && !_otherGameFolder.empty();
  if (needsDeviceId) {
    auto otherVault = std::make_shared<Vault>(_otherGameFolder, _keyring);
    std::optional<Secrets> otherSecrets =
        co_await core::RunOnWorker([otherVault, useKeyring] { return otherVault->Read(useKeyring); });
    if (!otherSecrets) {
      co_return false;
    }
    secrets->insert(otherSecrets->extract(DeviceId));
  }
  _secrets = *secrets;
  _opened.Set();
  if (useKeyring == false) {
    Set(IsInKeyring, "no");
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
