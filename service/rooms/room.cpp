#include "room.h"

#include <algorithm>

#include "guests.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr double GuestTime = 90;     // in seconds, in which nobody else takes the place of who is invited
constexpr double ChoosingTime = 20;  // in which nobody comes while somebody looks whom to invite
constexpr double Grace = 1;          // in seconds, for the way of the last move

}  // namespace

Room::Room(const Place& place, const data::RoomSettings& settings, int seats, std::int64_t owner)
    : _service(place.service),
      _hub(place.hub),
      _seats(seats),
      _bet(settings.Bet),
      _isPrivate(settings.IsPrivate),
      _owner(owner),
      _config(place.config),
      _usualBet(_bet) {}

const Sitter* Room::Find(std::int64_t player) const {
  auto found =
      std::ranges::find_if(_sitters, [&](const Sitter& sitter) { return sitter.Id() == player && !sitter.hasLeft; });
  return found == _sitters.end() ? nullptr : &*found;
}

Sitter& Room::Get(std::int64_t player) {
  const Sitter* sitter = Find(player);
  if (!sitter) {
    throw Refusal(Keys::PlayerNotInThisRoom);
  }
  return const_cast<Sitter&>(*sitter);
}

data::RoomConnectionData Room::Connection() const {
  return {.RoomId = id, .ServerUrl = _service.url, .SocketUrl = _service.url + _hub.path, .RoomType = Type()};
}

bool Room::HasPeople() const {
  return std::ranges::any_of(_sitters, [](const Sitter& sitter) { return !sitter.isMadeUp && !sitter.hasLeft; });
}

void Room::SitDown(std::int64_t player) {
  if (Find(player)) {
    throw Refusal(Keys::PlayerAlreadyInThisRoom);
  }
  if (IsFull()) {
    throw Refusal(Keys::RoomIsFilled);
  }
  if (_service.accounts.CountChips(player) < Stake()) {
    throw Refusal(Keys::PlayerNotEnoughChips);
  }
  int seat = ChooseSeat(player);
  _sitters.insert(std::ranges::lower_bound(_sitters, seat, {}, &Sitter::seat),
                  Sitter{.card = _service.accounts.GetCard(player),
                         .seat = seat,
                         .isMadeUp = Accounts::IsMadeUp(player),
                         .isConnected = Accounts::IsMadeUp(player),
                         .lastSeen = _time});
  if (_invited.erase(player)) {
    _service.invites.Accept(id, player);
  }
  if (IsFull()) {
    EndInvites();
  }
  Change();
}

/// The first free one. But in pairs, people want to play with their friends and not against them.
int Room::ChooseSeat(std::int64_t player) const {
  auto isFree = [this](int seat) { return std::ranges::find(_sitters, seat, &Sitter::seat) == _sitters.end(); };
  auto host = std::ranges::find(_sitters, false, &Sitter::isMadeUp);
  int partner = IsInPairs() && host != _sitters.end() ? (host->seat + _seats / 2) % _seats : -1;
  if (IsInvited(player) && partner >= 0 && isFree(partner)) {
    return partner;
  }
  for (int seat = 0; seat < _seats; ++seat) {
    if (seat != partner && isFree(seat)) {
      return seat;
    }
  }
  return partner;
}

void Room::Invite(std::int64_t from, std::int64_t to) {
  Get(from);
  _service.accounts.GetCard(to);
  if (Find(to)) {
    throw Refusal(Keys::TableInvitePlayerAlreadyInRoom);
  }
  if (IsFull()) {
    throw Refusal(Keys::RoomIsFilled);
  }
  CheckGuest(_service, _hub, from, to);
  _invited[to] = _time;
}

void Room::ForgetInvited(std::int64_t player) { _invited.erase(player); }

void Room::EndInvites() {
  if (!_invited.empty()) {
    _invited.clear();
    _service.invites.End(id);
  }
}

void Room::LetChooseGuests() { _choosesUntil = _time + ChoosingTime; }

int Room::CountFreeSeats() const {
  if (_time < _choosesUntil) {
    return 0;
  }
  auto kept =
      std::ranges::count_if(_invited, [this](const auto& invited) { return _time - invited.second < GuestTime; });
  return static_cast<int>(_seats - std::ssize(_sitters) - kept);
}

void Room::Exit(std::int64_t player) {
  const Sitter& sitter = Get(player);
  if (_match && !_gameOver && !IsOut(sitter.seat)) {
    throw Refusal(Keys::PlayerCantExitBecauseHeIsInGame);
  }
  Remove(player);
}

void Room::Kick(std::int64_t player, data::KickReason reason) {
  Remove(player);
  _hub.Call(player, "Game_RemovedFromRoom", reason);
}

void Room::Remove(std::int64_t player) {
  Sitter& sitter = Get(player);
  if (_match) {
    if (!_gameOver && !IsOut(sitter.seat)) {
      Play(player, [](AnyMatch& match, int seat) { return match.Leave(seat, false), ""; });
    }
    sitter.hasLeft = true;
    sitter.isConnected = false;
  } else {
    std::erase_if(_sitters, [&](const Sitter& other) { return other.Id() == player; });
    WaitForPlayers();
  }
  if (player == _owner) {
    auto next = std::ranges::find_if(_sitters, [](const Sitter& other) { return !other.isMadeUp && !other.hasLeft; });
    _owner = next == _sitters.end() ? 0 : next->Id();
  }
  if (!HasPeople()) {
    EndInvites();
  }
  Change();
}

void Room::ChangeSeat(std::int64_t player, int seat) {
  Sitter& sitter = Get(player);
  if (_state != State::Waiting) {
    throw Refusal(Keys::RoomStateIsNotWaiting);
  }
  if (seat < 0 || seat >= _seats) {
    throw Refusal(Keys::RoomSeatIndexOutOfRange);
  }
  if (std::ranges::find(_sitters, seat, &Sitter::seat) != _sitters.end()) {
    throw Refusal(Keys::RoomSeatIsNotEmpty);
  }
  sitter.seat = seat;
  std::ranges::sort(_sitters, {}, &Sitter::seat);
  Change();
}

void Room::SetPrivacy(std::int64_t player, bool isPrivate) {
  Get(player);
  if (player != _owner) {
    throw Refusal(Keys::PlayerNotRoomOwner);
  }
  if (isPrivate == _isPrivate) {
    throw Refusal(Keys::RoomAlreadyHasSamePrivacyState);
  }
  if (isPrivate) {
    throw Refusal(Keys::RoomCannotBeMadePrivate);  // others have come because it was open
  }
  _isPrivate = false;
  Change();
}

void Room::SendSmile(std::int64_t player, const std::string& smile) {
  React(player, data::CollectionItemType::Smile, smile);
}

void Room::SendPhrase(std::int64_t player, const std::string& phrase) {
  React(player, data::CollectionItemType::Phrase, phrase);
}

void Room::React(std::int64_t player, data::CollectionItemType type, const std::string& item) {
  Get(player);
  if (!_service.owns(player, item)) {
    throw Refusal(Keys::CollectionsPlayerDoesNotOwnsItem);
  }
  data::GameReactionPayload reaction{player, type, item};
  for (const Sitter& other : _sitters) {
    if (other.Id() != player && !other.hasLeft) {  // the player has shown it already
      _hub.Call(other.Id(), "Game_Reaction", reaction);
    }
  }
}

void Room::Connect(std::int64_t player, bool isConnected) {
  Sitter& sitter = Get(player);
  sitter.isConnected = isConnected;
  sitter.lastSeen = _time;
  Change();
}

void Room::Change() {
  ++_number;
  for (const Sitter& sitter : _sitters) {
    if (sitter.isConnected && !sitter.isMadeUp) {
      Tell(sitter);
    }
  }
  if (_match && HasPeople()) {
    Record();
  }
}

void Room::SetTimer(Sitter& sitter, double pause, double duration) {
  auto start = static_cast<std::int64_t>(_service.situation.Milliseconds() / 1000.0 + pause);
  sitter.timer = {start, start + static_cast<std::int64_t>(duration)};
  sitter.deadline = _time + pause + duration + Grace;
  sitter.asked = _number + 1;
}

}  // namespace service
