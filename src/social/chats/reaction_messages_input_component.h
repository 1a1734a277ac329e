/*
 * Lets the player send a smile to a chat by picking it from a panel. The owner allows this with
 * SetCanSend and can listen to Opened, while the picked item arrives through the IReactionPicker
 * overrides. The component must be placed below an ISendChatMessageHandler in the node tree,
 * because that is where it sends the smile.
 */
#pragma once

#include "engine/ui/list.h"
#include "players/collections/collections_service.h"
#include "players/collections/reaction_item.h"
#include "players/collections/recent_collections_queue.h"
#include "ui/widgets/toggle_groups.h"
#include "util/rate_limiter.h"

namespace client {

class IUIController;

/// A button that opens the emoji picker. The picker shows recent emoji, all emoji or one category.
class ReactionMessagesInputComponent : public Component, public IReactionPicker {
 public:
  ReactionMessagesInputComponent();

  // Raised once the panel has been filled. A tap that is refused because sending is not allowed
  // does not raise it.
  Event<> Opened;

  void SetCanSend(bool canSend) { _canSend = canSend; }

  // Turns false when closing starts, although the panel stays active until the animation has
  // ended.
  bool IsReactionsOpen() const { return _animator->IsOn("Open"); }
  void Hide();

  void OnDisable() override;

  void Pick(const std::shared_ptr<SmileCollectionItem>& smile) override;
  // This picker lists only smiles, so phrases are ignored.
  void Pick(const std::shared_ptr<PhraseCollectionItem>&) override {}

 private:
  void Open();
  Task<> HidePanel();
  void UpdateState();
  void ShowGroups();
  void ShowSmiles();
  CollectionsList<SmileCollectionItem>::Items Smiles() const;
  Task<> Send(std::shared_ptr<SmileCollectionItem> smile);

  Inject<CollectionsService> _collections;
  Inject<RecentCollectionsQueue> _recentItems;
  Inject<IUIController> _uiController;
  Child<Animator> _animator{"animator"};
  Child<Button> _smilesButton{"smiles"};
  Child<Button> _closeButton{"close"};
  Child<Button> _background{"background"};
  Child<Node> _panel{"panel"};
  Child<Node> _loader{"loader"};
  Child<Node> _content{"content"};
  Child<ToggleSwitcher> _toggleGroup{"toggleGroup"};
  Child<Toggle> _recentToggle{"recent"};
  Child<Toggle> _allToggle{"all"};
  Child<Node> _groups{"groups"};
  Child<List> _smilesList{"smilesList"};
  Setting<bool> _shouldShowError{"showsError", true};  // false in the global chat, which is not only for friends
  // The picker cannot be opened until SetCanSend(true) has been called.
  bool _canSend = false;
  RateLimiter _sendLimiter{Setting<float>("secondsBetweenMessages", 3)};
};

}  // namespace client
