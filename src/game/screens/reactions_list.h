#pragma once

#include <map>

#include "engine/ui/list.h"
#include "players/collections/collections_service.h"
#include "players/collections/reaction_item.h"
#include "players/collections/recent_collections_queue.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// All smiles and phrases that the player has, in a panel that opens over the table: those of the last time, all, or a
/// group of smiles.
class ReactionsList : public Component {
 public:
  ReactionsList();

  void Open(data::CollectionItemType tab);
  Task<> Hide();
  bool IsOpen() const { return _isOpen; }

 private:
  /// The collections are others now.
  void UpdateState();

  void ShowGroups();
  void Add(Toggle& filter);
  void Select(Toggle& filter);
  void Fill();
  CollectionsList<SmileCollectionItem>::Items Smiles() const;

  Inject<CollectionsService> _collections;
  Inject<RecentCollectionsQueue> _recent;
  Child<Animator> _animator{"animator"};
  Child<Node> _panel{"panel"};
  Child<Button> _background{"background"};
  Child<Button> _close{"close"};
  Child<Button> _hide{"hide"};
  Child<ToggleGroup> _tabs{"tabs"};
  Child<Node> _loader{"loader"};
  Child<Node> _content{"content"};
  Child<Scroll> _scroll{"scroll"};
  Child<ToggleSwitcher> _filters{"filters"};
  Child<Toggle> _recentToggle{"recent"};
  Child<Toggle> _allToggle{"all"};
  Child<Node> _groups{"groups"};
  Child<List> _smilesList{"smilesList"};
  Child<List> _phrasesList{"phrasesList"};
  data::CollectionItemType _itemsTab = data::CollectionItemType::Smile;
  std::map<data::CollectionItemType, Toggle*> _tabsSelectedToggles;  // what was chosen last in each
  bool _isOpen = false;
};

}  // namespace client
