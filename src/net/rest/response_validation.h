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

// These functions return false if a response could be parsed but contains no data. A faulty server may send an empty
// object, for example.

bool HasContent(const data::AvatarUpdateResult& avatar);
bool HasContent(const data::ChatMessageSchema& message);
bool HasContent(const data::CollectionsResponse& collections);
bool HasContent(const data::CurrentPlayer& player);
bool HasContent(const data::DominoLobbyConfig& config);
bool HasContent(const data::QuarnLobbyConfig& config);
bool HasContent(const data::RoomConnectionData& room);
bool HasContent(const data::ServerTimeResponse& time);
bool HasContent(const data::ShopResponse& shop);
bool HasContent(const data::TokenResponse& tokens);
bool HasContent(const data::TournamentWheelRolledReward& reward);
bool HasContent(const data::UploadImageResponse& photo);

template <class T>
bool HasContent(const T&) {
  return true;
}
template <class T>
bool HasContent(const std::optional<T>& response) {
  return !response || HasContent(*response);
}

}  // namespace client
