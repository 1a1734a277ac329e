#pragma once

#include <map>

#include "engine/ui/list.h"
#include "players/collections/collections_service.h"
#include "players/collections/reaction_item.h"
#include "players/collections/recent_collections_queue.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// A panel in front of the table with the player's emoji and phrases. Shows recent ones, all of them, or one group of
/// emoji.
class ReactionsList : public Component {
 public:
  ReactionsList();

  void Open(data::CollectionItemType tab);
  Task<> Hide();
  bool IsOpen() const { return _isOpen; }

 private:
  /// Resets the panel when the collections change.
  void UpdateState();

  void ShowGroups();
  void FillListWhenSelected(Toggle& filter);
  void SelectFilter(Toggle& filter);
  void FillList();
  CollectionsList<SmileCollectionItem>::Items GetFilteredSmiles() const;

  Inject<CollectionsService> _collections;
  Inject<RecentCollectionsQueue> _recentReactions;
  Child<Animator> _animator{"animator"};
  Child<Node> _panel{"panel"};
  Child<Button> _background{"background"};
  Child<Button> _closeButton{"close"};
  Child<Button> _hideButton{"hide"};
  Child<ToggleGroup> _tabs{"tabs"};
  Child<Node> _loader{"loader"};
  Child<Node> _content{"content"};
  Child<ScrollView> _scroll{"scroll"};
  Child<ToggleSwitcher> _filters{"filters"};
  Child<Toggle> _recentToggle{"recent"};
  Child<Toggle> _allToggle{"all"};
  Child<Node> _groups{"groups"};
  Child<List> _smilesList{"smilesList"};
  Child<List> _phrasesList{"phrasesList"};
  data::CollectionItemType _itemsTab = data::CollectionItemType::Smile;
  std::map<data::CollectionItemType, Toggle*> _tabsSelectedToggles;  // the last selected filter of each tab
  bool _isOpen = false;
};

}  // namespace client
