/*
 * Runs the shop tabs for emojis, hats and phrases. A tab with groups hands them to
 * CollectionsWithGroups, which makes a toggle for each and turns one on. That toggle leads to
 * Select(), whose GroupSelected event makes the tab list the items of the group. The phrases tab
 * fills its list directly.
 */
#include "collections_tabs.h"

#include "runtime/ivip_status.h"
#include "services/configs/configs_keeper.h"

namespace client {

CollectionsTabBase::CollectionsTabBase() {
  _collections->PlayerCollectionsUpdated.Add(this, [this] {
    // A hidden tab can skip this, because OnEnable() refreshes it when it is shown.
    if (GetNode().IsShown()) {
      Refresh();
    }
  });
}

void FreeWithVip::OnCreate() {
  GetNode().Find<Button>()->Clicked.Add(this, [this] {
    if (_vip) {
      _vip->OpenManualVipOffer();
    }
  });
}

void FreeWithVip::ShowFor(data::CollectionGroupType group) {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  SetActive(_vip && features && features->StableFeatures.VipEnabled && group == data::CollectionGroupType::Default);
}

void CollectionsWithGroups::Show(const std::vector<CollectionsItemsGroup>& groups) {
  _groups->GetNode().DestroyChildren();
  CollectionItemsGroupPreview* first = nullptr;
  bool isVip = _vip && _vip->IsActive();
  for (const CollectionsItemsGroup& group : groups) {
    auto& preview = Make<CollectionItemsGroupPreview>(*_groups);
    preview.Init(group);
    _groups->Add(preview);
    preview.Changed.Add(this, [this, &preview](bool isOn) {
      if (isOn) {
        Select(preview.Group());
      }
    });
    bool canBeFirst = isVip || group.Type == data::CollectionGroupType::Default;
    // Keeps the first match. For the groups Vip, Default, Default, a player without VIP gets the
    // second and a VIP the first.
    first = !first && canBeFirst ? &preview : first;
  }
  _groupsScroll->JumpTo(0);
  if (first) {
    first->Set(true);
  } else if (auto* any = _groups->GetNode().FindBelow<CollectionItemsGroupPreview>()) {
    // Reached when no group suits the player, for example only VIP groups without an active VIP
    // status. With no groups at all, nothing is selected.
    any->Set(true);
  }
}

void CollectionsWithGroups::Select(const CollectionsItemsGroup& group) {
  _groupsTitle->SetText(group.NameKey);
  _look->ApplyItems(group.Type == data::CollectionGroupType::Vip ? "Vip" : "Default");
  _vipStatus->ShowFor(group.Type);
  GroupSelected.Raise(group);
}

void PhrasesCollectionsTab::Refresh() {
  _vipStatus->ShowFor(data::CollectionGroupType::Default);
  _items->Show<PhraseShopItem>(SortedByPrice(_collections->Collections().Phrases.VisibleInShop()));
  _items->JumpTo(0);
}

}  // namespace client
