#include "global_chat_message_component.h"

#include "global_chat_service.h"
#include "players/collections/collections_service.h"
#include "services/player/player_profile_service.h"

namespace client {

GlobalChatMessageComponent::GlobalChatMessageComponent() {
  _profile->ProfileUpdated.Add(this, &GlobalChatMessageComponent::ShowCurrentProfileIfOwn);
}

/// If the local player wrote this message, shows their current name and avatar.
void GlobalChatMessageComponent::ShowCurrentProfileIfOwn() {
  if (_playerId == _profile->PlayerProfile().Id) {
    _playerInfo->SetPlayer(_profile->GetPlayerPublic());
  }
}

/// Shows an ellipsis for message types that this client does not support.
void GlobalChatMessageComponent::Show(const data::GlobalChatClientMessage& message) {
  _playerId = message.PlayerId;
  if (message.PlayerPublic) {
    _playerInfo->SetPlayer(*message.PlayerPublic);
  } else {
    _playerInfo->ClearPlayer();
  }
  ShowCurrentProfileIfOwn();
  _colour->ApplyItems(message.IsHidden ? "TextBanned" : "TextNormal");
  const auto* smile = FindPayload<data::GlobalChatMessageReactionPayload>(message);
  if (smile && _collections->Collections().Smiles.TryGet(smile->ItemId)) {
    _type->ApplyItems("Sticker");
    _smile->SetReaction(smile->ItemId, message.IsNewMessage);
    return;
  }
  _type->ApplyItems("Text");
  const auto* text = FindPayload<data::GlobalChatMessageTextPayload>(message);
  _text->SetText(text ? text->Text : "…");
}

}  // namespace client
