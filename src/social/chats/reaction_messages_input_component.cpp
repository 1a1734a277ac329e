/*
 * Runs the emoji picker: opens it, fills it from the player's collections and sends the picked
 * smile through the ancestor chat. The animator's "Open" flag is the shared state, which the other
 * methods check through IsReactionsOpen(). The toggles decide what is listed: ShowGroups builds
 * one for each category with unlocked smiles, and Smiles() reads back which one is on. Changes to
 * the collections pass through UpdateState, which refreshes the categories and the list together.
 */
#include "reaction_messages_input_component.h"

#include "data/chats.h"
#include "players/collections/collection_items_group_preview.h"
#include "players/collections/smile_reaction_item.h"
#include "runtime/iui_controller.h"
#include "send_chat_message_handler.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

ReactionMessagesInputComponent::ReactionMessagesInputComponent() {
  _smilesButton->Clicked.Add(this, &ReactionMessagesInputComponent::Open);
  _closeButton->Clicked.Add(this, &ReactionMessagesInputComponent::Hide);
  _background->Clicked.Add(this, &ReactionMessagesInputComponent::Hide);
  _collections->PlayerCollectionsUpdated.Add(this, &ReactionMessagesInputComponent::UpdateState);
  for (Toggle* toggle : {&*_recentToggle, &*_allToggle}) {
    _toggleGroup->Add(*toggle);
    toggle->Changed.Add(this, &ReactionMessagesInputComponent::ShowSmiles);
  }
  _recentToggle->SetWithoutNotifying(true);
  _panel->SetActive(false);
}

void ReactionMessagesInputComponent::Open() {
  if (!_canSend) {
    if (_shouldShowError) {
      _uiController->EnqueueResultPopup({.Key = ResultKeys::CommunicationAllowedOnlyForFriends});
    }
    return;
  }
  _panel->SetActive(true);
  _background->SetActive(true);
  // Must be set before UpdateState, which does nothing while the picker counts as closed.
  _animator->Set("Open", true);
  UpdateState();
  Opened.Raise();
}

void ReactionMessagesInputComponent::Hide() {
  if (IsReactionsOpen()) {
    _background->SetActive(false);
    Start(HidePanel());
  }
}

Task<> ReactionMessagesInputComponent::HidePanel() {
  co_await _animator->Set("Open", false);
  _panel->SetActive(IsReactionsOpen());  // the player may have opened it again
}

/// Closes the emoji picker, and switches it back to the recent emoji.
void ReactionMessagesInputComponent::OnDisable() {
  // Hiding comes first, so that the toggle's change below does not make ShowSmiles fill a list
  // that is closing.
  Hide();
  _recentToggle->Set(true);
}

void ReactionMessagesInputComponent::UpdateState() {
  // Nothing is lost by skipping this, because Open calls UpdateState again.
  if (!IsReactionsOpen()) {
    return;
  }
  bool areCollectionsFetched = _collections->AreCollectionsFetched();
  _content->SetActive(areCollectionsFetched);
  _loader->SetActive(!areCollectionsFetched);
  // Comes before ShowSmiles, because rebuilding the groups can change the selection that decides
  // which smiles are listed.
  ShowGroups();
  ShowSmiles();
}

void ReactionMessagesInputComponent::ShowGroups() {
  std::vector<CollectionsItemsGroup> groups = _collections->Collections().Smiles.GroupsWithUnlockedItems();
  auto showsGroup = [](const Node* tile, const CollectionsItemsGroup& group) {
    return tile->Find<CollectionItemsGroupPreview>()->Group().Id == group.Id;
  };
  // True only if the tiles match the groups one by one, in the same order and number. Skipping the
  // rebuild then keeps the category that the player has selected.
  bool areGroupsShown = std::ranges::equal(_groups->Children(), groups, showsGroup);
  if (areGroupsShown) {
    return;
  }
  _recentToggle->Set(true);  // the selected group may no longer exist
  _groups->DestroyChildren();
  for (const CollectionsItemsGroup& group : groups) {
    auto& tile = Make<CollectionItemsGroupPreview>(*_groups);
    tile.Init(group);
    _toggleGroup->Add(tile);  // first, so that it deselects the other tiles before ShowSmiles runs
    tile.Changed.Add(this, &ReactionMessagesInputComponent::ShowSmiles);
  }
}

void ReactionMessagesInputComponent::ShowSmiles() {
  if (IsReactionsOpen()) {
    _smilesList->Show<SmileReactionItem>(Smiles());
    // The old scroll position belonged to the previous selection.
    _smilesList->JumpTo(0);
  }
}

CollectionsList<SmileCollectionItem>::Items ReactionMessagesInputComponent::Smiles() const {
  if (_recentToggle->IsOn()) {
    return _recentItems->Smiles();
  }
  auto smiles = _collections->Collections().Smiles.Unlocked();
  // With the "all" toggle on, no group tile is on, so nothing is erased and all unlocked smiles
  // are returned.
  for (const Node* node : _groups->Children()) {
    const auto* group = node->Find<CollectionItemsGroupPreview>();
    bool isSelectedGroup = group->IsOn();
    if (isSelectedGroup) {
      std::erase_if(smiles, [&](const auto& smile) { return smile->GroupId != group->Group().Id; });
    }
  }
  return smiles;
}

/// Ignores taps while the panel is closing, such as the second tap of a double tap.
void ReactionMessagesInputComponent::Pick(const std::shared_ptr<SmileCollectionItem>& smile) {
  if (IsReactionsOpen() && _sendLimiter.CanPerformAction()) {
    // Closes the picker without waiting for the result, which also blocks further picks while the
    // message is on its way.
    Hide();
    Start(Send(smile));
  }
}

// Takes the pointer by value, because the reference passed to Pick may no longer be valid when the
// coroutine resumes.
Task<> ReactionMessagesInputComponent::Send(std::shared_ptr<SmileCollectionItem> smile) {
  auto* chat = GetNode().FindAncestor<ISendChatMessageHandler>();
  // A reaction that fails neither enters the recent smiles nor captures the limiter.
  if (co_await chat->Send(data::ChatMessageType::Reaction, smile->Id)) {
    _recentItems->PushSmile(smile);
    _sendLimiter.ForceCapturePerformAction();
  }
}

}  // namespace client
