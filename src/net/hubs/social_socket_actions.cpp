#include "social_socket_actions.h"

#include "util/task_helper.h"

namespace client {

SocialSocketActions::SocialSocketActions() {
  _socket->SocketConnected.Add(this, [this] { Connected.Raise(); });
  _socket->SocketClosed.Add(this, [this] { Disconnected.Raise(); });
  _socket->SocketReconnected.Add(this, [this] { Reconnected.Raise(); });
  for (Event<>* event : {&Connected, &Reconnected, &_rest->ChangeLost}) {
    event->Add(this, &SocialSocketActions::TellOfMissedNews);
  }

  Forward("Social_ForceRefreshToken", ForceRefreshTokenReceived);
  Forward("TechnicalWorksUpdated", TechnicalWorksUpdated);
  Forward("Social_TableInviteRejected", TableInviteRejected);
  Forward("Social_TableInviteOutdated", TableInviteOutdated);
  Forward("Social_NewChatMessage", ChatMessageReceived);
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
  ForwardTalk("GlobalChat_FullState", GlobalChatFullState);
  ForwardTalk("GlobalChat_NewMessage", GlobalChatNewMessage);
  ForwardTalk("GlobalChat_MessageUpdated", GlobalChatMessageUpdated);
  ForwardTalk("GlobalChat_PlayerBanned", GlobalChatPlayerBanned);
  ForwardTalk("GlobalChat_PlayerUnbanned", GlobalChatPlayerUnbanned);
  Forward("Gifts_NewGift", NewGift);
  Forward("Vip_Updated", VipUpdated);
}

/// Once for all that happens during the wait.
Task<> SocialSocketActions::TellOfMissedNews() {
  if (_willTell.Claim()) {
    co_await DelayAfterReconnect();
    _willTell.Release();
    _rest->CountChange();  // so that no answer of before has the last word
    NewsMissed.Raise();
  }
}

}  // namespace client
