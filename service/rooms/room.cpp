/*
 * Manages who sits at a table: seats, invitations, ownership, reactions and connections. The
 * methods check everything they can before they change anything, and then send the new state with
 * BroadcastUpdate. While there is a match, players who leave stay in the list and are only marked,
 * so their seats remain taken. Reservations and deadlines are measured on the room's own clock,
 * _time, and not on that of the system.
 */
#include "room.h"

#include <algorithm>

#include "invite_rules.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr double InviteReservationSeconds = 90;  // for the seat of an invited player
constexpr double FriendReservationSeconds = 20;  // for all free seats while a player selects friends to invite
constexpr double TurnGraceSeconds = 1;           // extra time for moves that the network delays

}  // namespace

// Members are initialized in the order of their declaration, so _bet has to stay declared before
// _initialBet, which copies it.
Room::Room(const Context& context, const data::RoomSettings& settings, int seatCount, std::int64_t owner)
    : _service(context.service),
      _hub(context.hub),
      _seatCount(seatCount),
      _bet(settings.Bet),
      _isPrivate(settings.IsPrivate),
      _owner(owner),
      _config(context.config),
      _initialBet(_bet) {}

// Players who have left count as absent here, although they still occupy a seat. The pointer is
// valid only until _players changes.
const RoomPlayer* Room::Find(std::int64_t player) const {
  auto found = std::ranges::find_if(
      _players, [&](const RoomPlayer& roomPlayer) { return roomPlayer.Id() == player && !roomPlayer.hasLeft; });
  return found == _players.end() ? nullptr : &*found;
}

RoomPlayer& Room::Get(std::int64_t player) {
  const RoomPlayer* roomPlayer = Find(player);
  if (!roomPlayer) {
    throw ApiError(Keys::PlayerNotInThisRoom);
  }
  return const_cast<RoomPlayer&>(*roomPlayer);
}

data::RoomConnectionData Room::Connection() const {
  return {.RoomId = id, .ServerUrl = _service.url, .SocketUrl = _service.url + _hub.path, .RoomType = Type()};
}

bool Room::HasHumans() const {
  return std::ranges::any_of(_players,
                             [](const RoomPlayer& roomPlayer) { return !roomPlayer.isBot && !roomPlayer.hasLeft; });
}

bool Room::HasPlayingHumans() const {
  return std::ranges::any_of(
      _players, [this](const RoomPlayer& roomPlayer) { return !roomPlayer.isBot && IsPlaying(roomPlayer); });
}

void Room::SitDown(std::int64_t player) {
  if (Find(player)) {
    throw ApiError(Keys::PlayerAlreadyInThisRoom);
  }
  if (IsFull()) {
    throw ApiError(Keys::RoomIsFilled);
  }
  if (_service.accounts.CountChips(player) < EntryFee()) {
    throw ApiError(Keys::PlayerNotEnoughChips);
  }
  // This and ChooseSeat look up who sent the invitation, so it may be erased only after both.
  if (IsInvited(player)) {
    MoveBotFromFriendSeat(player);
  }
  int seat = ChooseSeat(player);
  // Inserting at the lower bound keeps the list sorted by seat.
  _players.insert(std::ranges::lower_bound(_players, seat, {}, &RoomPlayer::seat),
                  RoomPlayer{.publicInfo = _service.accounts.GetPublicInfo(player),
                             .seat = seat,
                             .isBot = Accounts::IsBot(player),
                             .isConnected = Accounts::IsBot(player),
                             .lastSeenTime = _time});
  _hasHadHumans = _hasHadHumans || !Accounts::IsBot(player);
  _invites.erase(player);
  _service.invites.Accept(id, player);
  if (IsFull()) {
    EndInvites();
  }
  BroadcastUpdate();
}

/// If a bot has the seat opposite the friend who has invited the player, lets the bot take another one.
void Room::MoveBotFromFriendSeat(std::int64_t player) {
  // An empty friend seat equals no seat number, so nothing is found and no bot moves.
  auto occupant = std::ranges::find(_players, FindFriendSeat(player), &RoomPlayer::seat);
  if (occupant != _players.end() && occupant->isBot) {
    // The bot still occupies its old seat while the new one is chosen, so it can't be given the
    // same one again.
    ChangeSeat(occupant->Id(), ChooseSeat(occupant->Id()));
  }
}

/// Returns a free seat. Invited players get the one opposite their friend if possible, and all others get a seat that
/// is meant for a friend only if no other is free.
int Room::ChooseSeat(std::int64_t player) const {
  auto isFree = [this](int seat) { return std::ranges::find(_players, seat, &RoomPlayer::seat) == _players.end(); };
  std::optional<int> friendSeat = FindFriendSeat(player);
  if (IsInvited(player) && friendSeat && isFree(*friendSeat)) {
    return *friendSeat;
  }
  for (int seat = 0; seat < _seatCount; ++seat) {
    if (seat != friendSeat && isFree(seat)) {
      return seat;
    }
  }
  // Needs at least one free seat, which SitDown has checked. If the loop has found none, the
  // friend seat is the only one left.
  return friendSeat.value();
}

/// In team games, returns the seat opposite the player who has invited this one. If nobody has, returns the seat
/// opposite the first human, whose friends may still come.
std::optional<int> Room::FindFriendSeat(std::int64_t player) const {
  if (!IsTeamGame()) {
    return {};
  }
  auto isHost = [&](const RoomPlayer& other) {
    // If the player who sent the invitation is no longer in the list, there is no host and thus no
    // friend seat.
    return IsInvited(player) ? other.Id() == _invites.at(player).from : !other.isBot;
  };
  auto host = std::ranges::find_if(_players, isHost);
  bool hasHost = host != _players.end();
  // With 4 seats, a host on seat 3 gives (3 + 2) % 4 = 1.
  return hasHost ? std::optional((host->seat + _seatCount / 2) % _seatCount) : std::nullopt;
}

void Room::Invite(std::int64_t from, std::int64_t to) {
  RequireRoomPlayer(from);
  _service.accounts.RequirePlayer(to);
  if (Find(to)) {
    throw ApiError(Keys::TableInvitePlayerAlreadyInRoom);
  }
  if (IsFull()) {
    throw ApiError(Keys::RoomIsFilled);
  }
  CheckCanInvite(_service, _hub, from, to);
  // Inviting somebody again replaces the sender and restarts the reservation.
  _invites[to] = {from, _time};
}

void Room::RemoveInvite(std::int64_t player) { _invites.erase(player); }

void Room::EndInvites() {
  if (!_invites.empty()) {
    _invites.clear();
    _service.invites.End(id);
  }
}

void Room::ReserveSeatsForFriends() { _friendReservationEnd = _time + FriendReservationSeconds; }

// Can be negative if more friends are invited than seats are free: 4 seats, 3 players and 2 fresh
// invitations give -1. HasSeatFor therefore tests for more than 0.
int Room::CountUnreservedSeats() const {
  if (_time < _friendReservationEnd) {
    return 0;
  }
  auto hasReservedSeat = [this](const auto& entry) {
    const auto& [player, invite] = entry;
    bool canCome = !Accounts::IsBot(player) || _service.accounts.IsOnline(player);  // humans may come online in time
    // After 90 seconds an invitation no longer holds a seat, but it stays in the list and still
    // lets the player in if there is room.
    return canCome && _time - invite.time < InviteReservationSeconds;
  };
  auto reservedSeatCount = std::ranges::count_if(_invites, hasReservedSeat);
  return static_cast<int>(_seatCount - std::ssize(_players) - reservedSeatCount);
}

void Room::Exit(std::int64_t player) {
  // Those who have finished, or whose game is over, may go. Kick has no such check and makes a
  // playing player surrender.
  if (IsPlaying(Get(player))) {
    throw ApiError(Keys::PlayerCantExitBecauseHeIsInGame);
  }
  Remove(player);
}

void Room::Kick(std::int64_t player, data::KickReason reason) {
  Remove(player);
  _hub.Call(player, "Game_RemovedFromRoom", reason);
}

void Room::Remove(std::int64_t player) {
  RoomPlayer& roomPlayer = Get(player);
  if (_match) {
    if (IsPlaying(roomPlayer)) {
      Surrender(player);
    }
    roomPlayer.hasLeft = true;  // only now, because players who have left can't surrender
  } else {
    // From here on, roomPlayer no longer refers to the player who leaves, so it must not be used
    // below.
    std::erase_if(_players, [&](const RoomPlayer& other) { return other.Id() == player; });
    ResetToWaiting();  // all others confirm again when the table is full
  }
  // Has to follow the removal, or else the old owner could be chosen again.
  if (player == _owner) {
    ChooseNextOwner();
  }
  if (!HasHumans()) {
    EndInvites();
  }
  BroadcastUpdate();
}

void Room::ChooseNextOwner() {
  auto isPresentHuman = [](const RoomPlayer& roomPlayer) { return !roomPlayer.isBot && !roomPlayer.hasLeft; };
  auto nextOwner = std::ranges::find_if(_players, isPresentHuman);
  // Takes the human on the lowest seat. An owner of 0 means that there is none.
  _owner = nextOwner == _players.end() ? 0 : nextOwner->Id();
}

void Room::ChangeSeat(std::int64_t player, int seat) {
  RoomPlayer& roomPlayer = Get(player);
  if (_state != State::Waiting) {
    throw ApiError(Keys::RoomStateIsNotWaiting);
  }
  if (seat < 0 || seat >= _seatCount) {
    throw ApiError(Keys::RoomSeatIndexOutOfRange);
  }
  // This also refuses the player's own current seat.
  if (std::ranges::find(_players, seat, &RoomPlayer::seat) != _players.end()) {
    throw ApiError(Keys::RoomSeatIsNotEmpty);
  }
  roomPlayer.seat = seat;
  // The order by seat has to be restored, and after that roomPlayer may refer to somebody else.
  std::ranges::sort(_players, {}, &RoomPlayer::seat);
  BroadcastUpdate();
}

void Room::SetPrivacy(std::int64_t player, bool isPrivate) {
  RequireRoomPlayer(player);
  if (player != _owner) {
    throw ApiError(Keys::PlayerNotRoomOwner);
  }
  if (isPrivate == _isPrivate) {
    throw ApiError(Keys::RoomAlreadyHasSamePrivacyState);
  }
  if (isPrivate) {
    throw ApiError(Keys::RoomCannotBeMadePrivate);  // others may have joined while it was public
  }
  _isPrivate = false;
  BroadcastUpdate();
}

void Room::SendSmile(std::int64_t player, const std::string& smile) {
  SendReaction(player, data::CollectionItemType::Smile, smile);
}

void Room::SendPhrase(std::int64_t player, const std::string& phrase) {
  SendReaction(player, data::CollectionItemType::Phrase, phrase);
}

// Reactions are sent directly and are not part of the room's state, so they don't increase the
// update number.
void Room::SendReaction(std::int64_t player, data::CollectionItemType type, const std::string& item) {
  RequireRoomPlayer(player);
  if (!_service.canUseItem(player, item)) {
    throw ApiError(Keys::CollectionsPlayerDoesNotOwnsItem);
  }
  data::GameReactionPayload reaction{player, type, item};
  for (const RoomPlayer& other : _players) {
    bool isSender = other.Id() == player;  // the sender's client has already shown the reaction
    if (!isSender && !other.hasLeft) {
      _hub.Call(other.Id(), "Game_Reaction", reaction);
    }
  }
}

void Room::SetConnected(std::int64_t player, bool isConnected) {
  RoomPlayer& roomPlayer = Get(player);
  roomPlayer.isConnected = isConnected;
  // Set on connecting as well as on disconnecting, so for an absent player it tells when the
  // absence began.
  roomPlayer.lastSeenTime = _time;
  bool isInTurn = _match && roomPlayer.timer;
  if (isInTurn) {
    UpdateAutoPlay(roomPlayer);
  }
  BroadcastUpdate();
}

void Room::BroadcastUpdate() {
  // Prompt stores the current number plus one, so it relies on a broadcast that follows: a prompt
  // at update 7 stores 8, and this makes the next update 8.
  ++_updateNumber;
  for (const RoomPlayer& roomPlayer : _players) {
    // Whoever is skipped here gets the current state with a later update, because each one is
    // built from the whole room and not from the changes.
    if (roomPlayer.isConnected && !roomPlayer.isBot && !roomPlayer.hasLeft) {
      SendUpdate(roomPlayer);
    }
  }
  if (_match) {
    Record();
  }
}

void Room::SetTimer(RoomPlayer& roomPlayer, double pauseSeconds, double durationSeconds) {
  // Clients get whole seconds of the system's time. At 1000.4 seconds, a pause of 2.5 gives a
  // start of 1002, and 15 seconds of play an end of 1017.
  auto start = static_cast<std::int64_t>(_service.settings.NowMilliseconds() / 1000.0 + pauseSeconds);
  roomPlayer.timer = {start, start + static_cast<std::int64_t>(durationSeconds)};
  // The room itself uses its own clock without rounding: at time 50, the same turn has its
  // deadline at 50 + 2.5 + 15 + 1 = 68.5.
  roomPlayer.deadline = _time + pauseSeconds + durationSeconds + TurnGraceSeconds;
  Prompt(roomPlayer);
}

}  // namespace service
