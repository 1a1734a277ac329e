/*
 * Lets generic code ask of any answer type whether its essential content arrived. Overload
 * resolution picks the check: the listed types have their own, an optional is unwrapped first, and
 * other types count as whole.
 */
#pragma once

#include <optional>

namespace data {
struct AvatarUpdateResult;
struct ChatMessageSchema;
struct CollectionsResponse;
struct CurrentPlayer;
struct DominoLobbyConfig;
struct QuarnLobbyConfig;
struct RoomConnectionData;
struct ServerTimeResponse;
struct ShopResponse;
struct TokenResponse;
struct TournamentWheelRolledReward;
struct UploadImageResponse;
}  // namespace data

namespace client {

// Whether an answer has what it is worth nothing without. An error in other clothes, as {}, lacks it.

bool IsWhole(const data::AvatarUpdateResult& avatar);
bool IsWhole(const data::ChatMessageSchema& message);
bool IsWhole(const data::CollectionsResponse& collections);
bool IsWhole(const data::CurrentPlayer& player);
bool IsWhole(const data::DominoLobbyConfig& config);
bool IsWhole(const data::QuarnLobbyConfig& config);
bool IsWhole(const data::RoomConnectionData& room);
bool IsWhole(const data::ServerTimeResponse& time);
bool IsWhole(const data::ShopResponse& shop);
bool IsWhole(const data::TokenResponse& tokens);
bool IsWhole(const data::TournamentWheelRolledReward& reward);
bool IsWhole(const data::UploadImageResponse& photo);

// Chosen only if no overload fits better. A new check must be declared above these templates, or
// the optional version won't find it and will silently use this one.
template <class T>
bool IsWhole(const T&) {
  return true;
}
template <class T>
bool IsWhole(const std::optional<T>& answer) {
  // An empty optional counts as whole, so callers must test for a missing answer separately.
  return !answer || IsWhole(*answer);
}

}  // namespace client
