#pragma once

#include "client.h"
#include "collections_data.h"
#include "engine/core/scope.h"

namespace client {

class ClientSettingsService;
class IPlayerStorageService;

/// The smiles and phrases that the player has used last, the newest at the end. They are kept on the device, and by the
/// server for other devices.
class RecentCollectionsQueue : public Service {
 public:
  // As many as a table offers at one tap. What is among them stays where it is when it is used.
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

  /// Finds the kept ones in a new catalogue. Where there are too few it offers the cheapest besides.
  void Rebuild(const CollectionsData& collections);

  /// Whether the server lacks the last changes.
  bool IsUnsaved() const;

  Task<> SyncUnsavedRecentCollectionsSettings();

 private:
  void SetUnsaved(bool isUnsaved);

  Inject<IPlayerStorageService> _storage;
  Inject<ClientSettingsService> _clientSettings;
  SmileItems _smiles;
  PhraseItems _phrases;
  int _changes = 0;  // so that one during a sync is not taken for sent
};

}  // namespace client
