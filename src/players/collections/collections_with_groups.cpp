/*
 * Rebuilds the row of group toggles and announces the selected group, whose items the owner then
 * fills in. Selection runs through the toggles: Show turns one on, its Changed event calls Select,
 * and a tap takes the same path.
 */
#include "collections_with_groups.h"

#include "collection_items_group_preview.h"
#include "runtime/ivip_status.h"

namespace client {

void CollectionsWithGroups::Show(const std::vector<CollectionsItemsGroup>& groups) {
  _groupToggles->GetNode().DestroyChildren();
  std::vector<Toggle*> previews;
  for (const CollectionsItemsGroup& group : groups) {
    previews.push_back(&AddPreview(group));
  }
  // Must run before a preview is selected, because Select fills in the id. After a mere refresh
  // the id is set, so the row isn't scrolled back.
  if (_selectedGroupId.empty()) {
    _groupsScroll->JumpTo(0);
  }
  // ChooseGroup returns 0 for an empty list too, which would be out of range here.
  if (!previews.empty()) {
    Toggle& selectedPreview = *previews[ChooseGroup(groups)];
    selectedPreview.Set(true);
  }
}

/// Returns the index of the current group, or else of the first that the player can buy from.
std::size_t CollectionsWithGroups::ChooseGroup(const std::vector<CollectionsItemsGroup>& groups) const {
  bool isVip = _vip && _vip->IsActive();
  auto isAvailable = [isVip](const CollectionsItemsGroup& group) {
    return isVip || group.Type == data::CollectionGroupType::Default;
  };
  auto chosen = std::ranges::find(groups, _selectedGroupId, &CollectionsItemsGroup::Id);
  if (chosen == groups.end()) {
    chosen = std::ranges::find_if(groups, isAvailable);
  }
  // If a player without VIP sees only VIP groups, none is available and the first one is chosen.
  return chosen == groups.end() ? 0 : static_cast<std::size_t>(chosen - groups.begin());
}

CollectionItemsGroupPreview& CollectionsWithGroups::AddPreview(const CollectionsItemsGroup& group) {
  auto& preview = Make<CollectionItemsGroupPreview>(*_groupToggles);
  preview.Init(group);
  _groupToggles->Add(preview);
  preview.Changed.Add(this, [this, &preview](bool isOn) {
    if (isOn) {
      Select(preview.Group());
    }
  });
  return preview;
}

void CollectionsWithGroups::Select(const CollectionsItemsGroup& group) {
  _groupsTitle->SetText(group.NameKey);
  _titleLook->ApplyItems(group.Type == data::CollectionGroupType::Vip ? "Vip" : "Default");
  _vipUpsell->ShowFor(group.Type);
  // Raised before the jump, so that handlers can fill the list first. When a reload selects the
  // same group again, its items are shown anew but the scroll position is left alone.
  GroupSelected.Raise(group);
  if (_selectedGroupId != group.Id) {
    _selectedGroupId = group.Id;
    Items->JumpTo(0);
  }
}

}  // namespace client
