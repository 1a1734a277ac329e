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

/// Raises an event for each message that the server sends to the player.
class SocialSocketActions : public Service {
 public:
  SocialSocketActions();

  Event<> Connected;
  Event<> Disconnected;
  Event<> Reconnected;

  /// Raised when server messages may have been missed, or when it is unknown whether a change has succeeded. Services
  /// that cache server data should then reload it.
  Event<> ResyncNeeded;

  /// Raises ResyncNeeded after a random delay. Call this if a message seems to be missing.
  Task<> ScheduleResync();

  Event<> ForceRefreshTokenReceived;
  Event<data::TechnicalWorksStatusData> TechnicalWorksUpdated;
  Event<std::int64_t> TableInviteRejected;  // passes the id of the player who rejected it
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
  /// Repeats the running queries whose URL contains `affectedPath`, because their responses may not contain this change
  /// yet. Only frequent messages need a path, so that they don't delay everything else.
  template <class... Payload>
  void InvalidateAndForward(const char* method, Event<Payload...>& event, const char* affectedPath = "") {
    _socket->On(method, this, [this, &event, affectedPath](const Payload&... payload) {
      _rest->InvalidateQueries(affectedPath);
      event.Raise(payload...);
    });
  }

 private:
  /// Use this for messages whose data is not part of any query's response.
  template <class... Payload>
  void Forward(const char* method, Event<Payload...>& event) {
    _socket->On(method, this, [&event](const Payload&... payload) { event.Raise(payload...); });
  }

  Inject<SocialSocketService> _socket;
  Inject<RestService> _rest;
  AtomicBool _isResyncScheduled;
};

/// Adds the event for table invitations, whose data depends on the game.
template <class Game>
class SocialSocketActionsOf : public SocialSocketActions {
 public:
  SocialSocketActionsOf() { InvalidateAndForward("Social_NewTableInvite", TableInviteReceived); }

  Event<data::TableInviteDataOf<Game>> TableInviteReceived;
};

}  // namespace client
