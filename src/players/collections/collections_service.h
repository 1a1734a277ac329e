#pragma once

#include "data/player_profile_data.h"
#include "players/badge/decor_displayer.h"
#include "recent_collections_queue.h"
#include "util/refresher.h"
#include "util/request_result.h"

namespace client {

class CollectionsServerMethods;
class ConfigsKeeper;
class GameplayEvents;
class LocalizationService;
class PlayerProfileService;
class RestService;
class SocialSocketActions;
template <class Model>
class DataPipe;

/// Loads the player's collections, buys items with tickets, and equips hats.
class CollectionsService : public Service, public IDecorCatalogue {
 public:
  CollectionsService();

  /// Raised after the collections have been reloaded. This replaces all item objects, so views must look up their items
  /// again.
  Event<> PlayerCollectionsUpdated;

  bool AreCollectionsFetched() const { return _areCollectionsFetched; }
  const CollectionsData& Collections() const { return _collections; }

  void OnStart() override;

  /// Loads the collections if they are not loaded yet. Otherwise, only sends unsaved changes of the recently used items
  /// to the server.
  Task<> EnsurePlayerCollectionsLoaded();

  Task<> UpdatePlayerCollections() { return _refresher.Refresh(); }

  // These methods return true if the server accepts the change.
  Task<bool> Buy(data::CollectionItemType itemType, std::string itemId);  // also equips the item if it is a hat
  Task<bool> SetHat(std::string hatId);                                   // an empty id removes the hat
  Task<bool> RemoveHat() { return SetHat(""); }

  std::string FindImageUrl(const std::string& decorId) const override;

 private:
  Task<> OnTextsUpdated();
  Task<RequestResultOf<data::CollectionsResponse>> Fetch();
  void ApplyResponse(const data::CollectionsResponse& response);
  std::shared_ptr<BaseCollectionItem> FindItemToBuy(data::CollectionItemType itemType, const std::string& itemId) const;
  bool CheckHatChange(const std::string& hatId) const;
  void SetHatInProfile(const std::string& hatId);
  void EquipUnsavedHat(bool isFirstLoad);
  std::optional<std::string> UnsavedHat() const;
  void StoreUnsavedHat(const std::optional<std::string>& hatId);
  void ClearUnsavedHat() { StoreUnsavedHat(std::nullopt); }

  Inject<GameplayEvents> _events;
  Inject<CollectionsServerMethods> _server;
  Inject<ClientSettingsService> _clientSettings;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<LocalizationService> _localization;
  Inject<PlayerProfileService> _profile;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  InjectOptional<DataPipe<data::PlayerVipStatusResponse>> _vipStatusUpdates;
  Inject<RecentCollectionsQueue> _recentItems;
  Inject<RestService> _rest;
  Inject<SocialSocketActions> _social;
  Inject<IPlayerStorageService> _playerStorage;
  CollectionsData _collections;
  bool _areCollectionsFetched = false;
  std::string _lastResponse;
  Refresher _refresher;
  int _lastHatChangeId = 0;  // number of changes started so far
  int _pendingHatChangeCount = 0;
  std::string _confirmedHatId;  // the server's hat while changes are pending
};

}  // namespace client
