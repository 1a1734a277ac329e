/*
 * Turns each message from the social hub into a typed event, and asks services to reload when
 * messages may have been missed. The constructor registers all handlers, after which control only
 * arrives from the socket or from RestService. A message normally passes through
 * InvalidateAndForward, while a new connection or a change of unknown outcome leads to
 * ScheduleResync, which ends in ResyncNeeded.
 */
#include "social_socket_actions.h"

#include "util/task_helper.h"

namespace client {

SocialSocketActions::SocialSocketActions() {
  _socket->SocketConnected.Add(this, [this] { Connected.Raise(); });
  _socket->SocketClosed.Add(this, [this] { Disconnected.Raise(); });
  _socket->SocketReconnected.Add(this, [this] { Reconnected.Raise(); });
  // Connected, too, because data may have changed between its loading and the first connection.
  for (Event<>* event : {&Connected, &Reconnected, &_rest->ChangeOutcomeUnknown}) {
    event->Add(this, &SocialSocketActions::ScheduleResync);
  }

  // The payload types come from the event's declaration, so changing that declaration also changes
  // the arguments the handler expects. Queries are invalidated before the event is raised, so a
  // query that a subscriber starts in response is not itself invalidated.
  InvalidateAndForward("Social_ForceRefreshToken", ForceRefreshTokenReceived);
  InvalidateAndForward("TechnicalWorksUpdated", TechnicalWorksUpdated);
  InvalidateAndForward("Social_TableInviteRejected", TableInviteRejected);
  InvalidateAndForward("Social_TableInviteOutdated", TableInviteOutdated);
  InvalidateAndForward("Social_NewChatMessage", ChatMessageReceived, /*affectedPath=*/"/chats/");
  InvalidateAndForward("Social_FriendshipProposed", FriendshipProposed);
  InvalidateAndForward("Social_FriendshipAborted", FriendshipAborted);
  InvalidateAndForward("Social_FriendshipAccepted", FriendshipAccepted);
  InvalidateAndForward("Social_FriendshipRejected", FriendshipRejected);
  InvalidateAndForward("Social_FriendshipRequestCanceled", FriendshipRequestCancelled);
  InvalidateAndForward("Player_Wallet_Update", PlayerResourcesUpdated);
  InvalidateAndForward("Social_NewMail", MailReceived);
  InvalidateAndForward("League_NewScore", LeagueScoreChanged);
  InvalidateAndForward("League_Breakthrough", BreakthroughReceived);
  InvalidateAndForward("League_OpponentBreakthrough", OpponentBreakthroughReceived);
  InvalidateAndForward("League_SeasonStarted", SeasonStarted);
  InvalidateAndForward("Tournament_SeriesCompleted", TournamentSeriesCompleted);
  InvalidateAndForward("Tournament_TrophyUnlocked", TournamentTrophyUnlocked);
  InvalidateAndForward("GrandTournament_SeasonRotated", GrandTournamentSeasonRotated);
  InvalidateAndForward("GrandTournament_PointsUpdated", GrandTournamentPointsUpdated);
  InvalidateAndForward("Player_ProfileStatusAdded", ProfileStatusAdded);
  // No query returns the global chat, so these messages invalidate nothing.
  Forward("GlobalChat_FullState", GlobalChatFullState);
  Forward("GlobalChat_NewMessage", GlobalChatNewMessage);
  Forward("GlobalChat_MessageUpdated", GlobalChatMessageUpdated);
  Forward("GlobalChat_PlayerBanned", GlobalChatPlayerBanned);
  Forward("GlobalChat_PlayerUnbanned", GlobalChatPlayerUnbanned);
  InvalidateAndForward("Gifts_NewGift", NewGift);
  InvalidateAndForward("Vip_Updated", VipUpdated);
}

/// The random delay spreads out the requests of all clients after an outage. Does nothing if a resync is already
/// scheduled.
Task<> SocialSocketActions::ScheduleResync() {
  constexpr float MinSeconds = 1;
  constexpr float MaxSeconds = 5;
  // Several triggers share one resync. For example, if Connected picks a delay of 3 seconds and
  // Reconnected follows after 2, the second call returns at once and ResyncNeeded is raised once,
  // at 3 seconds.
  if (_isResyncScheduled.Claim()) {
    co_await RandomSafeDelay(MinSeconds, MaxSeconds);
    // Released before the event is raised, so that a trigger arriving while subscribers reload
    // schedules another resync instead of being dropped.
    _isResyncScheduled.Release();
    _rest->InvalidateQueries();  // so that outdated responses are ignored
    ResyncNeeded.Raise();
  }
}

}  // namespace client
