#pragma once

#include "client.h"
#include "collections_data.h"
#include "engine/core/scope.h"

namespace client {

class ClientSettingsService;
class IPlayerStorageService;

/// The player's recently used emojis and phrases, most recent last. Stored on the device, and on the server for the
/// player's other devices.
class RecentCollectionsQueue : public Service {
 public:
  // How many recent items are always visible during a game. Using one of those doesn't change the order.
  static constexpr std::size_t PreviewRecentSmilesCount = 5;
  static constexpr std::size_t PreviewRecentPhrasesCount = 4;

  using SmileItems = CollectionsList<SmileCollectionItem>::Items;
  using PhraseItems = CollectionsList<PhraseCollectionItem>::Items;

  Event<> SmilesChanged;
  Event<> PhrasesChanged;

  const SmileItems& Smiles() const { return _smiles; }
  const PhraseItems& Phrases() const { return _phrases; }

  void PushSmile(const std::shared_ptr<SmileCollectionItem>& smile);
  void PushPhrase(const std::shared_ptr<PhraseCollectionItem>& phrase);

  /// Looks up the stored ids in the new collections, and adds the cheapest other items if there are too few.
  void Rebuild(const CollectionsData& collections);

  /// True if the server does not have the latest changes yet.
  bool IsUnsaved() const;

  Task<> SyncUnsavedRecentCollectionsSettings();

 private:
  void SetUnsaved(bool isUnsaved);

  Inject<IPlayerStorageService> _playerStorage;
  Inject<ClientSettingsService> _clientSettings;
  SmileItems _smiles;
  PhraseItems _phrases;
  int _changeCount = 0;  // detects changes during a sync
};

}  // namespace client
