#pragma once

#include "data/chats.h"
#include "data/friends.h"
#include "data/games.h"
#include "data/gifts.h"
#include "data/global_chat.h"
#include "data/grand_tournament.h"
#include "data/leagues.h"
#include "data/mails.h"
#include "data/resources.h"
#include "data/sign_in.h"
#include "data/table_invites.h"
#include "data/technical_works.h"
#include "data/tournaments.h"
#include "net/rest/rest_service.h"
#include "social_socket_service.h"

namespace client {

/// Tells what the server has to say to the player.
class SocialSocketActions : public Service {
 public:
  SocialSocketActions();

  Event<> Connected;
  Event<> Disconnected;
  Event<> Reconnected;

  /// The server may have told something that has not come here, or nobody knows what has become of a change. Whoever
  /// keeps what the server tells asks for it anew.
  Event<> NewsMissed;

  /// Raises that, after a while. Whoever notices that something has not been told calls it.
  Task<> TellOfMissedNews();

  Event<> ForceRefreshTokenReceived;
  Event<data::TechnicalWorksStatusData> TechnicalWorksUpdated;
  Event<std::int64_t> TableInviteRejected;  // by this player
  Event<std::int64_t> TableInviteOutdated;
  Event<data::ChatPreviewSchema> ChatMessageReceived;
  Event<data::FriendshipData> FriendshipProposed;
  Event<data::FriendshipAbortedData> FriendshipAborted;
  Event<data::FriendshipData> FriendshipAccepted;
  Event<data::FriendshipData> FriendshipRejected;
  Event<data::FriendshipRequestCancelledData> FriendshipRequestCancelled;
  Event<data::ResourceUpdateMessage> PlayerResourcesUpdated;
  Event<data::Mail> MailReceived;
  Event<data::NewLeagueScoreMessage> LeagueScoreChanged;
  Event<data::BreakthroughMessage> BreakthroughReceived;
  Event<data::OpponentBreakthroughMessage> OpponentBreakthroughReceived;
  Event<> SeasonStarted;
  Event<data::TournamentSeriesCompletedData> TournamentSeriesCompleted;
  Event<data::TrophyUnlockedMessage> TournamentTrophyUnlocked;
  Event<> GrandTournamentSeasonRotated;
  Event<data::GrandTournamentPointsUpdatedMessage> GrandTournamentPointsUpdated;
  Event<data::ProfileStatusAddedMessage> ProfileStatusAdded;
  Event<data::GlobalChatFullState> GlobalChatFullState;
  Event<data::GlobalChatClientMessage> GlobalChatNewMessage;
  Event<data::GlobalChatUpdatedClientMessage> GlobalChatMessageUpdated;
  Event<data::PlayerBannedNotification> GlobalChatPlayerBanned;
  Event<> GlobalChatPlayerUnbanned;
  Event<data::GiftedGift> NewGift;
  Event<> VipUpdated;

 protected:
  template <class... Payload>
  void Forward(const char* method, Event<Payload...>& event) {
    _socket->On(method, this, [this, &event](const Payload&... payload) {
      _rest->CountChange();
      event.Raise(payload...);
    });
  }

 private:
  /// Forwards what nobody asks for in any other way: it makes no answer of the server too old.
  template <class... Payload>
  void ForwardTalk(const char* method, Event<Payload...>& event) {
    _socket->On(method, this, [&event](const Payload&... payload) { event.Raise(payload...); });
  }

  Inject<SocialSocketService> _socket;
  Inject<RestService> _rest;
  AtomicBool _willTell;
};

/// Tells also of invitations to the tables of a game.
template <class Game>
class SocialSocketActionsOf : public SocialSocketActions {
 public:
  SocialSocketActionsOf() { Forward("Social_NewTableInvite", TableInviteReceived); }

  Event<data::TableInviteDataOf<Game>> TableInviteReceived;
};

}  // namespace client
