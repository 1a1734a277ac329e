/*
 * Fills the panel with emoji or phrases, depending on the open tab and the selected filter. A
 * filter that turns on stores itself for the current tab and refills the list; SelectFilter
 * refills it directly if the filter was on already. The stored filters are plain pointers, so they
 * are reset whenever the group toggles are rebuilt.
 */
#include "reactions_list.h"

#include "players/collections/collection_items_group_preview.h"
#include "players/collections/phrase_reaction_item.h"
#include "players/collections/smile_reaction_item.h"

namespace client {

using enum data::CollectionItemType;

ReactionsList::ReactionsList() {
  _collections->PlayerCollectionsUpdated.Add(this, &ReactionsList::UpdateState);
  _tabs->Changed.Add(this, [this](const std::string& tab) { Open(tab == "Smile" ? Smile : Phrase); });
  for (const Child<Button>* button : {&_background, &_closeButton, &_hideButton}) {
    (*button)->Clicked.Add(this, &ReactionsList::Hide);
  }
  FillListWhenSelected(*_recentToggle);
  FillListWhenSelected(*_allToggle);
  UpdateState();
}

void ReactionsList::UpdateState() {
  bool areCollectionsFetched = _collections->AreCollectionsFetched();
  _loader->SetActive(!areCollectionsFetched);
  _content->SetActive(areCollectionsFetched);
  ShowGroups();
  _scroll->JumpTo(0);
  SelectFilter(*_recentToggle);
}

void ReactionsList::ShowGroups() {
  _groups->DestroyChildren();
  _tabsSelectedToggles = {{Smile, &*_recentToggle}, {Phrase, &*_recentToggle}};  // a selected group no longer exists
  for (const CollectionsItemsGroup& group : _collections->Collections().Smiles.GroupsWithUnlockedItems()) {
    auto& preview = Make<CollectionItemsGroupPreview>(*_groups);
    preview.Init(group);
    _filters->Add(preview);
    FillListWhenSelected(preview);
  }
}

void ReactionsList::FillListWhenSelected(Toggle& filter) {
  filter.Changed.Add(this, [this, &filter](bool isOn) {
    // A filter that turns off is ignored, or it could replace the newly selected one in the map.
    if (isOn) {
      _tabsSelectedToggles[_itemsTab] = &filter;
      FillList();
    }
  });
}

/// Phrases have no groups. Players who have browsed the groups of emoji see all phrases, not only the recent ones.
void ReactionsList::Open(data::CollectionItemType tab) {
  // Has to be read before SelectFilter changes the toggles. If neither fixed filter is on, a group
  // is.
  bool isSmileGroupSelected = !_recentToggle->IsOn() && !_allToggle->IsOn();
  if (tab == Phrase && isSmileGroupSelected) {
    // Changes the entry for phrases alone. After group A is selected for emoji, opening phrases
    // selects all of them, and going back to emoji selects group A again.
    _tabsSelectedToggles[Phrase] = &*_allToggle;
  }
  // Must be set before SelectFilter, because the filter's handler and FillList both use it. With
  // the old tab, opening phrases would refill the emoji list.
  _itemsTab = tab;
  // A notification would call Open again through the handler of the tabs.
  _tabs->SetWithoutNotifying(tab == Smile ? "Smile" : "Phrase");
  _groups->SetActive(tab == Smile);
  _smilesList->SetActive(tab == Smile);
  _phrasesList->SetActive(tab == Phrase);
  SelectFilter(*_tabsSelectedToggles[tab]);
  _isOpen = true;
  _panel->SetActive(true);
  _animator->Set("Open", true);
}

Task<> ReactionsList::Hide() {
  // Cleared before the animation, so IsOpen is already false while the panel is still closing.
  _isOpen = false;
  co_await _animator->Set("Open", false);  // cancelled if the panel is opened again in the meantime
  _panel->SetActive(false);
}

/// Fills the list even if the filter is already selected, because the items may have changed.
void ReactionsList::SelectFilter(Toggle& filter) {
  if (filter.IsOn()) {
    FillList();
  } else {
    filter.Set(true);
  }
}

void ReactionsList::FillList() {
  if (_itemsTab == Smile) {
    _smilesList->Show<SmileReactionItem>(GetFilteredSmiles());
    _smilesList->JumpTo(0);
  } else {
    _phrasesList->Show<PhraseReactionItem>(_recentToggle->IsOn() ? _recentReactions->Phrases()
                                                                 : _collections->Collections().Phrases.Unlocked());
    _phrasesList->JumpTo(0);
  }
}

CollectionsList<SmileCollectionItem>::Items ReactionsList::GetFilteredSmiles() const {
  if (_recentToggle->IsOn()) {
    return _recentReactions->Smiles();
  }
  CollectionsList<SmileCollectionItem>::Items smiles = _collections->Collections().Smiles.Unlocked();
  if (!_allToggle->IsOn()) {  // then a group is selected
    // The group's handler stored its toggle here before it filled the list, so the entry for emoji
    // is the selected group.
    auto* group = dynamic_cast<const CollectionItemsGroupPreview*>(_tabsSelectedToggles.at(Smile));
    std::erase_if(smiles, [group](const auto& smile) { return smile->GroupId != group->Group().Id; });
  }
  return smiles;
}

}  // namespace client
