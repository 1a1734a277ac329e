#include "collections_service.h"

#include "data/client_settings.h"
#include "data/configs.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/collections_server_methods.h"
#include "net/rest/rest_service.h"
#include "runtime/gameplay_events.h"
#include "runtime/iplayer_storage_service.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"
#include "services/saves/client_settings_service.h"
#include "services/texts/localization_service.h"

namespace client {

namespace {

constexpr const char* HatKey = "hat";  // in PlayerSave::UnsavedSettings

}  // namespace

CollectionsService::CollectionsService()
    : _refresher([this] { return Fetch(); }, [this](const auto& response) { ApplyResponse(response.Item); }) {}

void CollectionsService::OnStart() {
  _events->SignedIn.Add(this, &CollectionsService::EnsurePlayerCollectionsLoaded);
  _events->LobbyOpened.Add(this, &CollectionsService::EnsurePlayerCollectionsLoaded);
  _refresher.RefreshOn(_social->ResyncNeeded);
  _localization->Updated.Add(this, &CollectionsService::OnTextsUpdated);
}

/// Reloads the collections, because the names of new items may have arrived.
Task<> CollectionsService::OnTextsUpdated() {
  if (_areCollectionsFetched) {
    _lastResponse.clear();  // so that the same response is applied again
    co_await UpdatePlayerCollections();
  }
}

Task<> CollectionsService::EnsurePlayerCollectionsLoaded() {
  return _areCollectionsFetched ? _recentItems->SyncUnsavedRecentCollectionsSettings() : UpdatePlayerCollections();
}

/// Also loads the recently used items, because RecentCollectionsQueue::Rebuild would otherwise overwrite them on the
/// server. Requests both at the same time, so that an outage affects both.
Task<RequestResultOf<data::CollectionsResponse>> CollectionsService::Fetch() {
  constexpr const char* Path = "/collections/";
  const double maxWaitSeconds = _areCollectionsFetched ? 1 : 10;  // at first, this device may have no recent items
  if (_recentItems->IsUnsaved()) {  // the server's older list would replace the unsaved one
    co_return co_await _server->GetCollections();
  }
  CancellationSource cancellation;
  auto recentItemsTask = _clientSettings->LoadAndApplySettings({data::RecentCollectionsSettings().Key}, cancellation);
  auto response = co_await _server->GetCollections();
  int changeCount = _rest->CountChanges(Path);
  if (response.Success()) {
    co_await WhenAny(recentItemsTask, Delay(maxWaitSeconds));
  }
  cancellation.Cancel();
  bool hasChangedWhileWaiting = changeCount != _rest->CountChanges(Path);
  co_return hasChangedWhileWaiting ? co_await _server->GetCollections() : std::move(response);
}

/// Does nothing if the response is the same as the last one, so that open views don't refresh needlessly.
void CollectionsService::ApplyResponse(const data::CollectionsResponse& response) {
  std::string responseText = json::ToText(response, json::Plain);
  if (responseText == _lastResponse) {
    return;
  }
  _lastResponse = std::move(responseText);
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  bool isVipEnabled = features && features->StableFeatures.VipEnabled;
  auto isTranslated = [this](const std::string& key) { return _localization->Find(key) != nullptr; };
  _collections = CollectionsData(response, isVipEnabled, isTranslated);
  _recentItems->Rebuild(_collections);
  Start(_recentItems->SyncUnsavedRecentCollectionsSettings());
  if (_vipStatusUpdates && response.VipStatus) {
    _vipStatusUpdates->AcceptData(*response.VipStatus);
  }
  bool isFirstLoad = !_areCollectionsFetched;
  _areCollectionsFetched = true;
  PlayerCollectionsUpdated.Raise();
  DecorUpdated.Raise();
  EquipUnsavedHat(isFirstLoad);
}

/// Repeats a hat change that was interrupted, for example because the client was closed.
void CollectionsService::EquipUnsavedHat(bool isFirstLoad) {
  std::optional<std::string> hatId = UnsavedHat();
  if (!hatId || _pendingHatChangeCount > 0) {
    return;
  }
  auto hat = _collections.Decor.TryGet(*hatId);
  bool isUnlocked = hatId->empty() || (hat && hat->IsUnlocked);
  if (isUnlocked && hatId != _profile->PlayerProfile().HatId) {
    Start(SetHat(*hatId));
  } else if (isFirstLoad) {  // later, the hat may be locked only because its purchase is still running
    ClearUnsavedHat();
  }
}

std::optional<std::string> CollectionsService::UnsavedHat() const {
  const auto& unsaved = _playerStorage->PlayerSave().UnsavedSettings;
  auto found = unsaved.find(HatKey);
  return found == unsaved.end() ? std::nullopt : std::optional(found->second);
}

void CollectionsService::StoreUnsavedHat(const std::optional<std::string>& hatId) {
  auto unsaved = _playerStorage->PlayerSave().UnsavedSettings;
  unsaved.erase(HatKey);
  if (hatId) {
    unsaved[HatKey] = *hatId;
  }
  _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsaved);
}

/// Returns null if the item is unknown or already purchased.
std::shared_ptr<BaseCollectionItem> CollectionsService::FindItemToBuy(data::CollectionItemType itemType,
                                                                      const std::string& itemId) const {
  std::shared_ptr<BaseCollectionItem> item = _collections.TryGetItem(itemType, itemId);
  if (item && !item->IsPurchased) {
    return item;
  }
  LogError("Collection item {0}:{1} {2}", json::EnumerationOf<data::CollectionItemType>().NameOf(int(itemType)), itemId,
           item ? "already purchased" : "not found");
  return nullptr;
}

Task<bool> CollectionsService::Buy(data::CollectionItemType itemType, std::string itemId) {
  std::shared_ptr<BaseCollectionItem> item = FindItemToBuy(itemType, itemId);
  if (!item) {
    co_return false;
  }
  bool isHat = itemType == data::CollectionItemType::Hat;
  if (isHat && itemId != _profile->PlayerProfile().HatId) {  // VIPs may already wear it for free
    StoreUnsavedHat(itemId);  // so that the next session equips it if the client closes during the purchase
  }
  RequestResult response = co_await _server->Purchase(itemType, itemId);
  if (!response.Success()) {
    if (isHat && !response.IsOutcomeUnknown && UnsavedHat() == itemId) {
      ClearUnsavedHat();
    }
    co_return false;
  }
  // If the collections were reloaded during the purchase, there are now two objects for the same item.
  for (const auto& boughtItem : {item, _collections.TryGetItem(itemType, itemId)}) {
    if (boughtItem) {
      boughtItem->IsPurchased = true;
      boughtItem->IsUnlocked = true;
    }
  }
  if (isHat && itemId != _profile->PlayerProfile().HatId) {
    Start(SetHat(itemId));
  }
  co_return true;
}

Task<bool> CollectionsService::SetHat(std::string hatId) {
  if (!CheckHatChange(hatId)) {
    co_return false;
  }
  if (_pendingHatChangeCount == 0) {
    _confirmedHatId = _profile->PlayerProfile().HatId;
  }
  ++_pendingHatChangeCount;
  int changeId = ++_lastHatChangeId;
  SetHatInProfile(hatId);
  StoreUnsavedHat(hatId);
  RequestResult result = co_await _server->SetHat(hatId);
  --_pendingHatChangeCount;
  if (result.Success()) {
    _confirmedHatId = hatId;
  }
  bool isLatestChange = changeId == _lastHatChangeId;
  if (isLatestChange) {
    SetHatInProfile(_confirmedHatId);  // undoes a failed change, and repeats one that a profile update has undone
    ClearUnsavedHat();
  }
  co_return result.Success();
}

/// Doesn't check whether the player may wear the hat, because the server does.
bool CollectionsService::CheckHatChange(const std::string& hatId) const {
  const std::string& equippedHatId = _profile->PlayerProfile().HatId;
  if (!hatId.empty() && !_collections.Decor.TryGet(hatId)) {
    LogError("Hat {0} not found", hatId);
    return false;
  }
  if (hatId == equippedHatId) {
    LogError("Hat {0} already equiped", hatId);
    return false;
  }
  return true;
}

void CollectionsService::SetHatInProfile(const std::string& hatId) { _profileUpdates->AcceptData(EquippedHat{hatId}); }

std::string CollectionsService::FindImageUrl(const std::string& decorId) const {
  auto hat = _collections.Decor.TryGet(decorId);
  return hat ? hat->ImageUrl : "";
}

}  // namespace client
