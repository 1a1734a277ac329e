/*
 * Declares one row of the global chat, which shows the author with either a text or a smile.
 * Show() can be called again to redraw the row.
 */
#pragma once

#include "data/global_chat.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "social/chats/smile_collection_message.h"
#include "ui/states/states.h"

namespace client {

/// A message in the global chat.
class GlobalChatMessageComponent : public Component {
 public:
  GlobalChatMessageComponent();

  void Show(const data::GlobalChatClientMessage& message);

 private:
  void ShowCurrentProfileIfOwn();

  Inject<CollectionsService> _collections;
  Inject<PlayerProfileService> _profile;
  Child<States> _type{"type"};
  Child<States> _colour{"colour"};
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"player"};
  Child<Text> _text{"text"};
  Child<SmileCollectionMessage> _smile{"smile"};
  // Author of the shown message, kept so that profile updates can refresh the player's own rows.
  std::int64_t _playerId = 0;
};

}  // namespace client
