#include "client_settings_service.h"

#include "data/client_settings.h"
#include "net/rest/methods/player_server_methods.h"
#include "player_storage_service.h"
#include "runtime/gameplay_events.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr json::Rule Stored{.enumerations = json::Enumerations::Names};

/// A choice that follows the player: a member of the save, and that of a group which says the same.
template <class Save, class Kept, class Settings, class Sent>
struct Choice {
  Kept Save::* kept;
  Sent Settings::* sent;

  void Write(const Save& save, Settings& settings) const {
    if constexpr (std::same_as<Kept, Sent>) {
      settings.*sent = save.*kept;
    } else {
      settings.*sent = (save.*kept).value_or(Sent());
    }
  }

  void Apply(auto& storage, const Settings& settings) const { storage.Set(kept, settings.*sent); }
};

/// A choice by which the cards are sorted. The save has all of these in one member.
template <class Mode>
struct SortingChoice {
  Mode data::PlayerSortSettings::* kept;
  Mode data::QuarnGameClientSettings::* sent;

  void Write(const data::QuarnPlayerSave& save, data::QuarnGameClientSettings& settings) const {
    settings.*sent = save.PlayerSortSettings.value_or(data::PlayerSortSettings()).*kept;
  }

  void Apply(QuarnPlayerStorageService& storage, const data::QuarnGameClientSettings& settings) const {
    auto sorting = storage.Value().PlayerSortSettings.value_or(data::PlayerSortSettings());
    sorting.*kept = settings.*sent;
    storage.Set(&data::QuarnPlayerSave::PlayerSortSettings, sorting);
  }
};

const data::PlayerSave& SaveIn(const IPlayerStorageService& storage) { return storage.Saved(); }
const data::QuarnPlayerSave& SaveIn(const QuarnPlayerStorageService& storage) { return storage.Value(); }
const data::DominoPlayerSave& SaveIn(const DominoPlayerStorageService& storage) { return storage.Value(); }

}  // namespace

template <class Settings, class Read, class Apply>
void ClientSettingsService::Add(const std::string& name, Read read, Apply apply) {
  _groups[Settings().Key] = {.name = name,
                             .write = [read] { return json::ToText(read(), Stored); },
                             .apply =
                                 [apply](const std::string& json) {
                                   auto settings = json::FromText<std::optional<Settings>>(json, Stored);
                                   if (settings && *settings) {
                                     apply(**settings);
                                   }
                                   return settings.error;
                                 }};
}

template <class Settings, class Storage, class... Choices>
void ClientSettingsService::AddChoices(const std::string& name, Storage& storage, Choices... choices) {
  auto read = [&storage, choices...] {
    Settings settings;
    (choices.Write(SaveIn(storage), settings), ...);
    return settings;
  };
  Add<Settings>(name, read,
                [&storage, choices...](const Settings& settings) { (choices.Apply(storage, settings), ...); });
}

ClientSettingsService::ClientSettingsService() {
  using Save = data::PlayerSave;
  using Recent = data::RecentCollectionsSettings;
  AddChoices<Recent>("RecentCollectionsSettings", *_playerStorage, Choice{&Save::RecentSmiles, &Recent::RecentSmiles},
                     Choice{&Save::RecentPhrases, &Recent::RecentPhrases});
  Add<data::SoundClientSettings>(
      "SoundClientSettings", [this] { return data::SoundClientSettings{_playerStorage->Saved().SoundVolume}; },
      [this](const data::SoundClientSettings& settings) {
        _sounds->SetVolume(settings.SoundVolume);
        _playerStorage->Set(&Save::SoundVolume, settings.SoundVolume);
      });
  Add<data::AppearanceClientSettings>(
      "AppearanceClientSettings",
      [this] { return data::AppearanceClientSettings{_localization->GetCurrentLanguageCode()}; },
      [this](const data::AppearanceClientSettings& settings) { _localization->SetLanguage(settings.Language); });
}

/// Takes the groups of both games. Recent smiles and phrases come with the collections.
void ClientSettingsService::OnStart() {
  _events->SignedIn.Add(this, [this] {
    return LoadAndApplySettings({data::QuarnGameClientSettings().Key, data::DominoGameClientSettings().Key,
                                 data::SoundClientSettings().Key, data::AppearanceClientSettings().Key,
                                 data::TutorialClientSettings().Key});
  });
}

Task<> ClientSettingsService::LoadAndApplySettings(std::vector<std::string> keys, CancellationToken token) {
  constexpr double SecondsBetweenTries = 1;
  for (const auto& [key, json] : std::map(_playerStorage->Saved().UnsavedSettings)) {
    if (std::erase(keys, key) > 0) {
      Start(Send(key, key, json));
    }
  }
  auto choicesBefore = _choices;
  auto answer = co_await AskUntilSuccess<PlayerServerMethods::Settings>(
      *this, SecondsBetweenTries, token, [this, keys, token] { return _server->GetClientSettingsBatch(keys, token); });
  if (!answer.Item) {
    LogWarning("Failed to load client settings");
    co_return;
  }
  for (const std::string& key : keys) {
    auto kept = answer.Item->find(key);
    auto group = _groups.find(key);
    if (_choices[key] != choicesBefore[key]) {
      continue;  // the player has chosen anew meanwhile
    }
    if (kept == answer.Item->end() || group == _groups.end() || kept->second.Data.empty()) {
      continue;
    }
    if (std::string error = group->second.apply(kept->second.Data); !error.empty()) {
      LogError("The settings {0} can't be read: {1}", key, error);
    }
  }
}

void ClientSettingsService::Keep(const std::string& key) { Keep(key, _groups.at(key).write()); }

void ClientSettingsService::Keep(const std::string& key, const std::string& json) {
  ++_choices[key];
  auto unsaved = _playerStorage->Saved().UnsavedSettings;
  unsaved[key] = json;
  _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsaved);
}

Task<bool> ClientSettingsService::Save(std::string key) {
  const Group& group = _groups.at(key);
  return Send(group.name, std::move(key), group.write());
}

Task<bool> ClientSettingsService::Send(std::string name, std::string key, std::string json) {
  Keep(key, json);
  bool isSaved = (co_await _server->UpdateClientSettings(key, json)).Success();
  if (!isSaved) {
    LogError("Failed to save {0} settings", name);
    co_return false;
  }
  auto unsaved = _playerStorage->Saved().UnsavedSettings;
  if (unsaved[key] == json) {  // else something newer is on its way
    unsaved.erase(key);
    _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsaved);
  }
  co_return true;
}

QuarnClientSettingsService::QuarnClientSettingsService() {
  using Save = data::QuarnPlayerSave;
  using Sorting = data::PlayerSortSettings;
  using Group = data::QuarnGameClientSettings;
  AddChoices<Group>("client game", *_storage, SortingChoice{&Sorting::GenericSortMode, &Group::HandSorting},
                    SortingChoice{&Sorting::TrumpSortingMode, &Group::HandTrumpCardsPos},
                    SortingChoice{&Sorting::SequenceSortMode, &Group::SequenceSorting},
                    Choice{&Save::PlayerInputTapSettings, &Group::TapSettings},
                    Choice{&Save::ReleaseVisibilityMode, &Group::ReleaseCardsVisibilityMode});
}

std::string QuarnClientSettingsService::GameKey() const { return data::QuarnGameClientSettings().Key; }

DominoClientSettingsService::DominoClientSettingsService() {
  using Save = data::DominoPlayerSave;
  using Group = data::DominoGameClientSettings;
  using Tutorial = data::TutorialClientSettings;
  AddChoices<Group>("client game", *_storage, Choice{&Save::PlayerInputTapSettings, &Group::TapSettings},
                    Choice{&Save::TilesColor, &Group::TilesColor});
  AddChoices<Tutorial>("client tutorial", *_storage, Choice{&Save::UsedLobbyPlayButton, &Tutorial::UsedLobbyPlayButton},
                       Choice{&Save::UsedReadyButton, &Tutorial::UsedReadyButton},
                       Choice{&Save::MadeFirstTurn, &Tutorial::MadeFirstTurn});
}

std::string DominoClientSettingsService::GameKey() const { return data::DominoGameClientSettings().Key; }

Task<bool> DominoClientSettingsService::SaveTutorialProgress() { return SaveSettings<data::TutorialClientSettings>(); }

}  // namespace client
