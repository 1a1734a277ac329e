#pragma once

#include "data/player_profile_data.h"
#include "players/badge/decor_displayer.h"
#include "recent_collections_queue.h"
#include "util/atomic_bool.h"
#include "util/request_result.h"

namespace client {

class CollectionsServerMethods;
class ConfigsKeeper;
class GameplayEvents;
class LocalizationService;
class PlayerProfileService;
class SocialSocketActions;
template <class Model>
class DataPipe;

/// Keeps what the player has collected: loads it, buys more for tickets, and puts hats on and off.
class CollectionsService : public Service, public IDecorCatalogue {
 public:
  /// The collections have changed. Whoever holds an item of before has to look it up again.
  Event<> PlayerCollectionsUpdated;

  bool AreCollectionsFetched() const { return _areFetched; }
  const CollectionsData& Collections() const { return _collections; }

  void OnStart() override;

  /// Loads them, unless they are there.
  Task<> EnsurePlayerCollectionsLoaded();

  /// Loads them anew, and tries until that succeeds.
  Task<> UpdatePlayerCollections();

  // These tell whether the server has agreed.
  Task<bool> Buy(data::CollectionItemType itemType, std::string itemId);  // a hat is put on, too
  Task<bool> SetHat(std::string hatId);  // an empty id takes it off
  Task<bool> RemoveHat() { return SetHat(""); }

  std::string FindImageUrl(const std::string& decorId) const override;

 private:
  Task<RequestResultOf<data::CollectionsResponse>> Fetch();
  void Take(const data::CollectionsResponse& response);
  bool CanWear(const std::string& hatId) const;
  void Wear(const std::string& hatId);
  void WearUnsavedHat(bool isStart);
  std::optional<std::string> UnsavedHat() const;
  void KeepUnsaved(const std::optional<std::string>& hatId);  // until the server has answered

  Inject<GameplayEvents> _events;
  Inject<CollectionsServerMethods> _server;
  Inject<ClientSettingsService> _clientSettings;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<LocalizationService> _localization;
  Inject<PlayerProfileService> _profile;
  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  InjectIfAny<DataPipe<data::PlayerVipStatusResponse>> _vipPipe;
  Inject<RecentCollectionsQueue> _recent;
  Inject<SocialSocketActions> _social;
  Inject<IPlayerStorageService> _storage;
  CollectionsData _collections;
  bool _areFetched = false;
  std::string _lastAnswer;
  AtomicBool _isFetching;
  int _hatChanges = 0;         // that have begun
  int _runningHatChanges = 0;  // that the server has not answered
  std::string _confirmedHat;   // what the server knows, while some run
};

}  // namespace client
