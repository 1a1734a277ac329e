#include "collections_service.h"

#include "data/client_settings.h"
#include "data/configs.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/collections_server_methods.h"
#include "runtime/gameplay_events.h"
#include "runtime/iplayer_storage_service.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"
#include "services/saves/client_settings_service.h"
#include "services/texts/localization_service.h"

namespace client {

namespace {

constexpr const char* HatKey = "hat";  // among the settings that the server lacks

}  // namespace

void CollectionsService::OnStart() {
  _events->SignedIn.Add(this, &CollectionsService::EnsurePlayerCollectionsLoaded);
  _events->LobbyOpened.Add(this, &CollectionsService::EnsurePlayerCollectionsLoaded);
  _social->NewsMissed.Add(this, &CollectionsService::UpdatePlayerCollections);
}

Task<> CollectionsService::EnsurePlayerCollectionsLoaded() {
  if (_areFetched) {
    co_await _recent->SyncUnsavedRecentCollectionsSettings();
  } else if (!_isFetching) {
    co_await UpdatePlayerCollections();
  }
}

Task<> CollectionsService::UpdatePlayerCollections() {
  constexpr double Pause = 0.5;
  AtomicBool::Run run(_isFetching);
  for (bool isDone = !run; !isDone;) {
    auto response = co_await Fetch();
    isDone = response.Success();
    if (isDone) {
      Take(response.Item);
    } else {
      LogError("Failed to fetch collections");
      co_await Delay(Pause);
    }
  }
}

/// Where the server does not say what the player has used last, other things take its place for good. But all else is
/// not held up by that for long.
Task<RequestResultOf<data::CollectionsResponse>> CollectionsService::Fetch() {
  const double mostSeconds = _areFetched ? 1 : 10;
  auto response = _server->GetCollections();
  if (!_recent->IsUnsaved()) {  // else the server would bring back what the player has used before
    CancellationSource patience;
    auto recent = _clientSettings->LoadAndApplySettings({data::RecentCollectionsSettings().Key}, patience);
    co_await WhenAny(recent, WhenAll(response, Delay(mostSeconds)));
    patience.Cancel();
  }
  co_return co_await std::move(response);
}

/// Nothing moves before the eyes of the player if all is as it was.
void CollectionsService::Take(const data::CollectionsResponse& response) {
  std::string answer = json::ToText(response, json::Plain);
  if (answer == std::exchange(_lastAnswer, answer)) {
    return;
  }
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  _collections =
      CollectionsData(response, features && features->StableFeatures.VipEnabled, _profile->PlayerProfile().HatId,
                      [this](const std::string& key) { return _localization->Find(key) != nullptr; });
  _recent->Rebuild(_collections);
  Start(_recent->SyncUnsavedRecentCollectionsSettings());
  if (_vipPipe && response.VipStatus) {
    _vipPipe->AcceptData(*response.VipStatus);
  }
  bool isFirst = !std::exchange(_areFetched, true);
  PlayerCollectionsUpdated.Raise();
  DecorUpdated.Raise();
  WearUnsavedHat(isFirst);
}

/// The client may have ended before the server had heard of it, or while the hat was bought. Later one that is not the
/// player's may be on its way to him.
void CollectionsService::WearUnsavedHat(bool isStart) {
  std::optional<std::string> hatId = UnsavedHat();
  if (!hatId || _runningHatChanges > 0) {
    return;
  }
  auto hat = _collections.Decor.TryGet(*hatId);
  bool isOwn = hatId->empty() || (hat && hat->IsUnlocked);
  if (isOwn && hatId != _profile->PlayerProfile().HatId) {
    Start(SetHat(*hatId));
  } else if (isStart) {
    KeepUnsaved({});
  }
}

std::optional<std::string> CollectionsService::UnsavedHat() const {
  const auto& unsaved = _storage->Saved().UnsavedSettings;
  auto found = unsaved.find(HatKey);
  return found == unsaved.end() ? std::nullopt : std::optional(found->second);
}

void CollectionsService::KeepUnsaved(const std::optional<std::string>& hatId) {
  auto unsaved = _storage->Saved().UnsavedSettings;
  unsaved.erase(HatKey);
  if (hatId) {
    unsaved[HatKey] = *hatId;
  }
  _storage->Set(&data::PlayerSave::UnsavedSettings, unsaved);
}

Task<bool> CollectionsService::Buy(data::CollectionItemType itemType, std::string itemId) {
  std::shared_ptr<BaseCollectionItem> item = _collections.TryGetItem(itemType, itemId);
  if (!item || item->IsPurchased) {
    LogError("Collection item {0}:{1} {2}", json::EnumerationOf<data::CollectionItemType>().NameOf(int(itemType)),
             itemId, item ? "already purchased" : "not found");
    co_return false;
  }
  bool isHat = itemType == data::CollectionItemType::Hat;
  if (isHat) {
    KeepUnsaved(itemId);
  }
  RequestResult answer = co_await _server->Purchase(itemType, itemId);
  if (!answer.Success()) {
    if (isHat && !answer.MayBeDone && UnsavedHat() == itemId) {
      KeepUnsaved({});
    }
    co_return false;
  }
  for (const auto& bought : {item, _collections.TryGetItem(itemType, itemId)}) {  // which may be another by now
    if (bought) {
      bought->IsPurchased = true;
      bought->IsUnlocked = true;
    }
  }
  if (isHat && itemId != _profile->PlayerProfile().HatId) {
    Start(SetHat(itemId));
  }
  co_return true;
}

Task<bool> CollectionsService::SetHat(std::string hatId) {
  if (!CanWear(hatId)) {
    co_return false;
  }
  if (_runningHatChanges++ == 0) {
    _confirmedHat = _profile->PlayerProfile().HatId;
  }
  int change = ++_hatChanges;
  Wear(hatId);
  KeepUnsaved(hatId);
  bool isDone = (co_await _server->SetHat(hatId)).Success();
  --_runningHatChanges;
  if (isDone) {
    _confirmedHat = hatId;
  }
  if (change == _hatChanges) {
    Wear(_confirmedHat);  // also in place of one that the server has told meanwhile
    KeepUnsaved({});
  }
  co_return isDone;
}

bool CollectionsService::CanWear(const std::string& hatId) const {
  const std::string& worn = _profile->PlayerProfile().HatId;
  if (!hatId.empty() && !_collections.Decor.TryGet(hatId)) {
    LogError("Hat {0} not found", hatId);
    return false;
  }
  if (hatId == worn) {
    LogError("Hat {0} already equiped", hatId);
    return false;
  }
  return true;
}

void CollectionsService::Wear(const std::string& hatId) {
  for (const auto& hat : _collections.Decor.All) {
    hat->IsEquipped = hat->Id == hatId;
  }
  _profilePipe->AcceptData(EquippedHat{hatId});
}

std::string CollectionsService::FindImageUrl(const std::string& decorId) const {
  auto hat = _collections.Decor.TryGet(decorId);
  return hat ? hat->ImageUrl : "";
}

}  // namespace client
