#include "collections_with_groups.h"

#include "collection_items_group_preview.h"
#include "runtime/ivip_status.h"

namespace client {

void CollectionsWithGroups::Show(const std::vector<CollectionsItemsGroup>& groups) {
  _groups->GetNode().DestroyChildren();
  CollectionItemsGroupPreview* selectedPreview = nullptr;
  CollectionItemsGroupPreview* firstAvailablePreview = nullptr;
  bool isVip = _vip && _vip->IsActive();
  for (const CollectionsItemsGroup& group : groups) {
    CollectionItemsGroupPreview& preview = AddPreview(group);
    bool isAvailable = isVip || group.Type == data::CollectionGroupType::Default;
    if (isAvailable && !firstAvailablePreview) {
      firstAvailablePreview = &preview;
    }
    if (group.Id == _selectedGroupId) {
      selectedPreview = &preview;
    }
  }
  if (_selectedGroupId.empty()) {
    _groupsScroll->JumpTo(0);
  }
  if (selectedPreview) {
    selectedPreview->Set(true);
  } else if (firstAvailablePreview) {
    firstAvailablePreview->Set(true);
  } else if (auto* firstPreview = _groups->GetNode().FindDescendant<CollectionItemsGroupPreview>()) {
    firstPreview->Set(true);
  }
}

CollectionItemsGroupPreview& CollectionsWithGroups::AddPreview(const CollectionsItemsGroup& group) {
  auto& preview = Make<CollectionItemsGroupPreview>(*_groups);
  preview.Init(group);
  _groups->Add(preview);
  preview.Changed.Add(this, [this, &preview](bool isOn) {
    if (isOn) {
      Select(preview.Group());
    }
  });
  return preview;
}

void CollectionsWithGroups::Select(const CollectionsItemsGroup& group) {
  _groupsTitle->SetText(group.NameKey);
  _look->ApplyItems(group.Type == data::CollectionGroupType::Vip ? "Vip" : "Default");
  _vipUpsell->ShowFor(group.Type);
  GroupSelected.Raise(group);
  if (_selectedGroupId != group.Id) {
    _selectedGroupId = group.Id;
    Items->JumpTo(0);
  }
}

}  // namespace client
