/*
 * Decides whether a parsed response holds the data that makes it usable. RestCaller runs the check
 * after parsing, even if the body was empty, and turns false into the error "required fields are
 * missing". Types without their own overload fall back to the header's template, which returns
 * true, so a new check must be declared there too.
 */
#include "response_validation.h"

#include "data/avatars.h"
#include "data/chats.h"
#include "data/collections.h"
#include "data/configs.h"
#include "data/player.h"
#include "data/rooms.h"
#include "data/shop.h"
#include "data/sign_in.h"
#include "data/technical_works.h"
#include "data/tournaments.h"

namespace client {

bool HasContent(const data::AvatarUpdateResult& avatar) { return !avatar.AvatarBaseUrl.empty(); }
bool HasContent(const data::ChatMessageSchema& message) { return message.Timestamp > 0; }
bool HasContent(const data::CollectionsResponse& collections) {
  return !collections.Smiles.Items.empty() || !collections.Phrases.Items.empty() || !collections.Decor.Items.empty();
}
bool HasContent(const data::CurrentPlayer& player) { return player.Id != 0; }
bool HasContent(const data::DominoLobbyConfig& config) { return !config.Bets.empty(); }
bool HasContent(const data::QuarnLobbyConfig& config) { return !config.Bets.empty(); }
bool HasContent(const data::RoomConnectionData& room) { return !room.RoomId.empty(); }
bool HasContent(const data::ServerTimeResponse& time) { return time.Timestamp > 0; }
bool HasContent(const data::ShopResponse& shop) {
  // One filled part is enough: a shop with only a VIP status passes.
  return shop.VipStatusResponse || !shop.ResourcesItems.empty() || !shop.OfferItems.empty() ||
         !shop.VipSubscriptions.empty();
}
bool HasContent(const data::TokenResponse& tokens) { return !tokens.Token.empty(); }
// A reward of 0 is rejected, as are negative ones.
bool HasContent(const data::TournamentWheelRolledReward& reward) { return reward.Reward > 0; }
bool HasContent(const data::UploadImageResponse& photo) { return photo.PhotoId != 0; }

}  // namespace client
