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

// These functions return true if a response contains all required members. They detect responses that parse
// successfully but are incomplete, such as an empty object.

bool IsComplete(const data::AvatarUpdateResult& avatar);
bool IsComplete(const data::ChatMessageSchema& message);
bool IsComplete(const data::CollectionsResponse& collections);
bool IsComplete(const data::CurrentPlayer& player);
bool IsComplete(const data::DominoLobbyConfig& config);
bool IsComplete(const data::QuarnLobbyConfig& config);
bool IsComplete(const data::RoomConnectionData& room);
bool IsComplete(const data::ServerTimeResponse& time);
bool IsComplete(const data::ShopResponse& shop);
bool IsComplete(const data::TokenResponse& tokens);
bool IsComplete(const data::TournamentWheelRolledReward& reward);
bool IsComplete(const data::UploadImageResponse& photo);

template <class T>
bool IsComplete(const T&) {
  return true;
}
template <class T>
bool IsComplete(const std::optional<T>& response) {
  return !response || IsComplete(*response);
}

}  // namespace client
