#include "social_socket_actions.h"

namespace client {

SocialSocketActions::SocialSocketActions() {
  _socket->SocketConnected.Add(this, [this] { Connected.Raise(); });
  _socket->SocketClosed.Add(this, [this] { Disconnected.Raise(); });
  _socket->SocketReconnected.Add(this, [this] { Reconnected.Raise(); });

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
  Forward("GlobalChat_FullState", GlobalChatFullState);
  Forward("GlobalChat_NewMessage", GlobalChatNewMessage);
  Forward("GlobalChat_MessageUpdated", GlobalChatMessageUpdated);
  Forward("GlobalChat_PlayerBanned", GlobalChatPlayerBanned);
  Forward("GlobalChat_PlayerUnbanned", GlobalChatPlayerUnbanned);
  Forward("Gifts_NewGift", NewGift);
  Forward("Vip_Updated", VipUpdated);
}

}  // namespace client
