#include "recent_collections_queue.h"

#include "data/client_settings.h"
#include "runtime/iplayer_storage_service.h"
#include "services/saves/client_settings_service.h"

namespace client {

namespace {

constexpr std::size_t RecentSmilesCount = 10;
constexpr std::size_t RecentPhrasesCount = 10;

template <class T>
using Items = std::vector<std::shared_ptr<T>>;

template <class T>
std::vector<std::string> IdsOf(const Items<T>& items) {
  std::vector<std::string> ids;
  for (const auto& item : items) {
    ids.push_back(item->Id);
  }
  return ids;
}

auto FindById(auto& items, const std::string& id) {
  return std::ranges::find(items, id, [](const auto& item) -> const std::string& { return item->Id; });
}

/// Inserts the cheapest of the other items at the front until there are `count` recent items. The very cheapest is the
/// last of these, because a game shows only the end of the list.
template <class T>
void FillUpWithCheapest(Items<T>& recent, const Items<T>& others, std::size_t count) {
  Items<T> cheapest = SortedByPrice(others);
  std::size_t missingCount = count - recent.size();
  cheapest.resize(std::min(cheapest.size(), missingCount));
  recent.insert(recent.begin(), cheapest.rbegin(), cheapest.rend());
}

/// Returns the recent items that are unlocked. If there are too few for the preview, fills the whole list with the
/// cheapest other items.
template <class T>
Items<T> FindRecentOrCheapest(const Items<T>& unlocked, const std::vector<std::string>& recentIds,
                              std::size_t previewCount, std::size_t maxCount) {
  Items<T> recent;
  Items<T> others = unlocked;
  for (const std::string& id : recentIds) {
    if (auto found = FindById(unlocked, id); found != unlocked.end()) {
      recent.push_back(*found);
      std::erase(others, *found);
    }
  }
  if (recent.size() < previewCount) {
    FillUpWithCheapest(recent, others, maxCount);
  }
  return recent;
}

/// Puts the item at the end of the list, unless it is already one of the last `previewCount` items. Returns true if the
/// list has changed.
template <class T>
bool PushUnlessInPreview(Items<T>& items, const std::shared_ptr<T>& item, std::size_t maxCount,
                         std::size_t previewCount) {
  auto found = FindById(items, item->Id);
  if (found != items.end()) {
    bool isInPreview = items.end() - found <= static_cast<std::ptrdiff_t>(previewCount);
    if (isInPreview) {
      return false;
    }
    items.erase(found);
  }
  items.push_back(item);
  if (items.size() > maxCount) {
    items.erase(items.begin());
  }
  return true;
}

}  // namespace

void RecentCollectionsQueue::PushSmile(const std::shared_ptr<SmileCollectionItem>& smile) {
  if (PushUnlessInPreview(_smiles, smile, RecentSmilesCount, PreviewRecentSmilesCount)) {
    _playerStorage->Set(&data::PlayerSave::RecentSmiles, IdsOf(_smiles));
    SetUnsaved(true);
    SmilesChanged.Raise();
  }
}

void RecentCollectionsQueue::PushPhrase(const std::shared_ptr<PhraseCollectionItem>& phrase) {
  if (PushUnlessInPreview(_phrases, phrase, RecentPhrasesCount, PreviewRecentPhrasesCount)) {
    _playerStorage->Set(&data::PlayerSave::RecentPhrases, IdsOf(_phrases));
    SetUnsaved(true);
    PhrasesChanged.Raise();
  }
}

void RecentCollectionsQueue::Rebuild(const CollectionsData& collections) {
  auto storedSmiles = _playerStorage->PlayerSave().RecentSmiles.value_or(std::vector<std::string>());
  auto storedPhrases = _playerStorage->PlayerSave().RecentPhrases.value_or(std::vector<std::string>());
  _smiles =
      FindRecentOrCheapest(collections.Smiles.Unlocked(), storedSmiles, PreviewRecentSmilesCount, RecentSmilesCount);
  _phrases = FindRecentOrCheapest(collections.Phrases.Unlocked(), storedPhrases, PreviewRecentPhrasesCount,
                                  RecentPhrasesCount);
  bool hadTooFewItems =
      storedSmiles.size() < PreviewRecentSmilesCount || storedPhrases.size() < PreviewRecentPhrasesCount;
  if (hadTooFewItems) {
    SetUnsaved(true);  // the next sync first stores the lists that are missing
  }
  SmilesChanged.Raise();
  PhrasesChanged.Raise();
}

bool RecentCollectionsQueue::IsUnsaved() const { return _playerStorage->PlayerSave().AreRecentCollectionsUnsaved; }

void RecentCollectionsQueue::SetUnsaved(bool isUnsaved) {
  if (isUnsaved) {
    _clientSettings->MarkUnsaved(data::RecentCollectionsSettings().Key);  // so that older lists don't replace these
    ++_changeCount;
  }
  _playerStorage->Set(&data::PlayerSave::AreRecentCollectionsUnsaved, isUnsaved);
}

/// Sends the lists that are stored on the device. A list that the player has never used is not stored yet, so first
/// stores the one that Rebuild() has made.
Task<> RecentCollectionsQueue::SyncUnsavedRecentCollectionsSettings() {
  if (!IsUnsaved()) {
    co_return;
  }
  const data::PlayerSave& saved = _playerStorage->PlayerSave();
  auto isMissing = [](const auto& savedIds) { return !savedIds || savedIds->empty(); };
  if (isMissing(saved.RecentSmiles)) {
    _playerStorage->Set(&data::PlayerSave::RecentSmiles, IdsOf(_smiles));
  }
  if (isMissing(saved.RecentPhrases)) {
    _playerStorage->Set(&data::PlayerSave::RecentPhrases, IdsOf(_phrases));
  }
  int sentChangeCount = _changeCount;
  bool isSaved = co_await _clientSettings->SaveSettings<data::RecentCollectionsSettings>();
  if (isSaved && sentChangeCount == _changeCount) {
    SetUnsaved(false);
  }
}

}  // namespace client
