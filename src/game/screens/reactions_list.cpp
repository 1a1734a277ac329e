#include "reactions_list.h"

#include "players/collections/collection_items_group_preview.h"
#include "players/collections/phrase_reaction_item.h"
#include "players/collections/smile_reaction_item.h"

namespace client {

using enum data::CollectionItemType;

ReactionsList::ReactionsList() {
  _collections->PlayerCollectionsUpdated.Add(this, &ReactionsList::UpdateState);
  _tabs->Changed.Add(this, [this](const std::string& tab) { Open(tab == "Smile" ? Smile : Phrase); });
  for (const Child<Button>* button : {&_background, &_close, &_hide}) {
    (*button)->Clicked.Add(this, &ReactionsList::Hide);
  }
  Add(*_recentToggle);
  Add(*_allToggle);
  UpdateState();
}

void ReactionsList::UpdateState() {
  bool areFetched = _collections->AreCollectionsFetched();
  _loader->SetActive(!areFetched);
  _content->SetActive(areFetched);
  ShowGroups();
  _tabsSelectedToggles = {{Smile, &*_recentToggle}, {Phrase, &*_recentToggle}};
  _scroll->JumpTo(0);
  Select(*_recentToggle);
}

void ReactionsList::ShowGroups() {
  _groups->DestroyChildren();
  for (const CollectionsItemsGroup& group : _collections->Collections().Smiles.GroupsWithUnlockedItems()) {
    auto& preview = Make<CollectionItemsGroupPreview>(*_groups);
    preview.Init(group);
    _filters->Add(preview);
    Add(preview);
  }
}

void ReactionsList::Add(Toggle& filter) {
  filter.Changed.Add(this, [this, &filter](bool isOn) {
    if (isOn) {
      _tabsSelectedToggles[_itemsTab] = &filter;
      Fill();
    }
  });
}

/// Phrases have no groups: who comes from one of smiles finds all of them.
void ReactionsList::Open(data::CollectionItemType tab) {
  if (tab == Phrase && !_recentToggle->IsOn() && !_allToggle->IsOn()) {
    _tabsSelectedToggles[Phrase] = &*_allToggle;
  }
  _itemsTab = tab;
  _tabs->SetQuietly(tab == Smile ? "Smile" : "Phrase");
  _groups->SetActive(tab == Smile);
  _smilesList->SetActive(tab == Smile);
  _phrasesList->SetActive(tab == Phrase);
  Select(*_tabsSelectedToggles[tab]);
  _isOpen = true;
  _panel->SetActive(true);
  _animator->Set("Open", true);
}

Task<> ReactionsList::Hide() {
  _isOpen = false;
  co_await _animator->Set("Open", false);
  _panel->SetActive(false);
}

/// Fills the list in any case, as there may be others by now.
void ReactionsList::Select(Toggle& filter) {
  if (filter.IsOn()) {
    Fill();
  } else {
    filter.Set(true);
  }
}

void ReactionsList::Fill() {
  if (_itemsTab == Smile) {
    _smilesList->Show<SmileReactionItem>(Smiles());
    _smilesList->JumpTo(0);
  } else {
    _phrasesList->Show<PhraseReactionItem>(_recentToggle->IsOn() ? _recent->Phrases()
                                                                 : _collections->Collections().Phrases.Unlocked());
    _phrasesList->JumpTo(0);
  }
}

CollectionsList<SmileCollectionItem>::Items ReactionsList::Smiles() const {
  if (_recentToggle->IsOn()) {
    return _recent->Smiles();
  }
  CollectionsList<SmileCollectionItem>::Items smiles = _collections->Collections().Smiles.Unlocked();
  if (!_allToggle->IsOn()) {
    auto* group = dynamic_cast<const CollectionItemsGroupPreview*>(_tabsSelectedToggles.at(Smile));
    std::erase_if(smiles, [group](const auto& smile) { return smile->GroupId != group->Group().Id; });
  }
  return smiles;
}

}  // namespace client
