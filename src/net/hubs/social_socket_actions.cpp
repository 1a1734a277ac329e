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

  Forward("Social_ForceRefreshToken", ForceRefreshTokenReceived);
  Forward("TechnicalWorksUpdated", TechnicalWorksUpdated);
  Forward("Social_TableInviteRejected", TableInviteRejected);
  Forward("Social_TableInviteOutdated", TableInviteOutdated);
  Forward("Social_NewChatMessage", ChatMessageReceived, "/chats/");
  Forward("Social_FriendshipProposed", FriendshipProposed);
  Forward("Social_FriendshipAborted", FriendshipAborted);
  Forward("Social_FriendshipAccepted", FriendshipAccepted);
  Forward("Social_FriendshipRejected", FriendshipRejected);
  Forward("Social_FriendshipRequestCanceled", FriendshipRequestCancelled);
  Forward("Player_Wallet_Update", PlayerResourcesUpdated);
  Forward("Social_NewMail", MailReceived);
  Forward("League_NewScore", LeagueScoreChanged);
  Forward("League_Breakthrough", BreakthroughReceived);
  Forward("League_OpponentBreakthrough", OpponentBreakthroughReceived);
  Forward("League_SeasonStarted", SeasonStarted);
  Forward("Tournament_SeriesCompleted", TournamentSeriesCompleted);
  Forward("Tournament_TrophyUnlocked", TournamentTrophyUnlocked);
  Forward("GrandTournament_SeasonRotated", GrandTournamentSeasonRotated);
  Forward("GrandTournament_PointsUpdated", GrandTournamentPointsUpdated);
  Forward("Player_ProfileStatusAdded", ProfileStatusAdded);
  ForwardWithoutInvalidation("GlobalChat_FullState", GlobalChatFullState);
  ForwardWithoutInvalidation("GlobalChat_NewMessage", GlobalChatNewMessage);
  ForwardWithoutInvalidation("GlobalChat_MessageUpdated", GlobalChatMessageUpdated);
  ForwardWithoutInvalidation("GlobalChat_PlayerBanned", GlobalChatPlayerBanned);
  ForwardWithoutInvalidation("GlobalChat_PlayerUnbanned", GlobalChatPlayerUnbanned);
  Forward("Gifts_NewGift", NewGift);
  Forward("Vip_Updated", VipUpdated);
}

/// The random delay spreads out the requests of all clients after an outage. Does nothing if a resync is already
/// scheduled.
Task<> SocialSocketActions::ScheduleResync() {
  constexpr float MinSeconds = 1;
  constexpr float MaxSeconds = 5;
  if (_isResyncScheduled.Claim()) {
    co_await RandomSafeDelay(MinSeconds, MaxSeconds);
    _isResyncScheduled.Release();
    _rest->InvalidateQueries();  // so that outdated responses are ignored
    ResyncNeeded.Raise();
  }
}

}  // namespace client
